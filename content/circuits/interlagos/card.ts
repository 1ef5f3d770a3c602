/*
 * Holds the words and the place with which this circuit introduces itself.
 */
import type { Card } from '../card.ts';

/**
 * Both degrees are negative: south and west. `intro` replaces `circuit` before the race.
 */
export const card: Card = {
  country: 'BRA',
  place: [-23.7036, -46.6997],
  circuit: 'INTERLAGOS · FAMOUS CORNERS · 1.1 KM',
  intro: 'INTERLAGOS · ANTI-CLOCKWISE',
  phrase: '4.3 km run anticlockwise, with 40 m of climb from Junção to the pit straight.',
  motto: 'CONCRETE NEVER SLEEPS.',
  tip: 'Descida do Lago comes early: lift, turn in, get out clean.',
};
