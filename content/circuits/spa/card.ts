/*
 * Text for Spa's card; its three-letter country code is separate from the two-letter one in the
 * track entry.
 */
import type { Card } from '../card.ts';

export const card: Card = {
  country: 'BEL',
  place: [50.4372, 5.9714],
  circuit: 'SPA-FRANCORCHAMPS · ARDENNES',
  phrase: 'Eau Rouge, Kemmel and Pouhon in the Ardennes forest.',
  motto: 'RAIN OR SHINE. FULL SEND.',
  tip: 'Fast corners and big elevation changes: stay smooth and keep the line.',
};
