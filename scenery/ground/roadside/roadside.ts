// Behind the guard-rail: spectators, tents, terraces, the pits. They stand still, so they belong to the ground's tiles.

import type { Context } from '../../../render/view.ts';
import { addPoli, dentro, type ScreenBox } from '../../plane.ts';
import type { Cenario } from '../../scenery.ts';
import { moor } from './boats.ts';
import { roadsideOf } from './circuits.ts';
import { paintSpectator } from './people.ts';
import { layOut, type Yard } from './plots.ts';
import { paintSolid } from './solids.ts';

const yards = new WeakMap<Cenario, Yard[]>();

export function paintRoadside(scene: Cenario, g: Context, window: ScreenBox): void {
  let all = yards.get(scene);
  if (!all) yards.set(scene, (all = [...layOut(scene), ...(roadsideOf(scene.def.cena).harbour ? moor(scene) : [])]));
  const seen = all.filter(({ caixa }) => dentro(caixa, window));
  if (seen.length === 0) return;
  const farthestFirst = <Thing extends { d: number }>(list: (yard: Yard) => Thing[]): Thing[] => seen.flatMap(list).sort((a, b) => a.d - b.d);

  const steps = farthestFirst((yard) => yard.steps);
  const things = farthestFirst((yard) => yard.things);
  if (scene.clima.sombra > 0.01) {
    g.fillStyle = `rgba(10,20,10,${scene.clima.sombra})`;
    g.beginPath();
    for (const { shadow } of [...steps, ...things]) addPoli(scene.R, g, shadow);
    g.fill();
  }
  for (const solid of steps) paintSolid(scene, g, solid);
  const people = farthestFirst((yard) => yard.people);
  let next = 0;
  for (const solid of things) {
    for (; next < people.length && people[next].d < solid.d; next++) paintSpectator(scene, g, people[next]);
    paintSolid(scene, g, solid);
  }
  for (; next < people.length; next++) paintSpectator(scene, g, people[next]);
}
