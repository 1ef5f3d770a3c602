// The end of a race against the computer: what it changes for the player, and its results.
import { audio } from '../audio/audio.ts';
import { content } from '../content/content.ts';
import type { ModeDef } from '../content/modes.ts';
import { championshipPoints } from '../content/points.ts';
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { semErro } from '../ui/attempt.ts';
import type { Child } from '../ui/h.ts';
import { toast } from '../ui/toast.ts';
import { T } from '../ui/translate.ts';
import { fmtRaw } from '../wallet/amounts.ts';
import { raceHooks } from './hooks.ts';
import { computePay } from './pay.ts';
import { liberadas, profile, save, trackDef } from './profile.ts';
import type { RaceResult } from './results/result.ts';
import { displayName, soloFigures } from './results/solo-figures.ts';
import { soloSheet } from './results/solo-sheet.ts';
import { state } from './state.ts';
import { takeRaceOff } from './take-off.ts';
import { economy } from './upgrades.ts';

/** What is at stake in a race beyond the race itself. */
export interface Stakes {
  /** Nothing is: neither an entry nor points of the ranking. */
  treino: boolean;
  /** The mode whose entry another race like this costs; null when it is free. */
  again: ModeDef | null;
  /** Base units for a place. */
  prize(place: number): number;
  /** The server may pay for the tokens that a winner has collected. */
  bonus?: boolean;
  /** The player's car has its flag, and its page may be closed any moment. */
  flag?(): void;
  /** Runs once the results are on show. */
  after?(outcome: Outcome): void;
}

/** A race that is over, for whatever still has to be done with it. */
export interface Outcome {
  /** Base units. */
  prize: number;
  /** Puts a line under the results, now or much later. */
  tell(note: () => Child): void;
}

/** Whatever fails in here, the player gets out of the race. */
export function finishRace(stakes: Stakes): void {
  try {
    finishRaceCore(stakes);
  } catch (error) {
    console.error('finishRace', error);
    semErro(takeRaceOff);
    raceHooks.ends(null);
  }
}

function finishRaceCore(stakes: Stakes): void {
  const { race, hero, stage } = state;
  takeRaceOff();
  if (!race || !hero) throw new Error('no race to finish');

  const def = trackDef(stage);
  const place = hero.pos;
  const news = openNextCity(place);
  const pay = computePay(hero, def);
  const coins = economy.earned(hero.muzzoPicked);
  countRace(race, hero, pay.total, coins);
  // What the intro tells before the next race here.
  semErro(() => globalThis.ZNK_INTRO?.registrar(stage, { place, lap: hero.bestLap, pts: pay.total }));
  state.vencedorNome = displayName(race.order[0]!);

  const prize = stakes.prize(place);
  const premio = prize > 0 ? fmtRaw(prize) : '';
  const figures = soloFigures({ race, hero, def, pay, treino: stakes.treino, withoutBonus: !stakes.bonus, premio, lojaGanho: coins });
  let note: () => Child = () => null;
  const result: RaceResult = { sheet: () => soloSheet(figures, note()), again: stakes.again, figures };
  raceHooks.ends(result);

  const tell = (line: () => Child): void => {
    note = line;
    result.changed?.();
  };
  semErro(() => news && toast(...news));
  semErro(() => (place === 1 ? audio.sfx.win() : place <= 3 ? audio.sfx.coin(true) : audio.sfx.lose()));
  semErro(() => stakes.after?.({ prize, tell }));
}

/** A win opens the next city of the season. Answers what the player should hear of it. */
function openNextCity(place: number): Parameters<typeof toast> | null {
  const here = content.SEASON.indexOf(state.stage);
  const next = here < 0 ? undefined : content.SEASON[here + 1];
  const open = liberadas();
  if (!next || open.includes(next)) return null;
  const { name } = trackDef(next);
  if (place !== 1) return [`${T('Finish 1st to unlock')} ${name}`];
  open.push(next);
  return [`${T('UNLOCKED')}: ${name}`, 'go'];
}

function countRace(race: Race, hero: Vehicle, points: number, coins: number): void {
  profile.races += 1;
  if (hero.pos === 1) profile.wins += 1;
  profile.rankPts += points;
  profile.earned += points;
  profile.takedowns += hero.takedowns;
  profile.coins += coins;
  race.order.forEach(({ id }, index) => {
    profile.champ[id] = (profile.champ[id] ?? 0) + championshipPoints(index + 1, race.cars.length);
  });
  save();
}
