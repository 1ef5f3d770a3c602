// The synthesised songs: one short rock loop for each city, a step being a sixteenth.

export interface SetlistTrack {
  name: string;
  /** Beats a minute; a beat is four steps. */
  bpm: number;
  /** Semitones above A at 55 Hz. */
  root: number;
  /** Guitar, one entry for each step: semitones above the root, or null for a rest. */
  riff: readonly (number | null)[];
  bass: readonly (number | null)[];
  /** The phrase of every fourth bar: eight eighths. */
  lead: readonly number[];
  /** One token for each step: k kick, s snare, h closed hat, o open hat. */
  drums: string;
}

export const SETLIST: Readonly<Record<string, SetlistTrack>> = {
  'los-angeles': {
    name: 'SUNSET RUNNER', bpm: 148, root: 16,
    riff: [0, 0, 12, 0, 0, 10, 0, 7, 0, 0, 12, 0, 15, 14, 12, 10],
    bass: [0, null, 0, 0, null, 0, null, 7, 0, null, 0, 0, 3, null, 5, null],
    lead: [24, 22, 19, 22, 24, 27, 26, 24],
    drums: 'k h s h k k s h k h s h k s o h',
  },
  'sao-paulo': {
    name: 'AVENIDA REKT', bpm: 156, root: 14,
    riff: [0, 0, 0, 7, 0, 0, 10, 0, 0, 12, 0, 0, 15, 0, 14, 12],
    bass: [0, null, null, 0, 7, null, null, 7, 0, null, null, 0, 7, null, 10, null],
    lead: [19, 24, 27, 26, 24, 22, 24, 19],
    drums: 'k h h s k h s k k h s h k s h o',
  },
  'new-york': {
    name: 'MARGIN CALL', bpm: 142, root: 12,
    riff: [0, null, 0, 0, 8, null, 7, null, 0, null, 0, 0, 10, null, 8, null],
    bass: [0, null, 0, 0, null, null, 7, null, 0, null, 0, 0, null, null, 8, null],
    lead: [24, 24, 27, 26, 24, 24, 22, 20],
    drums: 'k h k k s h h h k h k k s h o h',
  },
  london: {
    name: 'FLAT OUT', bpm: 134, root: 10,
    riff: [0, 0, 0, 3, 3, 3, 5, 5, 0, 0, 0, 3, 3, 3, 8, 10],
    bass: [0, null, 0, null, 3, null, 5, null, 0, null, 0, null, 3, null, 8, 10],
    lead: [27, 27, 27, 24, 29, 29, 27, 24],
    drums: 'k h h h s h h k k h k h s h h o',
  },
  tokyo: {
    name: 'DUNE RUNNER', bpm: 168, root: 18,
    riff: [0, 0, 0, 5, 0, 0, 0, 7, 0, 0, 0, 10, 12, 10, 7, 5],
    bass: [0, null, 0, 0, 0, null, 0, null, 0, null, 0, 0, 0, null, 7, null],
    lead: [24, 27, 29, 27, 24, 22, 19, 22],
    drums: 'k h k h s h k k k h h k s h o h',
  },
  seoul: {
    name: 'SLIPSTREAM', bpm: 172, root: 17,
    riff: [0, 3, 0, 5, 0, 7, 0, 8, 0, 10, 0, 12, 0, 14, 0, 15],
    bass: [0, null, null, 0, null, null, 0, null, 0, null, null, 0, null, null, 10, null],
    lead: [15, 19, 17, 20, 19, 22, 24, 27],
    drums: 'k h s h k h s h k h s h k h s o',
  },
  'hong-kong': {
    name: 'LIGHTS OUT', bpm: 160, root: 13,
    riff: [0, 0, 1, 0, 0, 4, 5, 4, 0, 0, 1, 0, 7, 5, 4, 1],
    bass: [0, null, null, 0, null, 0, null, null, 0, null, 1, null, 0, null, null, 1],
    lead: [24, 25, 28, 29, 28, 25, 24, 19],
    drums: 'k h s h h h s k k h h h s h s o',
  },
  ibiza: {
    name: 'ZINKO ISLAND', bpm: 128, root: 15,
    riff: [0, null, null, 0, null, null, 3, null, 0, null, null, 10, null, null, 8, null],
    bass: [0, null, 0, null, null, null, 0, 3, null, null, 10, null, null, null, 8, null],
    lead: [27, 26, 24, 24, 22, 24, 20, 20],
    drums: 'k h h s k h s h k h h s k h s o',
  },
};
