/*
 * Joins Monza's centreline, turn, card, music and track entry into one record.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * The id is 'seoul' although the name is MONZA, so a lookup by id needs 'seoul'.
 */
export const monza: Circuit = {
  line,
  turn: [-0.629668600516061, -0.776863857779563],
  card,
  music,
  track: {
    stage: 6,
    id: 'seoul', name: 'MONZA', subtitle: 'AUTODROMO NAZIONALE', country: 'IT',
    difficulty: 6, ground: '#4E7A34', sky: ['#6FA8D8', '#CFE3F0'],
    pads: [{ s: 0.76, len: 30, u: 0, w: 4 }, { s: 0.95, len: 30, u: 0, w: 4 }],
  },
};
