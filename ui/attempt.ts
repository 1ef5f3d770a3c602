// For steps that decorate the game and must never stop it.

/** Runs a step; what it throws is written to the console and goes no further. */
export function semErro(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(error);
  }
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : '';
}
