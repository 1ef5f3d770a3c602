// The place of a race: fetched and built a little at a time, so that its intro goes on moving meanwhile.
import { fetchDrawn } from '../content/circuits/drawn.ts';
import { inSlices } from '../render/idle.ts';
import type { BuiltRace } from '../sim/builder.ts';
import { renderer } from './picture.ts';
import { state } from './state.ts';

/** Sets `state.ready` when the race can be drawn, unless another one has taken its place by then. */
export async function layOutPlace({ race, track, def }: BuiltRace, hero: BuiltRace['hero']): Promise<void> {
  const wanted = (): boolean => state.race === race && state.running;
  // Without its scene a circuit is raced in the city that stands in for it.
  await fetchDrawn(def.cena).catch((error: unknown) => console.warn('scene', error));
  try {
    if (!(await inSlices(renderer.layOut(track, def.palette), wanted))) return;
    renderer.camInit = false;
    renderer.particles = [];
    if (!(await inSlices(renderer.firstView(race, hero), wanted))) return;
  } catch (error) {
    console.error('place', error);
  }
  state.ready = true;
  state.last = performance.now();
}
