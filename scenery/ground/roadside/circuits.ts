// What people put up behind the guard-rail of each circuit, and what they wear.

import type { Roadside, Use } from '../../../content/circuits/dress.ts';
import { dressOf } from '../../../content/circuits/drawn.ts';

export type { Roadside, Use };

export const roadsideOf = (circuit: string): Roadside => dressOf(circuit);
