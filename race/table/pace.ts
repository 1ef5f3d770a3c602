// One frame of a table's race on the page.
import type { ConfirmedTick } from '../../protocol/table-race.ts';
import { state } from '../state.ts';
import { turnHead } from './hands.ts';
import { watchLine } from './line.ts';
import { command, ticksDue } from './ticks.ts';
import { showTimeLeft } from './time-left.ts';

/** In one frame. */
const MOST_TICKS = 10;

/** `dt` is how long it was, in seconds. The car's input holds the player's controls when it begins. */
export function passoDeMesa(dt: number): void {
  const link = globalThis.ZNK_MESA;
  const { mesa, race, hero } = state;
  if (!link || !mesa || !race || !hero) return;
  const now = performance.now();
  const { controls } = mesa;
  controls.follow(hero.input, now, dt);
  link.enviarEntrada(controls.input);
  const line = link.estado();
  const ticks = ticksDue(mesa, line.atrasoFila, dt);
  Object.assign(race, { alfa: Math.min(1, mesa.accT) });
  const run = (tick: ConfirmedTick): void => {
    command(mesa.heroes, tick);
    controls.carried(hero.input);
    race.tick();
  };
  const played = ticks > 0 ? link.consumir(run, Math.min(ticks, MOST_TICKS)) : 0;
  turnHead(hero, controls, dt);
  watchLine(mesa, played, line, now);
  showTimeLeft(race, hero);
}
