/*
 * Holds the words and the place with which this circuit introduces itself.
 */
import type { Card } from '../card.ts';

/**
 * Three letters for the country here, two in the Course.
 */
export const card: Card = {
  country: 'ITA',
  place: [44.3439, 11.7167],
  circuit: 'IMOLA · ENZO E DINO',
  phrase: 'Tamburello, Tosa and Rivazza: classic corners and nothing forgiven.',
  motto: 'CLASSIC. UNFORGIVING.',
  tip: 'Classic corners: brake early for Tosa and Rivazza.',
};
