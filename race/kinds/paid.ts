// A race against the computer that cost an entry, and pays for a good place.
import type { ModeDef } from '../../content/modes.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { messageOf } from '../../ui/attempt.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { toast } from '../../ui/toast.ts';
import { fmtRaw, pot } from '../../wallet/amounts.ts';
import { wallet } from '../../wallet/connection.ts';
import { OFFLINE } from '../../wallet/economy/muzzo-wager.ts';
import type { SettleRequest, SettleResult } from '../../wallet/economy/wager.ts';
import { outbox, refused, type Result } from '../outbox.ts';
import { state } from '../state.ts';
import type { RaceKind } from './kind.ts';
import { solo } from './solo.ts';

export interface Entry {
  mode: ModeDef;
  /** What was paid, in base units: a raise lifts the pot, too. */
  stake: number;
  /** Has a prize in base units paid by the service that took the entry, for what the player did. */
  settle(prize: number, log: RaceLog | undefined): Promise<SettleResult>;
  /** Writes it down at the flag. */
  keep?(prize: number, log: RaceLog): void;
  /** The light is green, or the player has left: this race can't begin anew. */
  spent?(): void;
}

/** Prizes that a wallet has won, on their way to the server that pays them. */
export const prizes = outbox<SettleRequest & Result, SettleResult>('premio', {
  send: ({ prize, raceRef, raceId, payer, log }) => wallet.settle({ prize, raceRef, raceId, payer, log }),
  tell: (_, result) => tellLate(result),
});

/** Its results are no longer on show. */
function tellLate({ paid: won, pending, reason = '' }: SettleResult): void {
  if (pending) toast(refused(reason), 'harm');
  else if (won) toast(`+${fmtRaw(won)} $MUZZO · ${T('Paid on chain.')}`, 'go');
}

export function paid({ mode, stake, settle, keep, spent }: Entry): RaceKind {
  const prizeOf = (place: number): number =>
    place > (mode.payout?.length ?? 0) ? 0 : pot({ ...mode, entry: stake }, mode.field).splits[place - 1]!;
  const log = (): RaceLog | undefined => (state.recorder?.invalid ? undefined : state.recorder?.toLog());
  const kind = solo({
    treino: false,
    again: mode,
    prize: prizeOf,
    flag() {
      const [prize, driven] = [prizeOf(state.hero!.pos), log()];
      if (prize && driven) keep?.(prize, driven);
    },
    after({ prize, tell }) {
      if (prize === 0) return tell(() => T('No prize this time. Your $MUZZO stays on the table.'));
      const { race } = state;
      const arrive = (line: () => Child, result: SettleResult): void => {
        tell(line);
        if (state.race !== race || state.screen !== 's-results') tellLate(result);
      };
      settle(prize, log()).then(
        (result) => arrive(() => settled(result), result),
        (error: unknown) => arrive(() => `${T('Settlement error:')} ${messageOf(error)}`, { pending: prize, reason: messageOf(error) }),
      );
    },
  });
  return {
    ...kind,
    advance(race, dt) {
      const waited = race.state === 'countdown';
      kind.advance(race, dt);
      if (waited && race.state !== 'countdown') spent?.();
    },
    leave() {
      spent?.();
      kind.leave();
    },
  };
}

function settled({ pending, mock, reason = OFFLINE }: SettleResult): Child {
  if (!pending) return T(mock ? 'Practice credits paid out locally.' : 'Paid on chain.');
  // Whoever judges races has said no.
  if (reason !== OFFLINE) return refused(reason);
  return [
    T('Prize of '),
    h('b', null, `${fmtRaw(pending)} $MUZZO`),
    T(' is recorded as a pending claim. '),
    T('Payouts go live when the result-signing server does — a browser cannot pay itself out of the treasury.'),
  ];
}
