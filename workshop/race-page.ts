// Development page: a race that drives itself, full-screen.
// race.html?track=sao-paulo&seed=7&field=6&driver=muzzo&t=12, with debug=1, contacts=1 or still=1 (one frame at t).

import '../shell/modules.ts';
import { fetchDrawn } from '../content/circuits/drawn.ts';
import { DT } from '../maths/numbers.ts';
import { aquecerCarros } from '../render/cars/warm-up.ts';
import { demoRace } from './demo-race.ts';
import { fetchLayer } from '../scenery/warm-up.ts';
import { Renderer } from '../render/renderer.ts';

const query = new URLSearchParams(location.search);
const number = (key: string): number | undefined => (query.has(key) ? Number(query.get(key)) : undefined);
globalThis.ZNK_DEBUG = query.has('debug');
globalThis.ZNK_CONTACTS = query.has('contacts');

const { race, hero, track, def } = demoRace({
  track: query.get('track') ?? undefined,
  driver: query.get('driver') ?? undefined,
  seed: number('seed'),
  field: number('field'),
  ahead: number('t'),
});
// So that a still picture has them.
await fetchLayer();
const renderer = new Renderer(document.querySelector('canvas')!);
await fetchDrawn(def.cena);
renderer.setTrack(track, def.palette);
addEventListener('resize', () => renderer.resize());
Object.assign(globalThis, { renderer, race });

if (query.has('still')) {
  // However slow the machine, the picture is to have everything.
  renderer.governar = () => {};
  renderer.carregarArte();
  while (!aquecerCarros(race)) await new Promise((done) => setTimeout(done, 20));
  // Two seconds settle the camera and fill the air and the road.
  for (let i = 0; i < 120; i++) {
    race.tick();
    renderer.draw(race, hero, DT);
  }
  document.title = 'drawn';
} else {
  let before = performance.now();
  const frame = (now: number): void => {
    const dt = Math.min(0.05, (now - before) / 1000);
    before = now;
    race.advance(dt);
    Object.assign(race, { alfa: race.acc / DT });
    const began = performance.now();
    renderer.draw(race, hero, dt);
    renderer.custoQuadro(performance.now() - began);
    requestAnimationFrame(frame);
  };
  requestAnimationFrame(frame);
}
