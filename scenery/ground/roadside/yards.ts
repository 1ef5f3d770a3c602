// Lays out the ground behind the guard-rail: the start zone, each circuit's own uses of the rest, and its harbour.

import { dressOf } from '../../../content/circuits/drawn.ts';
import { caixa, isFar } from '../../plane.ts';
import { hash, Rnd } from '../../random.ts';
import type { Site } from '../../site.ts';
import type { GroundLists } from '../areas.ts';
import { moor } from './boats.ts';
import type { Roadside, Use } from '../../../content/circuits/dress.ts';
import { PLOT, type Plot, type Yard } from './plot.ts';
import { Room } from './room.ts';
import { pits, terrace, USES } from './uses.ts';

/** Metres beyond the wall where things begin: behind the catch fence of the far side, on the near side, beside the start. */
const FIRST = { far: 4, near: 1.7, start: 2.1 };
/** Metres of the start zone behind the line and ahead of it. */
const START = { behind: 46, ahead: 40 };
/** The same use goes on for two or three plots. */
const ON_END = 2.5;
/** Metres of the screen plane above the ground that everything stays below. */
const TALLEST = 7;

export function layYards(scene: Site & Pick<GroundLists, 'aguas'>): Yard[] {
  const { tr, def, rua } = scene;
  if (rua) return [];
  const { canvas, plots, harbour } = dressOf(def.cena);
  const room = new Room(tr, scene.free);
  const rnd = new Rnd(4711);
  const count = Math.floor(tr.length / PLOT);
  const yards: Yard[] = [];
  for (const side of [-1, 1] as const) {
    for (let k = 0; k < count; k++) {
      const s = (k * tr.length) / count;
      const fromLine = s > tr.length / 2 ? s - tr.length : s;
      const starts = fromLine > -START.behind && fromLine < START.ahead;
      const first = FIRST[starts ? 'start' : isFar(tr.pointAt(s).tan, side) ? 'far' : 'near'];
      const plot: Plot = { steps: [], things: [], people: [], room, rnd, s, side, first, canvas };
      if (starts) {
        if (side === room.outside) terrace(plot);
        else pits(plot);
      } else {
        const use = draw(plots, hash(31 * Math.floor(k / ON_END) + (side + 2) * 977));
        if (use) USES[use](plot);
      }
      const { steps, things, people } = plot;
      const points = [...[...steps, ...things].flatMap(({ shadow }) => shadow), ...people];
      if (points.length > 0) yards.push({ steps, things, people, caixa: caixa(scene, points, TALLEST) });
    }
  }
  return harbour ? [...yards, ...moor(scene)] : yards;
}

function draw(plots: Roadside['plots'], at: number): Use | null {
  let sum = 0;
  for (const [use, share] of Object.entries(plots)) {
    sum += share;
    if (at < sum) return use as Use;
  }
  return null;
}
