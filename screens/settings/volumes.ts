// How loud the player wants music, effects and voices.
import { clamp } from '../../maths/numbers.ts';
import { local } from '../../ui/store.ts';

/** Percent. */
const DEFAULTS = { musica: 55, efeitos: 75, voz: 80 };
export type VolumeLevels = typeof DEFAULTS;
export type Volume = keyof VolumeLevels;

const STORED = 'znk2_som';

/** The one live record; the dialog changes it. */
export const levels: VolumeLevels = { ...DEFAULTS };
const stored = Object(local.getJson(STORED)) as Partial<Record<Volume, unknown>>;
for (const volume of Object.keys(DEFAULTS) as Volume[]) setLevel(volume, stored[volume]);

/** What is no number becomes the default. */
export function setLevel(volume: Volume, value: unknown): void {
  const number = Number(value);
  levels[volume] = Number.isFinite(number) ? clamp(Math.round(number), 0, 100) : DEFAULTS[volume];
}

export const storeLevels = (): void => void local.setJson(STORED, levels);

export function resetLevels(): void {
  Object.assign(levels, DEFAULTS);
  storeLevels();
  applyLevels();
}

/** The audio engine keeps them also before it may sound. */
export function applyLevels(): void {
  const audio = globalThis.ZNK_AUDIO as typeof globalThis.ZNK_AUDIO | undefined;
  audio?.setMusicVol(levels.musica / 100);
  audio?.setSfxVol(levels.efeitos / 100);
  audio?.setVoiceVol(levels.voz / 100);
}
