// What a race tells the page around it, which then puts screens on and off: a race opens none itself.
import type { RaceResult } from './results/result.ts';

export const raceHooks = {
  /** A race goes on screen, and sets up its own instruments after this. */
  starts(): void {},
  /** It was left, or broke off: there is nothing to show of it. */
  left(): void {},
  /** What came of it; null when nobody can say. */
  ends(_result: RaceResult | null): void {},
};
