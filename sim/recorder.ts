// Writes down what the player's car was told in every tick: the proof of a race.
import { normaliseHeader, type HeaderInput, type RaceHeader } from './header.ts';
import { encodeBytes, packInput, steerToByte } from './input.ts';
import type { Race } from './race.ts';
import type { Vehicle } from './vehicle.ts';

export const LOG_MAGIC = 'ZNK1';
/** Twelve minutes at 60 ticks a second. */
export const MAX_TICKS = 60 * 60 * 12;

interface InputLane {
  n: number;
  i: string;
  s: string;
}

/** A race of one human carries its lane itself, a table race one lane for each human in `p`. */
export interface RaceLog {
  m: string;
  h: RaceHeader;
  n: number;
  i?: string;
  s?: string;
  p?: InputLane[];
}

declare const console: { warn(text: string): void } | undefined;

export class Recorder {
  readonly header: RaceHeader;
  readonly bytes: number[] = [];
  readonly steer: number[] = [];
  readonly hero: Vehicle;
  readonly race: Race;
  stopped = false;
  invalid: 'hero-is-ai' | null = null;

  constructor(race: Race, hero: Vehicle, header: HeaderInput) {
    this.header = normaliseHeader(header);
    this.race = race;
    this.hero = hero;
    if (hero.isAI || this.#aiDrivesHero()) {
      this.invalid = 'hero-is-ai';
      this.stopped = true;
      if (typeof console !== 'undefined') {
        console.warn(
          '[ZNK] input log disabled: the hero is AI-driven (?auto=1). ' +
            'This race cannot be re-simulated and must never be paid.',
        );
      }
      return;
    }
    race.beforeTick.push(this.#sample);
  }

  /** Ends the recording; what was recorded stays. */
  stop(): this {
    this.stopped = true;
    const hook = this.race.beforeTick.indexOf(this.#sample);
    if (hook >= 0) this.race.beforeTick.splice(hook, 1);
    return this;
  }

  ticks(): number {
    return this.bytes.length;
  }

  toLog(): RaceLog {
    // An AI bound after the start rewrites the input behind our back: such a log would replay another race.
    if (!this.invalid && this.#aiDrivesHero()) this.invalid = 'hero-is-ai';
    if (this.invalid) throw new Error(`input log is not valid for settlement: ${this.invalid}`);
    return {
      m: LOG_MAGIC,
      h: this.header,
      n: this.bytes.length,
      i: encodeBytes(this.bytes),
      s: encodeBytes(this.steer),
    };
  }

  readonly #sample = (): void => {
    if (this.stopped) return;
    if (this.bytes.length >= MAX_TICKS) {
      this.stopped = true;
      return;
    }
    this.bytes.push(packInput(this.hero.input));
    this.steer.push(steerToByte(this.hero.input.steer));
  };

  #aiDrivesHero(): boolean {
    return this.race.ais.some((ai) => ai.v === this.hero);
  }
}
