// Cars that turn where a player looks at them: one for each cat in the driver select, one in the workshop.
import type { DriverDef } from '../../content/drivers.ts';
import { drawShowroom, type ShowroomOptions } from '../../render/cars/showroom.ts';
import { sim } from '../../sim/sim.ts';
import type { CarConfig } from '../../sim/cars.ts';
import { state, type ScreenId } from '../../race/state.ts';

interface Turntable {
  canvas: HTMLCanvasElement;
  driver: DriverDef;
  /** Radians ahead of the others. */
  phase: number;
  options: () => ShowroomOptions;
}

/** Radians a second. */
const SPEED: Partial<Record<ScreenId, number>> = { 's-garage': 0.5, 's-shop': 0.42 };

const tables = new Map<ScreenId, Turntable[]>();
let frames = 0;

export const carOf = (driver: DriverDef): CarConfig => sim.CARS[driver.car]!;

/** Sets a screen's turntables in place of those it had. Each shows its car at once: a page in the background gets no frames. */
export function setTurntables(screen: ScreenId, list: Turntable[]): void {
  tables.set(screen, list);
  for (const table of list) paint(table, table.phase);
  if (frames === 0) requestAnimationFrame(turn);
}

/** Runs as long as the page, at half its rate; six lit cars are the most that a menu has to paint. */
function turn(now: number): void {
  requestAnimationFrame(turn);
  frames += 1;
  const speed = state.screen && SPEED[state.screen];
  if (!speed || frames % 2 === 0) return;
  for (const table of tables.get(state.screen as ScreenId) ?? []) {
    if (table.canvas.isConnected) paint(table, table.phase + (speed * now) / 1000);
  }
}

function paint({ canvas, driver, options }: Turntable, yaw: number): void {
  drawShowroom(canvas, carOf(driver), driver.look, yaw, options());
}
