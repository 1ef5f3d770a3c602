// The files that show a car from inside.

import { isAutomatic } from './cabins.ts';

const HANDS = ['neutro', 'semd', 'ante-e', 'ante-d', 'mina', 'missil', 'nitro'];
const PADDLES = ['sobe', 'desce'];
const LIMBS = ['cambio', 'pe-d', 'pe-e'];

/** Those of one car, the largest first. */
export function insideOf(key: string): string[] {
  const hands = [...HANDS, ...(isAutomatic(key) ? PADDLES : [])];
  const names = [`cabine-${key}`, `capo-${key}`, `volante-${key}`, `manopla-${key}`, ...hands.map((state) => `maos-${key}-${state}`), ...LIMBS.map((limb) => `piloto-${key}-${limb}`)];
  return names.map((name) => `cars/${name}.webp`);
}
