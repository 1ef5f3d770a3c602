// Sends the log of a ranked race. Phones lose answers, so it asks again; the server counts a race once.
import type { RankedResult } from '../protocol/ranked.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { messageOf } from '../ui/attempt.ts';
import { toast } from '../ui/toast.ts';
import { unanswered } from '../wallet/payments/insist.ts';

type Ranking = NonNullable<typeof globalThis.ZNK_RANKING>;

/** Milliseconds for one answer, and the step by which each pause grows. */
const LIMIT = 15_000;
const PAUSE = 2000;
const RETRIES = 2;

/** Calls `arrived` with the first success of any attempt, however late it comes. */
export function sendRanked(ranking: Ranking, raceId: string, log: RaceLog, arrived: (result: RankedResult) => void): void {
  let counted = false;
  const succeed = (result: RankedResult): void => {
    if (counted) return;
    counted = true;
    arrived(result);
  };

  const attempt = (n: number): void => {
    let judged = false;
    const failed = (message: string, network: boolean): void => {
      if (judged || counted) return;
      judged = true;
      clearTimeout(limit);
      if (network && n < RETRIES) setTimeout(() => counted || attempt(n + 1), PAUSE * (n + 1));
      // An earlier attempt has arrived and only its answer was lost: the server tells it once more.
      else if (n > 0 && message.includes('ja foi enviada')) globalThis.ZNK_PERFIL?.bonusDe(raceId).then(succeed, console.warn);
      else toast(`RANKING: ${message}`, 'harm');
    };
    const limit = setTimeout(() => failed('rede', true), LIMIT);
    ranking.enviar(raceId, log).then(
      (result) => {
        clearTimeout(limit);
        succeed(result);
      },
      (error: unknown) => failed(unanswered(error) ? 'rede' : messageOf(error), unanswered(error)),
    );
  };
  attempt(0);
}
