// Keeps a fault in one thing of the scenery from taking the frame with it.

import { withState, type Context } from '../../render/view.ts';

/** Frames with a fault after which a scenery is given up. */
const TOO_MANY = 120;

export class Guard {
  private readonly known = new Set<string>();
  private failed = false;
  private failedFrames = 0;

  /** Runs a step of the frame and leaves the context as it was. A fault is written to the console once for each name. */
  run(name: string, step: () => void, g?: Context): void {
    try {
      if (g) withState(g, step);
      else step();
    } catch (error) {
      this.failed = true;
      if (!this.known.has(name)) console.error('cenário', name, error);
      this.known.add(name);
    }
  }

  /** Begins a frame; false when there is no more hope. */
  frame(): boolean {
    if (this.failed) this.failedFrames += 1;
    this.failed = false;
    return this.failedFrames < TOO_MANY;
  }
}
