// Sends the log of a ranked race. Phones lose answers, so it asks again; the server counts a race once.
import type { RaceLog } from '../sim/recorder.ts';
import { messageOf } from '../ui/attempt.ts';
import { toast } from '../ui/toast.ts';
import type { Ranking, RankedResult } from './neighbours.ts';

/** Milliseconds for one answer, and the step by which each pause grows. */
const LIMIT = 15_000;
const PAUSE = 2000;
const RETRIES = 2;

/** Calls `arrived` with the first success of any attempt, however late it comes. */
export function sendRanked(ranking: Ranking, raceId: string, log: RaceLog, arrived: (result: RankedResult) => void): void {
  let counted = false;

  const attempt = (n: number): void => {
    let judged = false;
    const failed = (message: string, network: boolean): void => {
      if (judged || counted) return;
      judged = true;
      clearTimeout(limit);
      if (network && n < RETRIES) setTimeout(() => counted || attempt(n + 1), PAUSE * (n + 1));
      // An earlier attempt has arrived; its answer may still come.
      else if (n === 0 || !message.includes('ja foi enviada')) toast(`RANKING: ${message}`, 'harm');
    };
    const limit = setTimeout(() => failed('rede', true), LIMIT);
    ranking.enviar(raceId, log).then(
      (result) => {
        clearTimeout(limit);
        if (counted) return;
        counted = true;
        arrived(result);
      },
      (error: unknown) => failed(messageOf(error), error instanceof TypeError),
    );
  };
  attempt(0);
}
