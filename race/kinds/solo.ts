// Races against the computer. This page keeps their clock, so they can wait, and it ends them.
import { DT } from '../../maths/numbers.ts';
import { announce } from '../events/announcer.ts';
import { finishRace, type Stakes } from '../finish.ts';
import { raceHooks } from '../hooks.ts';
import { state } from '../state.ts';
import { takeRaceOff } from '../take-off.ts';
import type { RaceKind } from './kind.ts';
import { moveOn } from './strides.ts';

/** Two minutes of race: a car that cannot finish must not hang the page. */
const MOST_SETTLING = 7200;

export const solo = (stakes: Stakes): RaceKind => ({
  treino: stakes.treino,
  pausable: true,
  advance(race, dt) {
    if (state.hitStop > 0) {
      // The frozen time is not made up afterwards.
      state.hitStop -= dt;
      return;
    }
    moveOn(race, dt);
    Object.assign(race, { alfa: race.acc / DT });
  },
  song: (title) => announce(`♪  ${title}`),
  end() {
    try {
      settleRace();
    } catch (error) {
      console.error('settleRace', error);
    }
    finishRace(stakes);
  },
  leave() {
    takeRaceOff();
    raceHooks.left();
  },
});

export const practice = solo({ treino: true, again: null, prize: () => 0 });

/** Plays the race to its end at once, so that every car gets its time. */
function settleRace(): void {
  const { race } = state;
  if (!race) return;
  for (let i = 0; race.state !== 'finished' && i < MOST_SETTLING; i++) race.advance(DT);
}
