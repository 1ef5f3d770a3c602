// The short running order as it reads, without the page.
import type { Vehicle } from '../../sim/vehicle.ts';

/** Rows on a touch screen, on a low window and on any other. */
const ROWS = { touch: 3, low: 4, full: 6 };
/** Height in pixels under which a window is low. */
const LOW = 470;

export function rowLimit(touch: boolean, windowHeight: number): number {
  if (touch) return ROWS.touch;
  return windowHeight < LOW ? ROWS.low : ROWS.full;
}

/** The first cars of the order; the player's takes the last row when it is not among them. */
export function shownCars<Car>(order: readonly Car[], hero: Car | null, limit: number): Car[] {
  const shown = order.slice(0, limit);
  if (hero && order.includes(hero) && !shown.includes(hero)) shown[limit - 1] = hero;
  return shown;
}

/**
 * How far a car is behind the leader. Laps are whole laps of distance: by the lap counters everybody would be
 * lapped for the moment after the leader has crossed the line.
 */
export function gapTo(leader: Pick<Vehicle, 'progress'>, car: Pick<Vehicle, 'progress'>, lapLength: number): string {
  const metres = Math.max(0, Math.round(leader.progress - car.progress));
  if (metres === 0) return '';
  if (metres >= lapLength) return `+${Math.floor(metres / lapLength)}L`;
  return metres < 1000 ? `+${metres}m` : `+${(metres / 1000).toFixed(1)}km`;
}
