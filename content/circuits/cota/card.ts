/*
 * Holds the words and the place with which this circuit introduces itself.
 */
import type { Card } from '../card.ts';

/**
 * East is positive, so -97.6411 lies west of Greenwich.
 */
export const card: Card = {
  country: 'USA',
  place: [30.1328, -97.6411],
  circuit: 'COTA · AUSTIN, TEXAS',
  phrase: 'Esses, a long back straight and a hairpin: Texas-sized speed.',
  motto: 'BIG SKY. FULL SEND.',
  tip: 'Chain the esses cleanly and save the nitro for the back straight.',
};
