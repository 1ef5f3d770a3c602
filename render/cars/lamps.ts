// Lights of cars that are drawn as a mesh.

import type { Vehicle } from '../../sim/vehicle.ts';
import { rgba } from '../colors.ts';
import { softDisc } from '../effects/light.ts';
import { disc, poly } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import { burnsNitro, type DrawnCar } from './car-view.ts';
import { drawFlame } from './mesh-flames.ts';
import type { CarMesh } from './mesh.ts';
import { drawnSize, onCar } from './on-car.ts';
import { EXHAUST_DEFAULT, VEHICLE_VISUALS } from './tune.ts';

/** Strokes the line through the points, then its wider glow. */
function neonPath(view: View, g: Context, points: readonly Point[], color: string, line: Neon): void {
  // The first pass goes to the picture with alpha and width, the second to `view.gg` with glow and
  // glowWidth.
  for (const [to, alpha, width] of [[g, line.alpha, line.width], [view.gg, line.glow, line.glowWidth]] as const) {
    to.strokeStyle = rgba(color, alpha);
    to.lineWidth = width;
    to.lineJoin = 'round';
    to.lineCap = 'round';
    // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
    to.beginPath();
    for (const p of points) to.lineTo(p.x, p.y);
    to.stroke();
    // Join and cap go back to the canvas defaults because both contexts are shared; stroke colour
    // and width stay changed.
    to.lineJoin = 'miter';
    to.lineCap = 'butt';
  }
}

/**
 * One light's two strokes: alpha and width for the line itself, glow and glowWidth for the one on
 * `view.gg`.
 */
interface Neon {
  alpha: number;
  /** Pixels. */
  width: number;
  glow: number;
  glowWidth: number;
}

/** The mesh's own lights: blades at the front, a strip along the near flank, a bar at the tail. */
export function drawCarLights(view: View, g: Context, car: Vehicle, mesh: CarMesh, yaw: number): void {
  const { ppm } = view;
  const { neon } = mesh.look;
  const { L, W } = drawnSize(car);
  const at = onCar(view, car, yaw);
  // Widths grow with the scale but have a floor in pixels, so a small car keeps its lights: 0.12 *
  // ppm passes 1.8 only above 15 pixels per metre.
  const blade = { alpha: 0.98, width: Math.max(1.8, 0.12 * ppm), glow: 0.8, glowWidth: Math.max(3, 0.34 * ppm) };
  for (const side of [-1, 1]) {
    // Each blade runs from the flank in to the nose and back out lower down, and `side` mirrors
    // it.
    const points = [at(side * 0.86 * W, 0.52, 0.8 * L), at(side * 0.4 * W, 0.44, L), at(side * 0.78 * W, 0.3, 0.92 * L)];
    neonPath(view, g, points, neon, blade);
  }

  // The car's right points along (cos, -sin) on the ground, and a larger x + z is nearer the
  // camera. At yaw 0 the sum is 1 and the right flank is lit; at a quarter turn it is -1 and the
  // left one is.
  const flank = Math.cos(yaw) - Math.sin(yaw) > 0 ? W : -W;
  const strip = { alpha: 0.85, width: Math.max(1.4, 0.08 * ppm), glow: 0.55, glowWidth: Math.max(2.5, 0.24 * ppm) };
  // `bend` is a control point that the strip doesn't touch: halfway along, its 1.04 pulls the line
  // out to 1.02 of the half-width.
  const [from, bend, to] = [at(flank, 0.36, 0.6 * L), at(1.04 * flank, 0.3, -0.1 * L), at(flank, 0.34, -0.72 * L)];
  neonPath(view, g, curve(from, bend, to), neon, strip);

  // A wiped car keeps the dim bar even with the pedal down.
  const braking = car.input.brake > 0.25 && !(car.wiped > 0);
  const bar = braking
    ? { alpha: 1, width: Math.max(1.8, 0.2 * ppm), glow: 0.9, glowWidth: Math.max(2.5, 0.4 * ppm) }
    : { alpha: 0.62, width: Math.max(1.8, 0.13 * ppm), glow: 0.36, glowWidth: Math.max(2.5, 0.4 * ppm) };
  // The points go from left to right in one stroke, with both ends folded forward around the
  // corners.
  const tail = [at(-0.8 * W, 0.52, -0.9 * L), at(-0.84 * W, 0.58, -1.02 * L), at(0.84 * W, 0.58, -1.02 * L), at(0.8 * W, 0.52, -0.9 * L)];
  neonPath(view, g, tail, '#FF3B4E', bar);
  if (burnsNitro(car)) drawFlame(view, g, car, at, mesh.look, L, W);
}

/** Points along a quadratic curve. */
function curve(a: Point, bend: Point, b: Point): Point[] {
  // Nine points at t = 0, 1/8 to 1 include both ends exactly. The three weights add up to 1, as
  // 0.25, 0.5 and 0.25 at t = 0.5. The corners are screen points already, so the bend is made on
  // screen.
  return Array.from({ length: 9 }, (_, i) => {
    const t = i / 8;
    const [p, q, r] = [(1 - t) ** 2, 2 * t * (1 - t), t * t];
    return { x: p * a.x + q * bend.x + r * b.x, y: p * a.y + q * bend.y + r * b.y };
  });
}

/** The lamps of a car without a picture, which would bring its own. */
export function drawLamps(view: View, g: Context, car: DrawnCar, yaw: number): void {
  // 1 when the tail points straight at the camera, at yaw 1.25π, and -1 when the nose does. At yaw
  // 0 it is about -0.71, so the headlights show at 0.71 of their strength.
  const facing = -(Math.sin(yaw) + Math.cos(yaw)) / Math.SQRT2;
  // The two cases exclude each other, and a car seen almost from the side, between -0.06 and 0.02,
  // shows no lamps.
  if (facing > 0.02) drawTailLamps(view, g, car, yaw, Math.min(1, facing));
  if (-facing > 0.06) drawHeadlights(view, g, car, yaw, Math.min(1, -facing));
}

function drawTailLamps(view: View, g: Context, car: DrawnCar, yaw: number, seen: number): void {
  const { L, W } = drawnSize(car);
  const at = onCar(view, car, yaw);
  const { spread, y, back } = VEHICLE_VISUALS[car.cfg.id]?.exhaust ?? EXHAUST_DEFAULT;
  const brake = car._brake ?? 0;
  // From no brake to a full 1, the strength rises from 0.3 to 1 of `seen` and the radius from 0.15
  // to 0.32 metres.
  const glow = seen * (0.3 + 0.7 * brake);
  const r = view.ppm * (0.15 + 0.17 * brake);
  for (const side of [-1, 1]) {
    // Lamps are placed from the exhaust's measures, further out and 0.46 m higher, so moving a
    // car's exhaust moves them too.
    const p = at(side * W * (spread + 0.3), y + 0.46, -L * back * 0.94);
    const light = g.createRadialGradient(p.x, p.y, 0, p.x, p.y, r);
    light.addColorStop(0, rgba([255, Math.round(40 + 60 * brake), 60], 0.95 * glow));
    light.addColorStop(1, 'rgba(255,20,40,0)');
    disc(g, p.x, p.y, r, light);
    disc(view.gg, p.x, p.y, 1.25 * r, rgba([255, 40, 60], 0.55 * glow));
  }
}

function drawHeadlights(view: View, g: Context, car: Vehicle, yaw: number, seen: number): void {
  const { ppm } = view;
  const { L, W } = drawnSize(car);
  const at = onCar(view, car, yaw);
  const far = at(0, 0.35, 3.6 * L);
  const lamps = [at(-0.62 * W, 0.58, L), at(0.62 * W, 0.58, L)] as const;
  const [a, b] = lamps;
  // The light starts between the lamps and fades out around a point 3.6 half-lengths ahead of the
  // car's middle.
  const pool = g.createRadialGradient((a.x + b.x) / 2, (a.y + b.y) / 2, 0.4 * ppm, far.x, far.y, 4.2 * ppm);
  pool.addColorStop(0, rgba([255, 246, 214], 0.16 * seen));
  pool.addColorStop(1, 'rgba(255,240,200,0)');
  g.fillStyle = pool;
  // The far edge is level on screen whatever the heading, 2.4 metres to either side at the current
  // scale.
  poly(g, [a, b, { x: far.x + 2.4 * ppm, y: far.y }, { x: far.x - 2.4 * ppm, y: far.y }]);
  for (const { x, y } of lamps) {
    softDisc(g, x, y, 0.3 * ppm, '#FFFCEB', 0.9 * seen);
    disc(view.gg, x, y, 0.6 * ppm, rgba([255, 248, 220], 0.5 * seen));
  }
}
