// Races against the computer. This page keeps their clock, so they can wait, and it ends them.
import { DT } from '../../maths/numbers.ts';
import { semErro } from '../../ui/attempt.ts';
import { announce } from '../events/announcer.ts';
import { finishRace, type Stakes } from '../finish.ts';
import { raceHooks } from '../hooks.ts';
import { guardarQuadroFinal } from '../identity.ts';
import { state } from '../state.ts';
import { takeRaceOff } from '../take-off.ts';
import type { RaceKind } from './kind.ts';
import { moveOn } from './strides.ts';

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
  flag: () => semErro(() => stakes.flag?.()),
  song: (title) => announce(`♪  ${title}`),
  end() {
    // As the player last saw it: played out, the cars are elsewhere.
    semErro(guardarQuadroFinal);
    // What follows takes no time, and a log lasts as long as its race did.
    state.recorder?.stop();
    semErro(() => state.race?.playOut());
    finishRace(stakes);
  },
  leave() {
    takeRaceOff();
    raceHooks.left();
  },
});

export const practice = solo({ treino: true, again: null, prize: () => 0 });
