// All that one car was told in a race: two bytes a tick.
import type { Lane } from '../../protocol/table-race.ts';

/** Ticks of a lap or so. */
const FIRST = 4096;

export class LaneLog {
  length = 0;
  #buttons = Buffer.alloc(FIRST);
  #steer = Buffer.alloc(FIRST);

  add(buttons: number, steer: number): void {
    if (this.length === this.#buttons.length) {
      this.#buttons = Buffer.concat([this.#buttons, Buffer.alloc(this.length)]);
      this.#steer = Buffer.concat([this.#steer, Buffer.alloc(this.length)]);
    }
    this.#buttons[this.length] = buttons;
    this.#steer[this.length++] = steer;
  }

  since(tick: number): Lane {
    return { i: this.#buttons.toString('base64', tick, this.length), s: this.#steer.toString('base64', tick, this.length) };
  }
}
