/*
 * Puts Yas Marina's centreline, turn, card, music and track entry together.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * Both pads have `s` below 1, as lap fractions do: 0.3 lies three tenths round, not 0.3 metres.
 */
export const yasMarina: Circuit = {
  line,
  turn: [0.439907133597893, 0.898043269452918],
  card,
  music,
  track: {
    stage: 7,
    id: 'hong-kong', name: 'YAS MARINA', subtitle: 'ABU DHABI', country: 'AE',
    difficulty: 6, ground: '#8A8468', sky: ['#E3B27C', '#F5E3C4'],
    pads: [{ s: 0.3, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
};
