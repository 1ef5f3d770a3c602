// The music of a circuit: a recording, and a short synthesised rock loop that needs no file.

export interface RecordedSong {
  /** Name in the music folder. */
  file: string;
  title?: string;
  /** Gain that brings the file to -14.3 dB RMS, the level of the synthesised music. */
  trim: number;
}

/** A step is a sixteenth. */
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

export interface Music {
  recorded: RecordedSong;
  song: SetlistTrack;
}
