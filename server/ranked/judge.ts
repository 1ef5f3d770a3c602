// Runs in threads of its own: repeats a race from its log, with the header that was issued and the player's input alone.
import { parentPort } from 'node:worker_threads';
import { content } from '../../content/content.ts';
import { assertServerAuthoritative } from '../../sim/authority.ts';
import { RULES_VERSION, type RaceHeader } from '../../sim/header.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { replay } from '../../sim/replay.ts';
import { sim } from '../../sim/sim.ts';

export interface Ride {
  place: number;
  /** Seconds. */
  driftTime: number;
  bestLap: number | null;
  takedowns: number;
  wipeouts: number;
  coins: number;
}

export interface Case {
  issued: RaceHeader;
  log: RaceLog;
}

/** What the player did, or why it doesn't count, in words. */
export type Verdict = { ride: Ride } | { no: string };

parentPort!.on('message', (sent: Case) => parentPort!.postMessage(judge(sent)));

function judge({ issued, log }: Case): Verdict {
  if (log.h?.v !== RULES_VERSION) return { no: 'Your game is of another version than the server. Reload the page.' };
  try {
    assertServerAuthoritative(log, issued);
  } catch {
    return { no: 'This is not the race that was issued to you.' };
  }
  try {
    const { cars, heroId, heroPosition } = replay.replay(sim, content, { ...log, h: issued });
    const car = cars.find(({ id }) => id === heroId)!;
    if (!car.finished) return { no: 'Your car did not cross the line.' };
    return { ride: { ...car, place: heroPosition!, coins: car.muzzoPicked } };
  } catch {
    return { no: 'The log of this race is broken.' };
  }
}
