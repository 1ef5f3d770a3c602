// Music, effects and voices: switched on and off, and their volumes.
import { state } from './state.ts';

export function setMusic(on: boolean): void {
  state.musicOn = on;
  follow(state.musicBus, on, state.musicVol);
}

export function setSfx(on: boolean): void {
  state.sfxOn = on;
  follow(state.sfxBus, on, state.sfxVol);
  follow(state.voiceBus, on, state.voiceVol);
}

export function setMusicVol(volume: unknown): void {
  state.musicVol = share(volume);
  follow(state.musicBus, state.musicOn, state.musicVol);
}

export function setSfxVol(volume: unknown): void {
  state.sfxVol = share(volume);
  follow(state.sfxBus, state.sfxOn, state.sfxVol);
}

export function setVoiceVol(volume: unknown): void {
  state.voiceVol = share(volume);
  follow(state.voiceBus, state.sfxOn, state.voiceVol);
}

/** Any input as a volume from 0 to 1; what is no number is 0. */
const share = (volume: unknown): number => Math.min(1, Math.max(0, Number(volume) || 0));

function follow(bus: GainNode | undefined, on: boolean, volume: number): void {
  bus?.gain.setTargetAtTime(on ? volume : 0, bus.context.currentTime, 0.05);
}
