// The game's tables: drivers, tracks, music, modes and prices.

import { circuitos } from './circuitos.ts';
import { DRIVERS } from './drivers.ts';
import { MODES } from './modes.ts';
import { MUSIC, menuMusic, musicFor } from './music.ts';
import { MUZZO_BONUS, QUEIMA, TROCA_NICK_RAW, VEICULO, custoQueima } from './prices.ts';
import { giraEixo } from './rotation.ts';
import { giraLargada } from './start-line.ts';
import { buildTracks } from './tracks.ts';

giraLargada(circuitos);
giraEixo(circuitos);
const TRACKS = buildTracks(circuitos);

/** Track ids in the order in which a season unlocks them. */
const SEASON = TRACKS.map((track) => track.id);

export const content = {
  TROCA_NICK_RAW,
  VEICULO,
  DRIVERS,
  TRACKS,
  MODES,
  SEASON,
  MUSIC,
  musicFor,
  menuMusic,
  QUEIMA,
  custoQueima,
  MUZZO_BONUS,
};
export type Content = typeof content;
