// A race at a table: others drive on whatever this page does, and only the server can end it.
import { T } from '../../ui/translate.ts';
import { toast } from '../../ui/toast.ts';
import { raceHooks } from '../hooks.ts';
import { state } from '../state.ts';
import { withHands } from '../table/hands.ts';
import { askToLeave } from '../table/leave.ts';
import { forgetRace } from '../table/memory.ts';
import { notice } from '../table/notice.ts';
import { passoDeMesa } from '../table/pace.ts';
import { takeTableOff } from '../table/take-off.ts';
import { takeRaceOff } from '../take-off.ts';
import type { RaceKind } from './kind.ts';

export const table: RaceKind = {
  treino: false,
  pausable: false,
  advance: (_, dt) => passoDeMesa(dt),
  withHands,
  flag: () => globalThis.ZNK_MESA?.avisarFim(),
  end: esperarResultadoDaMesa,
  leave: sairDaMesa,
};

/** The last picture stays: what the server has not confirmed is never run. */
function esperarResultadoDaMesa(): void {
  if (!state.mesa || state.mesa.esperando) return;
  state.mesa.esperando = true;
  takeRaceOff();
  notice(T('Waiting for the other players…'));
}

/** The server learns of it from the closed line. */
function sairDaMesa(): void {
  if (!state.mesa) return;
  const leave = (words: string): void => {
    takeTableOff();
    forgetRace();
    globalThis.ZNK_MESA?.desligar();
    raceHooks.left();
    toast(words);
  };
  // Nothing is lost any more.
  if (state.hero?.finished) leave(T('You left after the flag: your place and your prize stay yours.'));
  else askToLeave(() => leave(T('You left the race.')));
}
