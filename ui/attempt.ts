// For steps that decorate the game and must never stop it.
import { say } from './translate.ts';

/** Runs a step; what it throws is written to the console and goes no further. */
export function semErro(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(error);
  }
}

/** What went wrong, in the player's language where that is known. The words are the same for every amount. */
export function messageOf(error: unknown): string {
  if (!(error instanceof Error)) return '';
  const amounts: string[] = [];
  const words = error.message.replace(/[\d.,]+ (?:\$MUZZO|USDT)/g, (amount) => `{${amounts.push(amount) - 1}}`);
  return say(words, ...amounts);
}
