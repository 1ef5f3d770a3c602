// What the published object carries besides its operations.
import { PERFIS, type EngineProfile } from './profiles.ts';
import type { SetlistTrack } from './songs.ts';

/** The player's engine while it sounds. */
export interface EngineVoice {
  /** Fundamental, sub-octave, fifth and firing pulses. */
  o1: OscillatorNode;
  o2: OscillatorNode;
  o2g: GainNode;
  o3: OscillatorNode;
  o4: OscillatorNode;
  o4g: GainNode;
  lp: BiquadFilterNode;
  ws: WaveShaperNode;
  /** Intake. */
  bp: BiquadFilterNode;
  bpG: GainNode;
  /** The body of the voice, and the lope that shakes it at idle. */
  g: GainNode;
  lfo: OscillatorNode;
  lfoG: GainNode;
  /** Turbo: two whistles and a hiss. */
  tw: OscillatorNode;
  tw2: OscillatorNode;
  twG: GainNode;
  tn: AudioBufferSourceNode;
  tbp: BiquadFilterNode;
  tnG: GainNode;

  /** How fast the turbo turns, from 0 to 1. */
  spool: number;
  lastLoad: number;
  /** Audio times of the last pop and the last blow-off. */
  tPop: number;
  tBov: number;
}

/** The player's tyres, and the wind around those who sit in the car. */
interface TyreVoice {
  n: AudioBufferSourceNode;
  bp: BiquadFilterNode;
  g: GainNode;
  air: BiquadFilterNode;
  airG: GainNode;
}

interface AudioState {
  /** The context and its buses: there from the first sound on. */
  ctx: AudioContext | null;
  master?: GainNode;
  musicBus?: GainNode;
  sfxBus?: GainNode;
  voiceBus?: GainNode;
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
  perfil: PERFIS.revolto!,
  engine: null,
  tyres: null,
};

/** Why all sound stands still; it goes on when no reason is left. */
export const SUSP = { pausa: false, oculto: false };

export const isSuspended = (): boolean => SUSP.pausa || SUSP.oculto;
