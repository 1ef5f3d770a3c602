// What the thumb's place on the stick means.
import { clamp } from '../../maths/numbers.ts';

/** Pixels from the centre to full deflection. */
export const STICK_R = 42;
/** Share of it in which the stick still rests. */
const ZONA_MORTA = 0.12;

export interface StickReading {
  /** The knob's place, in pixels of the page. */
  x: number;
  y: number;
  /** −1 to 1; only the horizontal axis steers. */
  steer: number;
}

/** `dx` and `dy` lead from the stick's centre to the thumb, on the screen; `turned` is a page turned by software. */
export function readStick(dx: number, dy: number, turned: boolean): StickReading {
  const pull = Math.min(1, STICK_R / (Math.hypot(dx, dy) || 1));
  const x = (turned ? dy : dx) * pull;
  const y = (turned ? -dx : dy) * pull;
  const v = x / STICK_R;
  const steer = Math.abs(v) < ZONA_MORTA ? 0 : (v - Math.sign(v) * ZONA_MORTA) / (1 - ZONA_MORTA);
  return { x, y, steer: clamp(steer, -1, 1) };
}
