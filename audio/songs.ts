// The synthesised songs, by track id: one short rock loop for each.
import { SEASON } from '../content/circuits/circuits.ts';
import type { SetlistTrack } from '../content/circuits/music.ts';

export type { SetlistTrack };

export const SETLIST: Readonly<Record<string, SetlistTrack>> = Object.fromEntries(
  SEASON.map(({ track, music }) => [track.id, music.song]),
);
