/*
 * Text for Yas Marina's card, with `place` in decimal degrees, north and east both positive.
 */
import type { Card } from '../card.ts';

export const card: Card = {
  country: 'UAE',
  place: [24.4672, 54.6031],
  circuit: 'YAS MARINA · UNDER THE LIGHTS',
  phrase: 'A marina circuit with hairpins and a hotel over the track.',
  motto: 'RACE UNDER THE LIGHTS.',
  tip: 'Hairpins: brake late, rotate the car and get on the power.',
};
