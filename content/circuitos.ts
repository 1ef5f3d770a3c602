// The registry of the circuits' centrelines, by circuit id.

import { LINES } from './circuits/circuits.ts';
import type { Circuitos } from './circuits/line.ts';

export type { CircuitDef, Circuitos, Point } from './circuits/line.ts';

export const circuitos: Circuitos = Object.fromEntries(LINES.map((line) => [line.id, line]));
