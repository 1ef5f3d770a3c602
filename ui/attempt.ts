// For steps that decorate the game and must never stop it.
import { T } from './translate.ts';

/** Runs a step; what it throws is written to the console and goes no further. */
export function semErro(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(error);
  }
}

/** What went wrong, in the player's language where that is known. */
export function messageOf(error: unknown): string {
  return error instanceof Error ? T(error.message) : '';
}
