// The files that show a car from inside.

import type { DataReader } from '../../data-file.ts';
import { BCJ } from '../hood/painted-bay.ts';
import { LANC } from '../interior/launcher.ts';
import { isAutomatic } from './cabins.ts';
import { MAOS, PIL } from './driver/sprites.ts';
import { VOL3 } from './wheel.ts';

/** Where things lie on them. */
const TABLES: readonly DataReader<unknown>[] = [VOL3, MAOS, PIL, LANC, BCJ];

export const tablesSettled = (): Promise<unknown> => Promise.all(TABLES.map((table) => table.settled()));

const HANDS = ['neutro', 'semd', 'ante-e', 'ante-d', 'mina', 'missil', 'nitro'];
const PADDLES = ['sobe', 'desce'];
const LIMBS = ['cambio', 'pe-d', 'pe-e'];

/** Those of one car, the largest first. */
export function insideOf(key: string): string[] {
  const hands = [...HANDS, ...(isAutomatic(key) ? PADDLES : [])];
  const launcher = key === 'muzzo' ? 'lancador-muzzo' : `lancador-muzzo-${key}`;
  const names = [
    `cabine-${key}`, `capo-${key}`, `volante-${key}`, `manopla-${key}`,
    ...hands.map((state) => `maos-${key}-${state}`), ...LIMBS.map((limb) => `piloto-${key}-${limb}`),
    `${launcher}-vazio`, `${launcher}-poco`, 'baia-capo-muzzo',
  ];
  return names.map((name) => `cars/${name}.webp`);
}
