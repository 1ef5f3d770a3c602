/*
 * Joins centreline, card, music and race data into one Circuit, with billboards of its own.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * The second pad is shifted right: `u` -2.5 with half-width 3 covers -5.5 to 0.5 m, so it barely
 * crosses the centreline. `boards` stands in for the common set instead of adding to it.
 */
export const interlagos: Circuit = {
  line,
  turn: [-0.86244261824284, -0.506154848083503],
  card,
  music,
  track: {
    stage: 2,
    id: 'sao-paulo', name: 'SÃO PAULO', subtitle: 'INTERLAGOS', country: 'BR',
    difficulty: 2, ground: '#4E7A34', sky: ['#6FA8D8', '#CFE3F0'],
    pads: [{ s: 0.205, len: 30, u: 0, w: 4 }, { s: 0.935, len: 30, u: -2.5, w: 3 }],
    boards: [
      { s: 0.03, side: 1, text: 'TOO MUZZO TO QUIT', color: '#FF2BD1' },
      { s: 0.16, side: -1, text: 'WEN LAMBO?', color: '#FFC53D' },
      { s: 0.29, side: 1, text: 'PANIC SELL', color: '#FF3B4E' },
      { s: 0.45, side: -1, text: 'RAMEN > LAMBO', color: '#39FF88' },
      { s: 0.64, side: 1, text: 'EXIT LIQUIDITY', color: '#FF3B4E' },
      { s: 0.8, side: -1, text: 'CATS MOVE THE WORLD', color: '#28E9FF' },
      { s: 0.92, side: 1, text: '$MUZZO', color: '#FFC53D' },
    ],
  },
};
