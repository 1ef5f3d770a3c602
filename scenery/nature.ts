// What grows at each circuit, and how its road has aged.

import type { Nature } from '../content/circuits/dress.ts';
import { dressOf } from '../content/circuits/drawn.ts';

export type { Nature };

export const natureOf = (circuit: string): Nature => dressOf(circuit);
