// Where the gear lever belongs.

import { isAutomatic } from '../cabins.ts';
import type { GaugeReadings, LeverPlace } from '../state.ts';

/** An automatic's selector moves in a straight line. */
const SELETOR: Record<string, number | undefined> = { P: -1, R: -0.55, N: 0, D: 0.55 };

/** The place of a gear in the H of the gate. */
export function posMarcha(gear: string): LeverPlace {
  if (gear === 'R') return [3, 1];
  const n = Math.min(6, Number.parseInt(gear, 10));
  return n >= 1 ? [Math.floor((n - 1) / 2), n % 2 === 1 ? -1 : 1] : [1, 0];
}

/** The place to which the lever goes; `P` is missing before the first reading. */
export function alvoAlav(key: string, P: GaugeReadings | undefined): LeverPlace {
  return isAutomatic(key) ? [1, SELETOR[P?.sel ?? 'N'] ?? 0] : posMarcha(P?.mcR ?? 'N');
}

/** What sends the hand to the knob when it changes. */
export const marcaAlav = (key: string, P: GaugeReadings | undefined): string => (isAutomatic(key) ? P?.sel : P?.mcR) ?? 'N';

export const isAt = ({ u, v }: { u: number; v: number }, [toU, toV]: LeverPlace): boolean => Math.abs(u - toU) <= 0.02 && Math.abs(v - toV) <= 0.02;
