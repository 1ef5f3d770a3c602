// Plays the ticks that the server has confirmed. They come in batches; the picture gets them evenly.
import type { ConfirmedTick } from '../../protocol/table-race.ts';
import { HZ } from '../../protocol/table-race.ts';
import { byteToSteer, unpackInto } from '../../sim/input.ts';
import type { Race } from '../../sim/race.ts';
import { state } from '../state.ts';
import type { TableRace } from './table-race.ts';
import { tickCarries, wishesOf } from './wishes.ts';

/** A full queue is played faster, an empty one slower: by how much, down to so many waiting ticks. */
const PACES = [[10, 1.6], [3, 1.15], [0, 1]] as const;
const STARVED = 0.9;
/** More than so many waiting ticks are caught up at once, but for a few. */
const BEHIND = 18;
const KEPT = 3;
/** In one picture. */
const MOST_TICKS = 10;

/** One frame of a table's race, `dt` seconds long. The car's input holds the player's controls when it begins. */
export function passoDeMesa(dt: number): void {
  const link = globalThis.ZNK_MESA;
  const { mesa, race, hero } = state;
  if (!link || !mesa || !race || !hero) return;
  link.enviarEntrada(wishesOf(hero.input, performance.now()));
  const waiting = link.estado()?.atrasoFila ?? 0;
  const pace = PACES.find(([more]) => waiting > more)?.[1] ?? STARVED;
  mesa.accT += dt * HZ * pace;
  let count = Math.floor(mesa.accT);
  if (waiting > BEHIND) count = Math.max(count, waiting - KEPT);
  if (count > waiting) {
    count = waiting;
    mesa.accT = Math.min(mesa.accT, waiting + 1);
  }
  mesa.accT -= count;
  Object.assign(race, { alfa: Math.min(1, mesa.accT) });
  if (count <= 0) return;
  link.consumir((tick) => {
    runTick(race, mesa, tick);
    tickCarries(hero.input);
  }, Math.min(count, MOST_TICKS));
}

/** Everybody's car does what the server has confirmed, the player's own too. */
export function runTick(race: Race, { heroes }: Pick<TableRace, 'heroes'>, tick: ConfirmedTick): void {
  for (const [seat, { input }] of heroes.entries()) {
    const command = tick[seat];
    if (!command) continue;
    const [buttons = 0, steer = 0] = command;
    unpackInto(input, buttons);
    input.steer = byteToSteer(steer);
  }
  race.tick();
}
