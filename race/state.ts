// What the game page knows: one record, shared by every part of the shell and by other modules through ZNK_GAME.
import { content } from '../content/content.ts';
import type { ModeDef } from '../content/modes.ts';
import type { Race } from '../sim/race.ts';
import type { RaceHeader, UpgradeLevels } from '../sim/header.ts';
import type { Recorder } from '../sim/recorder.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import type { RaceKind } from './kinds/kind.ts';
import { profile } from './profile.ts';
import type { ShareBonus } from './share-bonus.ts';
import type { TableRace } from './table/table-race.ts';

export type ScreenId = 's-title' | 's-garage' | 's-shop' | 's-stage' | 's-stake' | 's-results';

export interface GameState {
  /** The screen on show; empty while a race is. */
  screen: ScreenId | '';
  /** Chosen driver, city and mode. */
  driver: string;
  stage: string;
  mode: string;

  /** The race on the page, or the last one, and what kind of race it is. */
  race: Race | null;
  kind: RaceKind | null;
  /** The table at which it is raced, until there is a result. */
  mesa: TableRace | null;
  /** The player's car. */
  hero: Vehicle | null;
  track: Track | null;
  /** True from a race's start until it ends, is quit or is left: the frames run only then. */
  running: boolean;
  paused: boolean;
  /** The notice that asks for the phone to be turned hides the race: one that can wait does, and so does its intro. */
  covered: boolean;
  /** The track intro is up: the race is drawn but does not move. */
  intro: boolean;
  /** The place of the race is there. Until then nothing is drawn, and a race that can wait does. */
  ready: boolean;
  /** Page clock in ms at the last frame, or when the race's clock last started. */
  last: number;
  /** Seconds left of the freeze after a wipeout. */
  hitStop: number;
  /** Seconds left of watching the own car past the flag; null until the flag. */
  endBeat: number | null;
  /** Page clock in ms of the last picture while paused, and of the last one at all; 0 when there is none. */
  ultPausa: number;
  ultDesenho: number;
  /** Seconds since the last picture. */
  dtDraw: number;

  recorder: Recorder | null;
  /** Header and seed of the race last started, for whoever inspects the page. */
  raceHeader: RaceHeader | null;
  seed: number;
  /** Forced on the next race. */
  pendingSeed: number | null;
  /** The final lap was called out. */
  _finalCalled: boolean;

  /** Choice of the mode picker: tables with real stakes, or the ranked arcade; neither is practice. */
  apostaReal: boolean;
  arcade: boolean;

  /** Levels chosen in the workshop and not yet paid, and the driver they are for. */
  upgEscolha: UpgradeLevels | null;
  upgDono: string;
  queimando: boolean;

  /** For the share card: the last picture, the winner, the bonus. */
  quadroFinal: HTMLCanvasElement | null;
  vencedorNome: string;
  bonusPendente: ShareBonus | null;
}

export const state: GameState = {
  screen: 's-title',
  driver: profile.driver,
  stage: 'sao-paulo',
  mode: 'practice',
  race: null,
  kind: null,
  mesa: null,
  hero: null,
  track: null,
  running: false,
  paused: false,
  covered: false,
  intro: false,
  ready: false,
  last: 0,
  hitStop: 0,
  endBeat: null,
  ultPausa: 0,
  ultDesenho: 0,
  dtDraw: 0,
  recorder: null,
  raceHeader: null,
  seed: 0,
  pendingSeed: null,
  _finalCalled: false,
  apostaReal: false,
  arcade: false,
  upgEscolha: null,
  upgDono: '',
  queimando: false,
  quadroFinal: null,
  vencedorNome: '',
  bonusPendente: null,
};

/** The chosen mode; practice while none is. */
export const chosenMode = (): ModeDef => content.MODES[state.mode] ?? content.MODES['practice']!;

/** Real stakes are chosen, and this build knows them. */
export const realWager = (): boolean => state.apostaReal && !globalThis.ZNK_SEM_APOSTA;
