// What a fight shows around a car: its shield, and the brackets of the player's missile seeker.

import type { Vehicle } from '../../sim/vehicle.ts';
import { rgba } from '../colors.ts';
import { disc } from '../shapes.ts';
import { withState, type Context, type View } from '../view.ts';
import { ART_SLOPE } from './pose.ts';

const GOLD = [255, 214, 110] as const;
/** Size of a shield's dome against the car's hull; its height and the height of its middle, in metres. */
const DOME = { beyond: 1.08, height: 1.5, middle: 0.6 };
const CORNERS = [[-1, -1], [1, -1], [-1, 1], [1, 1]] as const;

export function drawCombat(view: View, g: Context, car: Vehicle): void {
  if (car.shield > 0) drawShield(view, g, car);
  // Painted with the target, not with the player's car: so nothing of the target lies over them.
  const { hero } = view;
  if (hero && hero.lockOn === car && !(car.wiped > 0)) drawLock(view, g, car, hero.lockProgress || 0);
}

/** The dome spans the car as it is drawn, at any heading. */
function drawShield(view: View, g: Context, car: Vehicle): void {
  const { gg, ppm } = view;
  const { x, y } = view.toScreen(car.x, car.y + DOME.middle, car.z);
  const { a, b, turn } = domeOf(car);
  const fade = Math.min(1, car.shield / 1.2);
  const hit = car.shieldHit > 0 ? car.shieldHit / 0.3 : 0;
  withState(g, () => {
    g.translate(x, y);
    g.rotate(turn);
    g.scale(a * ppm, b * ppm);
    const dome = g.createRadialGradient(0, 0, 0.45, 0, 0, 1);
    dome.addColorStop(0, rgba(GOLD, 0));
    dome.addColorStop(0.72, rgba(GOLD, 0.1 * fade + 0.35 * hit));
    dome.addColorStop(1, rgba([255, 240, 190], 0.3 * fade + 0.55 * hit));
    disc(g, 0, 0, 1, dome);
  });
  const ring = (to: Context, size: number): void => {
    to.beginPath();
    to.ellipse(x, y, size * a * ppm, size * b * ppm, turn, 0, 2 * Math.PI);
  };
  ring(g, 1);
  g.strokeStyle = rgba([255, 232, 160], 0.45 * fade + 0.5 * hit);
  g.lineWidth = Math.max(1, 0.07 * ppm);
  g.stroke();
  ring(gg, 1.1);
  gg.fillStyle = rgba(GOLD, 0.22 * fade + 0.4 * hit);
  gg.fill();
}

/**
 * The outline on screen of an ellipsoid around the car: half its axes in metres, and the turn of the first.
 * Seen as the pictures of cars are, from a lower place than the road.
 */
function domeOf({ yaw, cfg }: Vehicle): { a: number; b: number; turn: number } {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  const L = DOME.beyond * cfg.hullHL;
  const W = DOME.beyond * cfg.hullHW;
  let xx = 0;
  let xy = 0;
  let yy = 0;
  // Its half-axes on the screen: forward, to the side, up.
  for (const [x, y] of [
    [L * (cos - sin), L * (sin + cos) * ART_SLOPE],
    [W * (sin + cos), W * (sin - cos) * ART_SLOPE],
    [0, DOME.height],
  ] as const) {
    xx += x * x;
    xy += x * y;
    yy += y * y;
  }
  const mean = (xx + yy) / 2;
  const apart = Math.hypot((xx - yy) / 2, xy);
  return { a: Math.sqrt(mean + apart), b: Math.sqrt(mean - apart), turn: Math.atan2(2 * xy, xx - yy) / 2 };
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
