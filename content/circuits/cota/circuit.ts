/*
 * Joins centreline, card, music and race data into one Circuit.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * Stage 1 sorts it first in SEASON, though it is fifth in CIRCUITS. `turn` is a unit vector, about
 * 173 degrees.
 */
export const cota: Circuit = {
  line,
  turn: [-0.99237914740751, 0.12322186409377],
  card,
  music,
  track: {
    stage: 1,
    id: 'los-angeles', name: 'CIRCUIT OF THE AMERICAS', subtitle: 'AUSTIN', country: 'US',
    difficulty: 4, ground: '#6D8A3A', sky: ['#86B4DA', '#DCE9F2'],
    pads: [{ s: 0.31, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
};
