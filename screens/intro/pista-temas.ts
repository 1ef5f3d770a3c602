// What a track is known for, and how to drive it.

export interface TrackTheme {
  /**
   * Kept in capitals as it is to be read: a circuit or its place, a middle dot, then a second
   * phrase, as in "SILVERSTONE · BRITISH GP".
   */
  lema: string;
  /** A tip. */
  dica: string;
}

/**
 * Keyed by track id, which names a city, while the texts speak of a circuit: `seoul` holds the
 * words for Monza. Find an entry by its key, not by its motto. The type promises a theme for every
 * string, but an id that is not listed gives undefined when the program runs, and the compiler
 * won't warn of it, so a reader needs a fallback of its own.
 */
export const TEMA: Readonly<Record<string, TrackTheme>> = {
  'los-angeles': {
    lema: 'COTA · AUSTIN, TEXAS',
    dica: 'Chain the esses cleanly and save the nitro for the back straight.',
  },
  'sao-paulo': {
    lema: 'INTERLAGOS · ANTI-CLOCKWISE',
    dica: 'Descida do Lago comes early: lift, turn in, get out clean.',
  },
  'new-york': {
    lema: 'SPA-FRANCORCHAMPS · ARDENNES',
    dica: 'Fast corners and big elevation changes: stay smooth and keep the line.',
  },
  london: {
    lema: 'SILVERSTONE · BRITISH GP',
    dica: 'Flowing sweepers: a clean line beats a late brake.',
  },
  tokyo: {
    lema: 'ZANDVOORT · DUNES',
    dica: 'Banked corners: use the camber and keep your speed up.',
  },
  seoul: {
    lema: 'MONZA · TEMPLE OF SPEED',
    dica: 'Slipstream the car ahead on the straights and brake hard for the chicanes.',
  },
  'hong-kong': {
    lema: 'YAS MARINA · UNDER THE LIGHTS',
    dica: 'Hairpins: brake late, rotate the car and get on the power.',
  },
  ibiza: {
    lema: 'IMOLA · ENZO E DINO',
    dica: 'Classic corners: brake early for Tosa and Rivazza.',
  },
};

/** What lies on the road, by its icon. */
export const ITENS: readonly { k: string; n: string; d: string }[] = [
  { k: 'ammo', n: 'HOMING ROCKET', d: '+2 rockets. Hold the lock, fire: 24 damage.' },
  { k: 'drop', n: 'MINE', d: '+2 mines. Drop behind you: 34 damage.' },
  { k: 'nitro', n: 'NITRO', d: 'Refills 55% of the boost tank.' },
  { k: 'repair', n: 'LIFE', d: '+35% health and fixes dents.' },
  { k: 'armor', n: 'ARMOR', d: '+55% plating before health drops.' },
  { k: 'shield', n: 'SHIELD', d: '5 seconds of full protection.' },
  { k: 'muzzo', n: '$MUZZO', d: '+100 $MUZZO bonus each, paid by the house if you win.' },
];
