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
  try {
    assertServerAuthoritative(log, issued);
  } catch {
    return { no: 'This is not the race that the server started for you.' };
  }
  try {
    // A server of the last release may have issued it: what counts is by which rules it was driven.
    const { race, heroId } = replay.replay(sim, content, { ...log, h: { ...issued, v: RULES_VERSION } }, { keepRace: true });
    const car = race!.cars.find(({ id }) => id === heroId)!;
    if (!car.finished) return { no: 'Your car did not cross the line.' };
    // As on the page, where the car rolls on until everybody has arrived.
    race!.playOut();
    const { pos: place, driftTime, bestLap, takedowns, wipeouts, muzzoPicked: coins } = car;
    return { ride: { place, driftTime, bestLap: bestLap || null, takedowns, wipeouts, coins } };
  } catch {
    return { no: 'The log of this race is broken.' };
  }
}
