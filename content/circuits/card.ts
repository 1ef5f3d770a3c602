// How a circuit introduces itself: on its postcard, and on the sheet before a race.

export interface Card {
  /** Country, as three letters. */
  country: string;
  /** Degrees north and east. */
  place: readonly [north: number, east: number];
  /** The circuit in a few words; the sheet before the race may have its own. */
  circuit: string;
  intro?: string;
  phrase: string;
  motto: string;
  /** How to drive it. */
  tip: string;
}
