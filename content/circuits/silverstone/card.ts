/*
 * Text for Silverstone's card; the negative second number of `place` is a longitude west of
 * Greenwich.
 */
import type { Card } from '../card.ts';

export const card: Card = {
  country: 'UK',
  place: [52.0786, -1.0169],
  circuit: 'SILVERSTONE · BRITISH GP',
  phrase: 'Copse, Maggotts and Becketts: fast, flowing and unforgiving.',
  motto: 'KEEP IT FLAT.',
  tip: 'Flowing sweepers: a clean line beats a late brake.',
};
