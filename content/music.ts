// The recorded music of each track and of the menu.

import type { TrackDef } from './tracks.ts';

interface MusicRow {
  /** Name in the music folder. */
  file: string;
  title?: string;
  /** Gain that brings the file to -14.3 dB RMS, the level of the synthesised music. */
  trim: number;
}

interface MusicChoice {
  url: string;
  title: string;
  trim: number;
}

/** By track id, and `menu`. */
export const MUSIC = {
  menu: { file: 'MAIN MENU THEME — “ZINKO AFTER DARK”.ogg', title: 'ZINKO AFTER DARK', trim: 1.134 },
  'los-angeles': { file: 'LOS ANGELES — SUNSET STRIP.ogg', title: 'BIG SKY RUN', trim: 1.153 },
  'sao-paulo': { file: 'sao paulo.ogg', trim: 1.103 },
  'new-york': { file: 'NEW YORK — WALL STREET RUN.ogg', title: 'ARDENNES RUSH', trim: 1.132 },
  london: { file: 'LONDON — CROWN COURT.ogg', title: 'FLAT OUT', trim: 1.128 },
  tokyo: { file: 'TOKYO — THE CROWN GATE.ogg', title: 'DUNE RUNNER', trim: 1.162 },
  seoul: { file: 'SEOUL — KIMCHI PREMIUM.ogg', title: 'SLIPSTREAM', trim: 1.125 },
  'hong-kong': { file: 'HONG KONG — HARBOUR NEON.ogg', title: 'LIGHTS OUT', trim: 1.141 },
  ibiza: { file: 'IBIZA — SUNSET CLUB.ogg', title: 'TWILIGHT LAP', trim: 1.144 },
} satisfies Record<string, MusicRow>;

const MUSIC_DEFAULT_TRIM = 1.13;

/** The build stamp makes browsers fetch the music anew after an update. */
function address(file: string): string {
  const build = (globalThis as { ZNK_BUILD?: string }).ZNK_BUILD || '1';
  return `assets/tracks/${encodeURIComponent(file)}?v=${build}`;
}

export function musicFor(track: Pick<TrackDef, 'id' | 'name' | 'subtitle'>): MusicChoice {
  const row: Partial<MusicRow> = (MUSIC as Record<string, MusicRow>)[track.id] ?? {};
  return {
    url: address(row.file || `${track.name.toUpperCase()} — ${track.subtitle.toUpperCase()}.ogg`),
    title: row.title || track.subtitle.toUpperCase(),
    trim: row.trim || MUSIC_DEFAULT_TRIM,
  };
}

export function menuMusic(): MusicChoice {
  const { file, title, trim } = MUSIC.menu;
  return { url: address(file), title, trim };
}
