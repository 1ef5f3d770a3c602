// What boards show of a player.

export interface Face {
  nick: string | null;
  country: string | null;
  photo: string | null;
}

/** Where photos are served, under the server's base. */
export const PHOTOS = '/api/perfil/foto/';

/** The columns of `profiles` that it takes. */
export const FACE = 'nick, country, photo';

export function faceOf({ nick, country, photo }: Face): { nick: string; pais: string; foto: string } {
  return { nick: nick ?? '', pais: country ?? '', foto: photo ? PHOTOS + photo : '' };
}
