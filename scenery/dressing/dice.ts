// The dice of the live sprites. A track is dressed alike in every race; only what moves is left to chance.

import { Rng } from '../../maths/numbers.ts';

/** The generator of one track. */
export function diceOf(seed: number, points: number): Rng {
  return new Rng((seed ^ ((points * 2_654_435_761) % 2 ** 32)) >>> 0 || 1);
}

/** 0 up to 1, fixed by a place. */
export function hash2(x: number, z: number): number {
  const wave = Math.sin(12.9898 * x + 78.233 * z) * 43_758.5453;
  return wave - Math.floor(wave);
}

/** In place. */
export function shuffle<Thing>(list: Thing[], dice: Rng): Thing[] {
  for (let i = list.length - 1; i >= 1; i--) {
    const k = Math.floor(dice.next() * (i + 1));
    [list[i], list[k]] = [list[k]!, list[i]!];
  }
  return list;
}
