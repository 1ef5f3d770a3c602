// What the address's `contacts=1` shows of a car: its tyres on the road, its nose and its steering.

import type { Vehicle } from '../../sim/vehicle.ts';
import { ISO_X, ISO_Y } from '../projection.ts';
import { disc, strokeLine } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import { artKey, contactRow } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import { drawnSize, TRACK, tyrePatches } from './on-car.ts';
import type { PoseSprite } from './pose.ts';
import { tyresOf } from './shadow.ts';
import { steerLimit } from './wheels.ts';

const MAGENTA = '#FF00E5';
const CYAN = '#00E5FF';

const steeringAngle = (car: Vehicle): number => car.input.steer * steerLimit(car);

export function drawContacts(view: View, g: Context, car: DrawnCar, yaw: number, spr: PoseSprite | null): void {
  const { L, base } = drawnSize(car);
  /** The screen point `far` metres from (x, z) along a heading. */
  const ahead = (heading: number, far: number, height: number, x = car.x, z = car.z): Point =>
    view.toScreen(x + Math.sin(heading) * far, height, z + Math.cos(heading) * far);
  for (const tyre of tyrePatches(car, spr && !(car.wiped > 0) ? spr.frameYaw : yaw)) {
    const { x, y } = view.toScreen(tyre.x, 0, tyre.z);
    disc(g, x, y, 3, tyre.rear ? '#00FF6A' : '#FFE500');
  }
  const ground = view.toScreen(car.x, 0, car.z);
  ring(g, ground, 4, MAGENTA, 1);
  const nose = ahead(yaw, 2.2 * L, 0.2);
  strokeLine(g, ground, nose, MAGENTA, 2.5);
  disc(g, nose.x, nose.y, 4, MAGENTA);

  const axleX = car.x + (Math.sin(car.yaw) * base) / 2;
  const axleZ = car.z + (Math.cos(car.yaw) * base) / 2;
  const wheels = ahead(car.yaw + steeringAngle(car), 3, 0.1, axleX, axleZ);
  strokeLine(g, view.toScreen(axleX, 0.1, axleZ), wheels, CYAN, 2);

  const body = view.toScreen(car.x, car.y, car.z);
  ring(g, body, 6, '#FFFFFF', 1.5);
  strokeLine(g, { x: body.x - 8, y: body.y }, { x: body.x + 8, y: body.y }, '#FFFFFF', 1.5);
  strokeLine(g, { x: body.x, y: body.y - 8 }, { x: body.x, y: body.y + 8 }, '#FFFFFF', 1.5);
  if (!spr || car !== view.hero) return;
  const degrees = (angle: number, digits = 0): string => ((angle * 180) / Math.PI).toFixed(digits);
  g.font = '600 11px monospace';
  g.fillStyle = '#FFF';
  const angles = `yaw ${degrees(car.yaw)}  steer ${degrees(steeringAngle(car))}  roll ${degrees(car._lean ?? 0, 1)}`;
  g.fillText(`${angles}  frame ${spr.idx}`, ground.x - 78, ground.y - 3.4 * view.ppm);
}

/** Where the visible tyres of a picture stand, and the far ones, a track's width away across the road. */
export function drawGrounding(view: View, g: Context, car: DrawnCar, spr: PoseSprite): void {
  const { x, y, sc } = car._ap!;
  const track = 2 * TRACK * drawnSize(car).W * view.ppm;
  const across = -(Math.sin(car.yaw) + Math.cos(car.yaw)) * ISO_X * track;
  const down = (Math.cos(car.yaw) - Math.sin(car.yaw)) * ISO_Y * track;
  const away = down > 0 ? -1 : 1;
  for (const tyre of tyresOf(artKey(car), spr)) {
    const near = { x: x + (tyre.x - spr.f.ax) * sc, y: y + (tyre.y - contactRow(spr.f)) * sc };
    disc(g, near.x, near.y, 4, '#ff2bd6');
    disc(g, near.x + away * across, near.y + away * down, 4, '#2bf3ff');
  }
}

function ring(g: Context, at: Point, r: number, color: string, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  g.arc(at.x, at.y, r, 0, 2 * Math.PI);
  g.stroke();
}
