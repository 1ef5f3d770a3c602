// The recorded music of each track and of the menu.

import { SEASON } from './circuits/circuits.ts';
import type { RecordedSong } from './circuits/music.ts';
import type { TrackDef } from './tracks.ts';

interface MusicChoice {
  url: string;
  title: string;
  trim: number;
}

/** By track id, and `menu`. */
export const MUSIC: { menu: Required<RecordedSong> } & Record<string, RecordedSong | undefined> = {
  menu: { file: 'MAIN MENU THEME — “ZINKO AFTER DARK”.ogg', title: 'ZINKO AFTER DARK', trim: 1.134 },
  ...Object.fromEntries(SEASON.map(({ track, music }) => [track.id, music.recorded])),
};

const MUSIC_DEFAULT_TRIM = 1.13;

/** The build stamp makes browsers fetch the music anew after an update. */
function address(file: string): string {
  const build = (globalThis as { ZNK_BUILD?: string }).ZNK_BUILD || '1';
  return `assets/tracks/${encodeURIComponent(file)}?v=${build}`;
}

export function musicFor(track: Pick<TrackDef, 'id' | 'name' | 'subtitle'>): MusicChoice {
  const row: Partial<RecordedSong> = MUSIC[track.id] ?? {};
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
