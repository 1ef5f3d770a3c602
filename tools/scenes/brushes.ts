// Brushes that only some circuits need.

import type { Place } from '../../content/circuits/scene.ts';
import type { Land } from './land.ts';

/** Metres from the middle of the road to a place under its edge. */
const UNDER_ROAD = 11.5;
/** Metres of road in one piece of a strip, and from corner to corner. */
const PIECE = 45;
const STEP = 3;

/** Ground of one kind under the whole circuit, as far as `beyond` metres from it. */
export function blanket(land: Land, k: string, beyond: number): void {
  const { pts } = land.lap.track;
  const [x, z] = [pts.map((p) => p.x), pts.map((p) => p.z)];
  const [west, east, north, south] = [Math.min(...x) - beyond, Math.max(...x) + beyond, Math.min(...z) - beyond, Math.max(...z) + beyond];
  land.content.chao.push({ k, p: [[west, north], [east, north], [east, south], [west, south]] });
}

/** A strip on both sides of the road, from under its edge to `out` metres from its middle, through every bend. */
export function kerbside({ lap, content }: Land, k: string, out: number): void {
  for (const side of ['left', 'right'] as const) {
    for (let from = 0; from < lap.metres; from += PIECE) {
      const steps = Math.ceil(Math.min(PIECE, lap.metres - from) / STEP);
      const edge = (metres: number): Place[] =>
        Array.from({ length: steps + 1 }, (_, i) => {
          const { x, z } = lap.at((from + i * STEP) / lap.metres, side, metres);
          return [x, z];
        });
      content.chao.push({ k, p: [...edge(UNDER_ROAD), ...edge(out).reverse()] });
    }
  }
}
