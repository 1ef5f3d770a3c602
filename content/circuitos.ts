// The registry of the circuits' centrelines, by circuit id.

import { LINES } from './circuits/circuits.ts';
import type { CircuitTable } from './circuits/line.ts';

export type { CircuitDef, CircuitTable, Point } from './circuits/line.ts';

export const circuitos: CircuitTable = Object.fromEntries(LINES.map((line) => [line.id, line]));
