// What boards show of a player.
import { photoPath } from './photos.ts';

export interface Face {
  nick: string | null;
  country: string | null;
  photo: string | null;
}

/** The columns of `profiles` that it takes. */
export const FACE = 'nick, country, photo';

export function faceOf({ nick, country, photo }: Face): { nick: string; pais: string; foto: string } {
  return { nick: nick ?? '', pais: country ?? '', foto: photoPath(photo) };
}
