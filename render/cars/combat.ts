// What a fight shows around a car: its shield, and the brackets of the player's missile seeker.

import type { Vehicle } from '../../sim/vehicle.ts';
import { rgba } from '../colors.ts';
import { oval } from '../shapes.ts';
import type { Context, View } from '../view.ts';

const GOLD = [255, 214, 110] as const;
const CORNERS = [[-1, -1], [1, -1], [-1, 1], [1, 1]] as const;

export function drawCombat(view: View, g: Context, car: Vehicle, isHero: boolean): void {
  if (car.shield > 0) drawShield(view, g, car);
  if (isHero && car.lockOn && !(car.lockOn.wiped > 0)) drawLock(view, g, car.lockOn, car.lockProgress || 0);
}

function drawShield(view: View, g: Context, car: Vehicle): void {
  const { gg, ppm } = view;
  const { x, y } = view.toScreen(car.x, 0.9, car.z);
  const rr = 2.5 * ppm;
  const fade = Math.min(1, car.shield / 1.2);
  const hit = car.shieldHit > 0 ? car.shieldHit / 0.3 : 0;
  const dome = g.createRadialGradient(x, y, 0.45 * rr, x, y, rr);
  dome.addColorStop(0, rgba(GOLD, 0));
  dome.addColorStop(0.72, rgba(GOLD, 0.1 * fade + 0.35 * hit));
  dome.addColorStop(1, rgba([255, 240, 190], 0.3 * fade + 0.55 * hit));
  oval(g, x, y, rr, 0.72 * rr, dome);
  g.strokeStyle = rgba([255, 232, 160], 0.45 * fade + 0.5 * hit);
  g.lineWidth = Math.max(1, 0.07 * ppm);
  g.stroke();
  oval(gg, x, y, 1.15 * rr, 0.82 * rr, rgba(GOLD, 0.22 * fade + 0.4 * hit));
}

/** Four corners that close in on the target and turn red when the lock holds. */
function drawLock(view: View, g: Context, target: Vehicle, progress: number): void {
  const { gg, ppm } = view;
  const { x, y } = view.toScreen(target.x, 1.6, target.z);
  const locked = progress >= 1;
  const r = (locked ? 1.5 : 1.5 + 2.4 * (1 - progress)) * ppm;
  g.strokeStyle = locked ? rgba('#FF3B4E', 0.95) : rgba('#FFC53D', 0.35 + 0.5 * progress);
  g.lineWidth = Math.max(1.5, 0.09 * ppm);
  g.beginPath();
  for (const [sx, sy] of CORNERS) {
    g.moveTo(x + sx * r, y + 0.4 * sy * r);
    g.lineTo(x + sx * r, y + 0.7 * sy * r);
    g.lineTo(x + 0.65 * sx * r, y + 0.7 * sy * r);
  }
  g.stroke();
  if (!locked) return;
  gg.strokeStyle = 'rgba(255,59,78,0.7)';
  gg.lineWidth = Math.max(2, 0.12 * ppm);
  gg.beginPath();
  gg.arc(x, y, 1.1 * r, 0, 2 * Math.PI);
  gg.stroke();
}
