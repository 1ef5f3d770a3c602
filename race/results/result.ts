// What the results screen shows of a race. Each kind of race writes its own.
import type { ModeDef } from '../../content/modes.ts';
import type { Child } from '../../ui/h.ts';
import type { Racer } from '../identity.ts';
import type { SoloFigures } from './solo-figures.ts';

export interface RaceResult {
  /** Asked anew at every painting, so that it follows the language. */
  sheet(): ResultSheet;
  /** The mode whose entry another race like this costs; null when it is free. */
  again: ModeDef | null;
  /** What the ceremony over the results shows, where there is one. */
  figures: SoloFigures | null;
  /** Set by the screen that shows it: something on the sheet has changed. */
  changed?: () => void;
}

export interface ResultSheet {
  /** Headline and its colour. */
  title: string;
  color: string;
  /** The player's prize, ready to read, or empty. */
  prize: string;
  winner: Racer;
  winnerColor: string;
  /** Who won, and where. */
  line: Child;
  /** Headings of the table: place, driver, then figures. */
  columns: string[];
  rows: ResultLine[];
  /** The first three, where no ceremony shows them. */
  podium?: PodiumPlace[];
  /** Label, value and kind of each line of the race pay; kinds are style names. */
  pay: [label: string, value: string, kind?: string][];
  championship: ResultLine[];
  note: Child;
}

export interface PodiumPlace {
  car: Racer;
  me: boolean;
  name: string;
  color: string;
  time: string;
  /** Ready to read, or empty. */
  prize: string;
}

export interface ResultLine {
  place: number;
  /** The player's own. */
  me: boolean;
  name: string;
  color: string;
  /** Address of the player's picture, or empty. */
  photo: string;
  figures: (string | number)[];
}
