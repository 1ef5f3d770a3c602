/*
 * Gathers what describes Silverstone into one record, with the centreline read from JSON.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * The squares of `turn` sum to 1; a pair of another length would scale the line as well as turn
 * it.
 */
export const silverstone: Circuit = {
  line,
  turn: [0.998943082968048, -0.045964301259695],
  card,
  music,
  track: {
    stage: 4,
    id: 'london', name: 'SILVERSTONE', subtitle: 'BRITISH VIREZ OVIV', country: 'GB',
    difficulty: 5, ground: '#3E6A2D', sky: ['#7E9BB5', '#D5E0E8'],
    pads: [{ s: 0.3, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
};
