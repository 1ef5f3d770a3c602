// The ticks that the server has confirmed: when they are played, and how. They come in batches; the picture gets them evenly.
import { HZ, type ConfirmedTick } from '../../protocol/table-race.ts';
import { byteToSteer, unpackInto } from '../../sim/input.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { TableRace } from './table-race.ts';

/** The pace for more than so many waiting ticks: a full queue is played faster, an empty one slower. */
const PACES = [[10, 1.6], [3, 1.15], [0, 1]] as const;
const STARVED = 0.9;
/** Beyond so many they are caught up at once, but for a few. */
const BEHIND = 18;
const KEPT = 3;

/** How many of the waiting ticks the time that has passed has earned. */
export function ticksDue(mesa: Pick<TableRace, 'accT'>, waiting: number, dt: number): number {
  const pace = PACES.find(([more]) => waiting > more)?.[1] ?? STARVED;
  mesa.accT += dt * HZ * pace;
  let ticks = Math.floor(mesa.accT);
  if (waiting > BEHIND) ticks = Math.max(ticks, waiting - KEPT);
  if (ticks > waiting) {
    ticks = waiting;
    mesa.accT = Math.min(mesa.accT, waiting + 1);
  }
  mesa.accT -= ticks;
  return ticks;
}

/** Tells everybody's car what the server has confirmed for a tick, the player's own too. The race may run it then. */
export function command(heroes: readonly Vehicle[], tick: ConfirmedTick): void {
  for (const [seat, { input }] of heroes.entries()) {
    const pair = tick[seat];
    if (!pair) continue;
    const [buttons = 0, steer = 0] = pair;
    unpackInto(input, buttons);
    input.steer = byteToSteer(steer);
  }
}
