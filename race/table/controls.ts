// What the player wants of the car, in a record of its own: the car's input belongs to the ticks that the server has confirmed.
import { moveTowards } from '../../maths/numbers.ts';
import type { VehicleInput } from '../../sim/vehicle.ts';

type Control = keyof VehicleInput;

const HANDS_OFF: Readonly<VehicleInput> = { throttle: 0, brake: 0, steer: 0, handbrake: false, boost: false, fire: false, drop: false };
const CONTROLS = Object.keys(HANDS_OFF) as Control[];
/**
 * A short press stays until a tick has carried it; wheel and pedals only for these milliseconds, in which the server
 * confirms some: on a slow line a touch of the wheel would become a swerve. A trigger has its own pause after each shot.
 */
const TOUCH = 100;
/** Full lock in a twelfth of a second, as the race turns the wheel. */
const WHEEL_RATE = 12;

export class Controls {
  /** To be sent; it goes out again and again as it then is. */
  readonly input: VehicleInput = { ...HANDS_OFF };
  /** The steering wheel as the player holds it, −1 to 1. */
  wheel = 0;
  /** When each control was pressed that no tick has carried yet, in milliseconds. */
  readonly #pressed = new Map<Control, number>();

  /** Takes over what is held now. `dt` is the time since the last frame, in seconds. */
  follow(live: Readonly<VehicleInput>, now: number, dt: number): void {
    const before = { ...this.input };
    Object.assign(this.input, live);
    for (const control of CONTROLS) {
      if (live[control] && !before[control]) this.#pressed.set(control, now);
      const since = this.#pressed.get(control);
      const waits = since !== undefined && (control === 'fire' || control === 'drop' || now - since < TOUCH);
      if (!live[control] && waits) Object.assign(this.input, { [control]: before[control] });
    }
    this.wheel = moveTowards(this.wheel, this.input.steer, WHEEL_RATE * dt);
  }

  /** A confirmed tick runs with these. */
  carried(input: Readonly<VehicleInput>): void {
    for (const control of this.#pressed.keys()) if (input[control]) this.#pressed.delete(control);
  }

  letGo(): void {
    Object.assign(this.input, HANDS_OFF);
    this.#pressed.clear();
  }
}
