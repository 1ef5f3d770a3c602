// Keeps a fault in one thing of the scenery from taking the frame with it.

import { withState, type Context } from '../../render/view.ts';

/** Faults after which a scenery is given up: some seconds of a thing that fails in every frame. */
const TOO_MANY = 300;

export class Guard {
  private readonly known = new Set<string>();
  private faults = 0;

  /** Runs a step of the frame and leaves the context as it was. A fault is written to the console once for each name. */
  run(name: string, step: () => void, g?: Context): void {
    try {
      if (g) withState(g, step);
      else step();
    } catch (error) {
      this.faults += 1;
      if (!this.known.has(name)) console.error('cenário', name, error);
      this.known.add(name);
    }
  }

  get worn(): boolean {
    return this.faults > TOO_MANY;
  }
}
