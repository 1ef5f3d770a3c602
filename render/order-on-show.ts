// The running order as players see it: in bends, cars side by side swap places with every tick.
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';

/** Metres by which a car must be ahead before it is shown there. */
const AHEAD = 1;

const shown = new WeakMap<Race, Vehicle[]>();

export function orderOnShow(race: Race): readonly Vehicle[] {
  const order = shown.get(race) ?? [...race.order];
  shown.set(race, order);
  for (let i = 1; i < order.length; i++) {
    for (let at = i; at > 0 && passed(order[at]!, order[at - 1]!); at--) [order[at], order[at - 1]] = [order[at - 1]!, order[at]!];
  }
  return order;
}

function passed(car: Vehicle, other: Vehicle): boolean {
  // The flag decides to the hundredth.
  if (car.finished || other.finished) return car.pos < other.pos;
  return car.progress > other.progress + AHEAD;
}
