/*
 * Text for Monza's card; `place` gives latitude before longitude, in degrees, so swapping the two
 * would move the marker.
 */
import type { Card } from '../card.ts';

export const card: Card = {
  country: 'ITA',
  place: [45.6156, 9.2811],
  circuit: 'MONZA · TEMPLE OF SPEED',
  phrase: 'Long straights, tight chicanes and the Parabolica.',
  motto: 'SLIPSTREAM OR NOTHING.',
  tip: 'Slipstream the car ahead on the straights and brake hard for the chicanes.',
};
