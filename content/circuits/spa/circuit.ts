/*
 * Builds Spa's record from its centreline, card, music and track settings.
 */
import type { Circuit } from '../circuit.ts';
import { card } from './card.ts';
import line from './line.json' with { type: 'json' };
import { music } from './music.ts';

/**
 * As cosine and sine, `turn` is about 178.7 degrees, so the centreline is turned almost half
 * round.
 */
export const spa: Circuit = {
  line,
  turn: [-0.999737603561408, 0.02290685542133],
  card,
  music,
  track: {
    stage: 3,
    id: 'new-york', name: 'SPA-FRANCORCHAMPS', subtitle: 'ARDENNES', country: 'BE',
    difficulty: 7, ground: '#3F6B2E', sky: ['#5F8F8A', '#C9DDE4'],
    pads: [{ s: 0.21, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
};
