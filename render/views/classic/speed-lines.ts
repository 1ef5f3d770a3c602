// Streaks over the frame that make speed felt.

import { Rng } from '../../../maths/numbers.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { burnsNitro } from '../../cars/car-view.ts';
import { strokeLine } from '../../shapes.ts';
import { withState, type Context, type View } from '../../view.ts';

interface SpeedLine {
  angle: number;
  /** Factors on distance from the centre, length and speed. */
  r: number;
  len: number;
  sp: number;
}

/**
 * Made once from a fixed seed, so the streaks keep their places from frame to frame and only time
 * moves them.
 */
const LINES = makeLines(26, 9182);
/** Share of the top speed at which the first streaks show. */
const ONSET = 0.55;

function makeLines(count: number, seed: number): SpeedLine[] {
  const rng = new Rng(seed);
  // The order of the draws is part of the pattern: swapping two fields gives other streaks from
  // the same seed.
  return Array.from({ length: count }, () => ({
    angle: 6.283 * rng.next(),
    r: rng.range(0.55, 1.15),
    len: rng.range(0.1, 0.26),
    sp: rng.range(0.6, 1.5),
  }));
}

export function drawSpeedLines(view: View, g: Context, hero: Vehicle): void {
  const speed = hero.speed / (hero.cfg.topSpeed || 34);
  // Nothing at 0.55 of the top speed, 0.5 at 0.775, 1 at the top and more beyond it. Nitro lifts
  // it to at least 0.75, even in a slow car.
  let amount = Math.max(0, speed - ONSET) / (1 - ONSET);
  const burns = burnsNitro(hero);
  if (burns) amount = Math.max(amount, 0.75);
  if (amount <= 0.01) return;
  const { W, H } = view;
  const radius = Math.hypot(W, H) / 2;
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    g.lineCap = 'round';
    for (const line of LINES) {
      // Runs from 0 to 1 and starts again; with `sp` at 1 that takes 0.625 seconds.
      const t = (view.time * line.sp * 1.6) % 1;
      const inner = radius * line.r * (0.35 + 0.85 * t);
      const outer = inner + radius * line.len * amount;
      // Alpha starts at zero and is fully up at t = 0.38, which hides the jump back towards the
      // centre.
      const alpha = amount * 0.3 * Math.min(1, 2.6 * t) * (1 - 0.55 * t);
      const style = burns ? `rgba(255,214,120,${alpha.toFixed(3)})` : `rgba(210,225,255,${(0.7 * alpha).toFixed(3)})`;
      const at = (r: number) => ({ x: W / 2 + Math.cos(line.angle) * r, y: 0.55 * H + Math.sin(line.angle) * r * 0.72 });
      strokeLine(g, at(inner), at(outer), style, Math.max(1.5, 0.12 * view.ppm));
    }
  });
}
