// What flies past a fast car: the grain of the road, drawn out to lines, and dust in the air to either side.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import { withState, type Context } from '../../../view.ts';
import { cam, paraCamera, tela, type CameraPoint } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { mundo } from '../world.ts';
import { dice } from './wear.ts';

/** Speeds in m/s from which on it shows, and at which it is thickest; seconds of its way that one sees as a line. */
const SPEED = { from: 14, full: 40 };
const EXPOSURE = 0.045;
/** Stones in each metre of the road, and the metres ahead between which they are seen. */
const GRAIN = { each: 3, from: 3, to: 46 };
/** By distance in metres: pixels of a line at 720 lines, and how clear it is. */
const LINES = [{ to: 13, wide: 3.2, alpha: 0.2 }, { to: 24, wide: 1.9, alpha: 0.17 }, { to: GRAIN.to, wide: 1.1, alpha: 0.13 }] as const;
/** Flakes in the air, and the room in metres that they fly through: ahead, to either side but not before the driver, up and down; and the depths at which its layers end. */
const DUST = { most: 18, deep: 34, near: 3, wide: 11, low: -1.4, high: 0.9, alpha: 0.24, layers: [8, 18, 34] };
const NEAREST = 1.6;

/** Metres that the car has driven since this began: each flake comes round again and again, somewhere else each time. */
let driven = 0;

/** How much of it shows, from 0 to 1. */
const thickness = (car: Vehicle): number => Math.min(1, Math.max(0, (car.speed - SPEED.from) / (SPEED.full - SPEED.from)) + (car.boosting ? 0.35 : 0));

/** The road itself, under all that stands on it. */
export function passingRoad(g: Context, car: Vehicle, dt: number): void {
  driven += car.speed * dt;
  const thick = thickness(car);
  if (thick > 0) withState(g, () => paintGrain(g, car, thick));
}

/** The air, in layers: what stands nearer hides them. */
export function poeira(list: ViewItem[], car: Vehicle): void {
  const thick = thickness(car);
  if (thick <= 0) return;
  const layers = DUST.layers.map(() => new Path2D());
  addDust(layers, car, thick);
  layers.forEach((lines, i) => {
    const paint = (g: Context): void => {
      g.strokeStyle = `rgba(245,240,228,${(DUST.alpha * thick).toFixed(2)})`;
      g.lineWidth = Math.max(1, cam.H / 620);
      g.stroke(lines);
    };
    list.push({ d: DUST.layers[i]!, k: Kind.particle, paint });
  });
}

/** Stones keep their places on the road: they tell how fast it passes. */
function paintGrain(g: Context, { s, vx, vz }: Vehicle, thick: number): void {
  const { track } = mundo;
  const lines = LINES.map(() => [new Path2D(), new Path2D()] as const);
  const [dx, dz] = [vx * EXPOSURE * thick, vz * EXPOSURE * thick];
  for (let metre = Math.ceil(s + GRAIN.from); metre < s + GRAIN.to * cam.fino; metre++) {
    for (let i = 0; i < GRAIN.each; i++) {
      const stone = (metre % Math.floor(track.length)) * GRAIN.each + i;
      const { x, z } = track.pointAt(metre + dice(stone, 21), (2 * dice(stone, 22) - 1) * track.asfalto);
      const [here, there] = [paraCamera(x, 0.01, z), paraCamera(x + dx, 0.01, z + dz)];
      const level = LINES.findIndex(({ to }) => here[1] < to);
      if (level >= 0) addLine(lines[level]![dice(stone, 23) < 0.5 ? 0 : 1], here, there);
    }
  }
  for (const [level, [light, dark]] of lines.entries()) {
    const { wide, alpha } = LINES[level]!;
    g.lineWidth = (wide * cam.H) / 720;
    g.strokeStyle = `rgba(255,255,255,${(alpha * thick).toFixed(2)})`;
    g.stroke(light);
    g.strokeStyle = `rgba(0,0,0,${(1.6 * alpha * thick).toFixed(2)})`;
    g.stroke(dark);
  }
}

function addDust(layers: readonly Path2D[], { speed }: Vehicle, thick: number): void {
  const { most, deep, near, wide, low, high } = DUST;
  for (let i = 0; i < most * thick; i++) {
    const way = driven / deep + dice(i, 7);
    const round = Math.floor(way);
    const depth = deep * (1 - way + round);
    const aside = near + (wide - near) * dice(i + round * most, 8);
    const side = i % 2 ? aside : -aside;
    const up = low + (high - low) * dice(i + round * most, 9);
    addLine(layers[DUST.layers.findIndex((end) => depth <= end)]!, [side, depth, up], [side, depth + speed * EXPOSURE * thick, up]);
  }
}

function addLine(path: Path2D, from: CameraPoint, to: CameraPoint): void {
  if (from[1] < NEAREST || to[1] < NEAREST) return;
  path.moveTo(...tela(from));
  path.lineTo(...tela(to));
}
