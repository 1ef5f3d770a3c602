// What the player's controls say, in a record of its own: the car's input belongs to the ticks that the server has confirmed.
import type { VehicleInput } from '../../sim/vehicle.ts';

type Control = keyof VehicleInput;

const HANDS_OFF: Readonly<VehicleInput> = { throttle: 0, brake: 0, steer: 0, handbrake: false, boost: false, fire: false, drop: false };
/**
 * Milliseconds for which a short press waits at most for a tick that carries it. On a slow line a touch of the wheel must
 * not become a swerve; a trigger has its own pause after each shot.
 */
const PATIENCE = { driving: 100, weapons: 450 } as const;

const wishes: VehicleInput = { ...HANDS_OFF };
/** When each control was pressed that no tick has carried yet, in milliseconds. */
const pressed = new Map<Control, number>();

/** The record to be sent; it is always the same one, and goes out again as it then is. */
export function wishesOf(live: Readonly<VehicleInput>, now: number): Readonly<VehicleInput> {
  const before = { ...wishes };
  Object.assign(wishes, live);
  for (const control of Object.keys(HANDS_OFF) as Control[]) {
    if (live[control] && !before[control]) pressed.set(control, now);
    const patience = control === 'fire' || control === 'drop' ? PATIENCE.weapons : PATIENCE.driving;
    const waits = now - (pressed.get(control) ?? -Infinity) < patience;
    if (!live[control] && waits) Object.assign(wishes, { [control]: before[control] });
  }
  return wishes;
}

/** A confirmed tick has run with these controls. */
export function tickCarries(input: Readonly<VehicleInput>): void {
  for (const control of pressed.keys()) if (input[control]) pressed.delete(control);
}

/** Nothing is held any more. */
export function letGo(): void {
  Object.assign(wishes, HANDS_OFF);
  pressed.clear();
}
