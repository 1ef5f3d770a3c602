/*
 * Text for Zandvoort's card, with `place` as latitude, then longitude, in decimal degrees.
 */
import type { Card } from '../card.ts';

export const card: Card = {
  country: 'NED',
  place: [52.3888, 4.5409],
  circuit: 'ZANDVOORT · DUNES',
  phrase: 'Banked corners and dunes by the North Sea.',
  motto: 'SEND IT THROUGH THE DUNES.',
  tip: 'Banked corners: use the camber and keep your speed up.',
};
