// Compares a sent log with the race that the server issued and was paid for.
import { UPGRADE_KEYS } from '../content/prices.ts';
import { toText } from './foreign.ts';
import { rawLevel, type HeaderInput } from './header.ts';
import { toI32, toU32 } from '../maths/numbers.ts';
import type { LogInput } from './resimulate.ts';

/** Seats of a grid. No more are read, and one too many is a difference. */
const SEATS = 6;

/** True, or an error that names every difference. `issued` is the server's own record, never the page's. */
export function assertServerAuthoritative(log: LogInput, issued: HeaderInput): true {
  const header = log?.h as HeaderInput | null | undefined;
  if (!header) throw new Error('missing header');

  const bad: string[] = [];
  if (toU32(header.seed) !== toU32(issued.seed)) bad.push('seed');
  if (header.track !== issued.track) bad.push('track');
  if (header.driver !== issued.driver) bad.push('driver');
  if (toText(list(header.humans)) !== toText(list(issued.humans))) bad.push('humans');
  if (toI32(header.field) !== toI32(issued.field)) bad.push('field');
  if (toI32(header.laps) !== toI32(issued.laps)) bad.push('laps');
  for (const key of UPGRADE_KEYS) {
    if (rawLevel(header.upgrades, key) !== rawLevel(issued.upgrades, key)) bad.push(`upgrade:${key}`);
  }

  // Where the server issued no levels for the seats, each counts as 0: nobody brings bought ones along.
  const issuedSeats = Array.isArray(issued.upgradesPorVaga) ? issued.upgradesPorVaga : null;
  // A log that leaves them out races its only human with the levels of the header.
  const alone = issuedSeats && !Array.isArray(header.upgradesPorVaga) && list(header.humans).length === 1;
  const seats = alone ? [header.upgrades] : list(header.upgradesPorVaga);
  for (let seat = 0; seat < (issuedSeats ?? seats).length; seat++) {
    for (const key of UPGRADE_KEYS) {
      if (rawLevel(seats[seat], key) !== rawLevel(issuedSeats?.[seat], key)) bad.push(`upgradesPorVaga:${seat}:${key}`);
    }
  }
  if (issuedSeats && seats.length > issuedSeats.length) bad.push('upgradesPorVaga:tamanho');

  if (bad.length > 0) throw new Error(`submitted race does not match the one paid for (${bad.join(', ')})`);
  return true;
}

function list(value: unknown): unknown[] {
  return Array.isArray(value) ? value.slice(0, SEATS + 1) : [];
}
