// What lies on the asphalt: puddles when it is wet, and always manholes, drains, oil and bits of rubber.

import type { Rng } from '../../maths/numbers.ts';
import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import type { Road } from '../track/analysis.ts';
import { groundAt } from '../track/segments.ts';

export interface Blob extends GroundPoint {
  r: number;
}

export interface Puddle extends Blob {
  b: Blob[];
}

export interface RoadDetails {
  bueiros: Blob[];
  /** Both ends of a drain, and the side of the road. */
  grelhas: { a: GroundPoint; b: GroundPoint; l: 1 | -1 }[];
  oleo: (GroundPoint & { b: Blob[] })[];
  borracha: Blob[];
}

const MANHOLE = 0.36;
/** Metres of the road's edge that a kerb may cover. */
const KERB = 0.3;
/** Metres from the road's edge to a drain, and its length. */
const DRAIN = { edge: 0.55, long: 0.9 };

export function placePuddles(tr: Track, dice: Rng, half: number, rain: number): Puddle[] {
  const puddles: Puddle[] = [];
  for (let s = 3; s < tr.length; s += dice.range(9, 22)) {
    const side = dice.next() < 0.5 ? -1 : 1;
    const u = side * (half - dice.range(0.6, 2.4));
    const { x, z } = groundAt(tr, s, u);
    const count = 2 + Math.floor(dice.next() * 3);
    const base = dice.range(0.7, 1.9) * (0.6 + 0.6 * rain);
    const b = Array.from({ length: count }, () => ({
      x: x + dice.range(-1, 1) * base,
      z: z + dice.range(-1, 1) * base * 1.6,
      r: base * dice.range(0.55, 1),
    }));
    // Water keeps off the kerbs.
    const over = Math.max(0, ...b.map((blob) => Math.abs(tr.project(blob.x, blob.z).u) + blob.r - half + KERB));
    const inner = groundAt(tr, s, u - side * over);
    const [dx, dz] = [inner.x - x, inner.z - z];
    puddles.push({ ...inner, b: b.map((blob) => ({ x: blob.x + dx, z: blob.z + dz, r: blob.r })), r: 2.2 * base });
  }
  return puddles;
}

export function placeDetails(tr: Track, dice: Rng, half: number, { freio, linha, curv }: Pick<Road, 'freio' | 'linha' | 'curv'>): RoadDetails {
  const found: RoadDetails = { bueiros: [], grelhas: [], oleo: [], borracha: [] };
  for (let s = 10; s < tr.length; s += dice.range(28, 48)) {
    found.bueiros.push({ ...groundAt(tr, s, dice.range(-half + 1.4, half - 1.4)), r: MANHOLE });
    // One draw of the sequence that a round cover doesn't need.
    dice.next();
  }
  for (let s = 5; s < tr.length; s += dice.range(14, 24)) {
    const l = dice.next() < 0.5 ? -1 : 1;
    const u = l * (half - DRAIN.edge);
    found.grelhas.push({ a: groundAt(tr, s, u), b: groundAt(tr, s + DRAIN.long, u), l });
  }
  for (let i = 0; i < tr.n; i += 3) {
    if (freio[i]! > 0.45 && dice.next() < 0.22) {
      const at = groundAt(tr, tr.dist[i]!, linha[i]! + dice.range(-1.5, 1.5));
      const b = Array.from({ length: 4 }, () => ({ x: at.x + dice.range(-0.6, 0.6), z: at.z + dice.range(-0.6, 0.6), r: dice.range(0.2, 0.55) }));
      found.oleo.push({ ...at, b });
    }
    if (Math.abs(curv[i]!) > 1 / 70 && dice.next() < 0.5) {
      const outside = curv[i]! > 0 ? -1 : 1;
      for (let k = 0; k < 6; k++) {
        const at = groundAt(tr, tr.dist[i]! + dice.range(0, 3), outside * dice.range(0.45 * half, half - 0.5));
        found.borracha.push({ ...at, r: dice.range(0.03, 0.08) });
      }
    }
  }
  return found;
}
