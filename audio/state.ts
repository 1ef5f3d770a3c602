// What the published object carries besides its operations.
import type { EngineVoice } from './engine.ts';
import { PERFIS, type EngineProfile } from './profiles.ts';
import type { SetlistTrack } from './songs.ts';
import type { TyreVoice } from './tyres.ts';

interface AudioState {
  /** The context and its buses: there from the first sound on. */
  ctx: AudioContext | null;
  master?: GainNode;
  musicBus?: GainNode;
  sfxBus?: GainNode;
  delayIn?: DelayNode;

  musicOn: boolean;
  sfxOn: boolean;
  /** Volumes from 0 to 1, kept while their bus is switched off. */
  musicVol: number;
  sfxVol: number;
  voiceVol: number;

  /** The synthesised song that plays, and the place it has reached. */
  track: SetlistTrack | null;
  timer: ReturnType<typeof setInterval> | null;
  step: number;
  bar: number;
  nextTime: number;
  stepDur: number;
  drumMap: string[];

  perfil: EngineProfile;
  engine: EngineVoice | null;
  tyres: TyreVoice | null;
}

export const state: AudioState = {
  ctx: null,
  musicOn: true,
  sfxOn: true,
  musicVol: 0.55,
  sfxVol: 0.75,
  voiceVol: 0.8,
  track: null,
  timer: null,
  step: 0,
  bar: 0,
  nextTime: 0,
  stepDur: 0,
  drumMap: [],
  perfil: PERFIS.revolto,
  engine: null,
  tyres: null,
};

/** Why all sound stands still; it goes on when no reason is left. */
export const SUSP = { pausa: false, oculto: false };

export const isSuspended = (): boolean => SUSP.pausa || SUSP.oculto;
