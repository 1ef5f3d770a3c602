// The place of a race: fetched and built a little at a time, so that its intro goes on moving meanwhile.
import { content } from '../content/content.ts';
import { fetchDrawn } from '../content/circuits/drawn.ts';
import type { TrackDef } from '../content/tracks.ts';
import { loadCar, SPRITE_KEY } from '../render/cars/art.ts';
import { loadCars } from '../render/cars/warm-up.ts';
import { inSlices } from '../render/idle.ts';
import { askAgain } from '../render/next-race.ts';
import { loadInside } from '../render/views/views.ts';
import { lineUp, roadOf, type BuiltRace } from '../sim/builder.ts';
import { sim } from '../sim/sim.ts';
import type { Race } from '../sim/race.ts';
import { Track } from '../sim/track.ts';
import { inTurn } from '../ui/load-order.ts';
import { element } from '../ui/page.ts';
import { T } from '../ui/translate.ts';
import { big } from './events/announcer.ts';
import { renderer } from './picture.ts';
import { trackDef } from './profile.ts';
import { nextSeed } from './seed.ts';
import { chosenMode, realWager, state } from './state.ts';

/** Milliseconds after which a race begins with what it has: a dead line must not keep it for ever. */
const PATIENCE = 30_000;

/** Seconds that its progress stays after the first frame. */
const MOMENT = 0.1;
/** Milliseconds of which nobody needs to hear. */
const BRIEF = 500;

let share = 1;
let began = 0;

/** How much of what the race needs is there, from 0 to 1. */
export const loadedShare = (): number => (state.ready ? 1 : share);

let told = '';

/** Where no intro covers the wait, the screen says how far it is. */
export function tellLoading(): void {
  if (performance.now() - began < BRIEF) return;
  const line = `${T('LOADING')} ${Math.floor(100 * share)} %`;
  if (line !== told) big(line, MOMENT);
  told = line;
}

/** A place that is being built, or has been, before its race: by road, since a full field gets a wider one. */
interface Ahead {
  road: string;
  steps: Iterator<void>;
  /** Whose grid has been painted as well. */
  race?: Race;
}

let ahead: Ahead | null = null;
const nameOf = ({ id, halfWidth }: TrackDef): string => `${id} ${halfWidth}`;

/** Fetches the cars of the race that is chosen, the player's first. Of a table nobody knows yet who comes. */
export function fetchNextCars(): void {
  if (realWager()) return;
  const { id } = trackDef(state.stage);
  for (const { car } of lineUp(sim, content, state.pendingSeed ?? nextSeed(id), [state.driver], chosenMode().field)) {
    void inTurn('races', () => loadCar(SPRITE_KEY[car] ?? ''));
  }
}

/** Begins to build the place of the race that is chosen, so that its start finds it there. A table draws its own city. */
export async function buildAhead(): Promise<void> {
  if (realWager()) return;
  const def = trackDef(state.stage);
  fetchNextCars();
  const road = roadOf(def, chosenMode().field);
  if (ahead?.road === nameOf(road)) return;
  await goAhead({ road: nameOf(road), steps: renderer.layOut(new Track(road), def.palette) }, def);
}

/** Gets everything ready that a race needs to be seen, before it starts. */
export async function getReady({ race, track, def }: BuiltRace, hero: BuiltRace['hero']): Promise<void> {
  function* steps(): Generator<void> {
    yield* renderer.layOut(track, def.palette);
    yield* renderer.firstViews(race, hero);
  }
  const place = goAhead({ road: nameOf(track.def), steps: steps(), race }, def);
  await Promise.all([place, ...loadCars(race), loadInside(hero, race)]);
}

async function goAhead(mine: Ahead, { cena }: TrackDef): Promise<void> {
  ahead = mine;
  try {
    await fetchDrawn(cena);
    await inSlices(mine.steps, () => ahead === mine);
  } catch {
    // The race's own start tries again, and says what is wrong.
    if (ahead === mine) ahead = null;
  }
}

/** Sets `state.ready` when the race can be drawn, unless another one has taken its place by then. */
export async function layOutPlace({ race, track, def }: BuiltRace, hero: BuiltRace['hero']): Promise<void> {
  const wanted = (): boolean => state.race === race && state.running;
  askAgain();
  // Without its scene a circuit is raced in the city that stands in for it.
  const scene = inTurn('race', () => fetchDrawn(def.cena)).catch((error: unknown) => console.warn('scene', error));
  const parts = [scene, ...loadCars(race), inTurn('race', () => loadInside(hero, race))];
  share = 0;
  told = '';
  began = performance.now();
  for (const part of parts) void part.then(() => wanted() && (share += 1 / (parts.length + 1)));
  const patience = new Promise((end) => setTimeout(end, PATIENCE));
  await Promise.race([scene, patience]);
  const there = ahead?.road === nameOf(track.def) ? ahead : null;
  ahead = null;
  try {
    if (!(await inSlices(there?.steps ?? renderer.layOut(track, def.palette), wanted))) return;
    renderer.track = track;
    renderer.camInit = false;
    renderer.particles = [];
    if (there?.race !== race && !(await inSlices(renderer.firstViews(race, hero), wanted))) return;
  } catch (error) {
    console.error('place', error);
  }
  await Promise.race([Promise.all(parts), patience]);
  if (!wanted()) return;
  element('app').classList.remove('waiting');
  state.ready = true;
  state.last = performance.now();
}
