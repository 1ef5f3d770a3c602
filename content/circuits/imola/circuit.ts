/*
 * Joins centreline, card, music and race data into one Circuit.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * Records go by `track.id`, 'ibiza', while fetchDrawn goes by the line's id. `turn` is about -37
 * degrees.
 */
export const imola: Circuit = {
  line,
  turn: [0.794407611657318, -0.60738500684567],
  card,
  music,
  track: {
    stage: 8,
    id: 'ibiza', name: 'IMOLA', subtitle: 'EMILIA-ROMAGNA', country: 'IT',
    difficulty: 5, ground: '#4E7A34', sky: ['#7FA9D4', '#D2E2EE'],
    pads: [{ s: 0.29, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
};
