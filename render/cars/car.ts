// One car in the frame: everything that belongs to it, in the order in which it covers one another.

import type { Vehicle } from '../../sim/vehicle.ts';
import { baked } from '../baked.ts';
import { rgba } from '../colors.ts';
import { oval } from '../shapes.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import { artKey } from './art.ts';
import { burnsNitro, type DrawnCar } from './car-view.ts';
import { drawCombat } from './combat.ts';
import { drawContacts, drawGrounding } from './diagnostics.ts';
import { drawCarLights, drawLamps } from './lamps.ts';
import { drawBoostFlame } from './mesh-flames.ts';
import { meshFor } from './mesh.ts';
import { paintMesh } from './paint-mesh.ts';
import { spriteFor, yawDaArte, type PoseSprite } from './pose.ts';
import { paintShadow } from './shadow.ts';
import { paintSprite } from './sprite.ts';
import { apoioArte, chaoDosPneus } from './stance.ts';
import { drawCarTags } from './tags.ts';

/** Metres of screen beyond the edge at which a car is still drawn. */
const MARGIN = 8;
/** rad/s: a wiped-out car spins on screen, three times until it drives again. */
const WIPED_SPIN = (3 * 2 * Math.PI) / 2.4;
/** Where the light of a boost lies behind a car, and its half-width, as shares of the hull's. */
const BOOST_BACK = 1.15;
const BOOST_REACH = 1.3;
/** What each metre above the road takes of a car's shade. */
const THINNER = 0.09;

/** With fire under it, its shade has been drawn already, and it doesn't flicker: one would see through it. */
export function drawCar(view: View, g: Context, car: DrawnCar, overFire = false): void {
  const ground = view.toScreen(car.x, 0, car.z);
  if (!view.onScreen(ground, MARGIN * view.ppm)) return;
  const mesh = meshFor(car);
  const yaw = yawOf(car);
  if (burnsNitro(car)) paintBoostGlow(view, g, car);

  const spr = place(view, car, ground);
  if (globalThis.ZNK_CONTACTS) drawContacts(view, g, car, yaw, spr);
  if (spr && !overFire) shadeUnder(view, g, spr, car, ground);
  withState(g, () => {
    if (!overFire) g.globalAlpha *= blink(view, car);
    view.placed = null;
    if (spr) {
      paintSprite(view, g, spr, car, car._ap!);
      if (globalThis.ZNK_GROUNDING) drawGrounding(view, g, car, spr);
      return;
    }
    if (burnsNitro(car) && globalThis.ZNK_CAR360) drawBoostFlame(view, g, car, mesh, yaw);
    paintMesh(view, g, mesh, car, yaw, roll(car), pitch(car));
  });
  // A picture brings its own lamps.
  if (!spr) {
    drawCarLights(view, g, car, mesh, yaw);
    drawLamps(view, g, car, yaw);
  }
  drawCombat(view, g, car);
  drawCarTags(view, g, car, car === view.hero);
}

/** The shade on the road alone, for a car that has something between the two. */
export function drawCarShade(view: View, g: Context, car: DrawnCar): void {
  const ground = view.toScreen(car.x, 0, car.z);
  const spr = view.onScreen(ground, MARGIN * view.ppm) ? place(view, car, ground) : null;
  if (spr) shadeUnder(view, g, spr, car, ground);
}

const yawOf = (car: DrawnCar): number => car.yaw - Math.max(0, car.wiped) * WIPED_SPIN;

/** Finds the picture that shows a car, and puts it on the road. */
function place(view: View, car: DrawnCar, ground: Point): PoseSprite | null {
  const spr = spriteFor(artKey(car), yawDaArte(car, yawOf(car)), car._pose, true);
  if (!spr) return null;
  car._pose = spr.frameYaw;
  chaoDosPneus(spr, car);
  car._ap = apoioArte(view, spr, car, ground);
  return spr;
}

const shadeUnder = (view: View, g: Context, spr: PoseSprite, car: DrawnCar, ground: Point): void =>
  paintShadow(view, g, spr, car, ground, 1 / (1 + THINNER * car.y));

/** Hits and shields make a car flicker; the shield's beat wins. */
function blink(view: View, car: Vehicle): number {
  if (car.shield > 0 && Math.floor(view.time * 12) % 2 === 0) return 0.72;
  if (car.hitFlash > 0 && Math.floor(view.time * 34) % 2 === 0) return 0.6;
  return 1;
}

function roll(car: Vehicle): number {
  return car.driftActive ? -0.1 * car.drift : 0;
}

function pitch(car: Vehicle): number {
  if (car.airborne) return -0.1;
  if (car.input.brake > 0.3) return 0.045;
  return car.input.throttle > 0.5 ? -0.03 : 0;
}

/** The light of the boost on the road behind the car. */
function paintBoostGlow(view: View, g: Context, car: Vehicle): void {
  const color = car.look?.neon ?? car.color;
  const pool = baked(`boost ${color}`, 180, 60, (b) => {
    const light = b.createRadialGradient(90, 30, 0, 90, 30, 90);
    light.addColorStop(0, rgba(color, 0.34));
    light.addColorStop(1, rgba(color, 0));
    oval(b, 90, 30, 90, 30, light);
  });
  const { hullHL, hullHW } = car.cfg;
  const at = view.toScreen(car.x - BOOST_BACK * hullHL * Math.sin(car.yaw), 0, car.z - BOOST_BACK * hullHL * Math.cos(car.yaw));
  const r = BOOST_REACH * hullHW * view.ppm;
  g.drawImage(pool, at.x - r, at.y - r / 3, 2 * r, (2 * r) / 3);
}
