// Every sound of the game: one object with its operations and its state.
import { falaGravada, preloadVoz } from './driver-voices.ts';
import { sfx } from './effects.ts';
import { blowoff, pop, shift } from './engine-cracks.ts';
import { engineProfile, engineState, startEngine, stopEngine } from './engine.ts';
import { init } from './graph.ts';
import { setMusic, setMusicVol, setSfx, setSfxVol, setVoiceVol } from './mixer.ts';
import { pauseRecorded, playRecorded, stopRecorded } from './recorded.ts';
import { playTrack, stopMusic, trackName } from './sequencer.ts';
import { SETLIST } from './songs.ts';
import { state } from './state.ts';
import { hush, resume, suspende } from './suspension.ts';
import { trovao } from './thunder.ts';
import { startTyres, stopTyres, tyreState } from './tyres.ts';

export const audio = Object.assign(state, {
  init,
  resume,
  suspende,
  hush,
  setMusic,
  setSfx,
  setMusicVol,
  setSfxVol,
  SETLIST,
  playTrack,
  stopMusic,
  trackName,
  playRecorded,
  pauseRecorded,
  stopRecorded,
  engineProfile,
  startEngine,
  engineState,
  stopEngine,
  shift,
  blowoff,
  pop,
  startTyres,
  tyreState,
  stopTyres,
  sfx,
  trovao,
  falaGravada,
  preloadVoz,
  setVoiceVol,
});
export type AudioEngine = typeof audio;
