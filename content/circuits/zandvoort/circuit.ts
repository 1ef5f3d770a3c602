/*
 * Combines Zandvoort's centreline, turn, card, music and track entry in one record.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * The id 'tokyo' differs from the name, so renaming the circuit on screen need not touch the id.
 */
export const zandvoort: Circuit = {
  line,
  turn: [0.383446872093594, 0.923562935744846],
  card,
  music,
  track: {
    stage: 5,
    id: 'tokyo', name: 'ZANDVOORT', subtitle: 'DUNES', country: 'NL',
    difficulty: 5, ground: '#8C8F5A', sky: ['#86A9C9', '#D5E3EE'],
    pads: [{ s: 0.25, len: 30, u: 0, w: 4 }, { s: 0.9, len: 30, u: 0, w: 4 }],
  },
};
