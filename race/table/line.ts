// Tells the player of a bad line: what it does to the car looks like the car's own fault.
import { T } from '../../ui/translate.ts';
import { toast } from '../../ui/toast.ts';
import type { TableLinkStatus } from './lockstep.ts';
import { forgetNotice, notice } from './notice.ts';
import type { TableRace } from './table-race.ts';

/** Milliseconds without a tick, and there and back, from which on a player should know. */
const SILENCE = 700;
const SLOW = 220;
/** Until that is judged: the first answers had to wait for the race to be built. */
export const SETTLING = 10_000;

/** After each frame, with the number of ticks that it has played. */
export function watchLine(mesa: TableRace, ticks: number, { rtt }: TableLinkStatus, now: number): void {
  if (ticks > 0) mesa.tickAt = now;
  const silent = now - mesa.tickAt > SILENCE;
  if (silent && !mesa.silent) notice(T('No signal. Hold the wheel…'), 'harm');
  if (!silent && mesa.silent) forgetNotice();
  mesa.silent = silent;
  // Once: there is nothing to be done about it.
  if (now < mesa.judgedFrom || (rtt ?? 0) < SLOW) return;
  mesa.judgedFrom = Infinity;
  toast(T('Slow connection: your car responds late.'), 'harm');
}
