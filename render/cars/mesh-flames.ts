// The fire of a boosting car that is drawn as a mesh.

import type { CarLook } from '../../content/drivers.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { rgba } from '../colors.ts';
import { lightOf, stamp } from '../effects/light.ts';
import { lerpP, oval, strokeLine } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import type { CarMesh } from './mesh.ts';
import { drawnSize, onCar, type PointOnCar } from './on-car.ts';
import { tailFacing } from './pose.ts';
import { EXHAUST_DEFAULT, TUNE, VEHICLE_VISUALS } from './tune.ts';

/** An afterburner: three cones, one in the other, with the shocks of its core, a bloom and hot air. */
export function drawFlame(view: View, g: Context, car: Vehicle, at: PointOnCar, look: CarLook, L: number, W: number): void {
  const { ppm, time, gg } = view;
  const { neon } = look;
  // Swings between 0.44 and 1. The car's position shifts the phase, so cars in different places
  // don't flicker in step.
  const flick = 0.72 + 0.28 * Math.sin(47 * time + car.x);
  const flick2 = 0.8 + 0.2 * Math.sin(31 * time + car.z);
  // Boost counts in full from 0.75 up; at 0 the power is still about 0.66, so a flame that is
  // drawn never vanishes.
  const power = 0.55 + 0.45 * Math.min(1, car.boost + 0.25);
  // In metres: at full power 6 at the peak of the flicker and 2.64 at its low.
  const reach = (2.6 + 3.4 * power) * flick;
  const root = -1.02 * L;

  // Fills one cone on the picture and returns its two root corners and its tip. The sides bulge
  // because their control points lie 15% further out, about a third of the way along. The root
  // edge needs no line, since filling closes the path.
  const cone = (spread: number, length: number, from: string, to: string): [a: Point, b: Point, tip: Point] => {
    const a = at(-W * spread, 0.52, root);
    const b = at(W * spread, 0.52, root);
    const tip = at(0, 0.46, root - length);
    const left = at(-1.15 * W * spread, 0.5, root - 0.34 * length);
    const right = at(1.15 * W * spread, 0.5, root - 0.34 * length);
    const fire = g.createLinearGradient(a.x, a.y, tip.x, tip.y);
    fire.addColorStop(0, from);
    fire.addColorStop(1, to);
    g.fillStyle = fire;
    g.beginPath();
    g.moveTo(a.x, a.y);
    g.quadraticCurveTo(left.x, left.y, tip.x, tip.y);
    g.quadraticCurveTo(right.x, right.y, b.x, b.y);
    g.fill();
    return [a, b, tip];
  };
  // The widest cone comes first so that the narrower, hotter ones lie over it. With both flickers
  // at 1 and a reach of 6 m they are 6, 4.44 and 2.64 m long.
  cone(0.8, reach, rgba(neon, 0.22), rgba(neon, 0));
  cone(0.58, 0.74 * reach * flick2, 'rgba(255,150,40,0.55)', 'rgba(255,60,20,0)');
  // `flick` is already in `reach`, so the core shrinks with its square and flutters more than the
  // outer cone.
  const [a, b, tip] = cone(0.3, 0.44 * reach * flick, 'rgba(255,252,232,0.92)', 'rgba(255,215,130,0.04)');

  for (const f of [0.25, 0.5, 0.75]) {
    const middle = lerpP(a, tip, f);
    // The shocks get smaller towards the tip: 0.0975 m at a quarter of the way, 0.0325 m at three
    // quarters, before the flicker.
    const r = ppm * 0.13 * (1 - f) * flick;
    oval(g, middle.x + (b.x - a.x) / 2, middle.y + (b.y - a.y) / 2, r, 1.9 * r, 'rgba(190,235,255,0.75)');
  }
  // The name carries the neon colour because the stops depend on it.
  const bloom = lightOf(`afterburner ${neon}`, [
    [0, 'rgba(255,235,180,0.85)'],
    [0.45, rgba(neon, 0.5)],
    [1, rgba(neon, 0)],
  ]);
  const heart = at(0, 0.5, root - 0.35 * reach);
  const r = ppm * (0.9 + 1.5 * power);
  // `stamp` is given a corner and a size, so the radius is taken off the centre. The bloom goes to
  // `gg` alone.
  stamp(gg, bloom, heart.x - r, heart.y - r, 2 * r, 2 * r, 1);
  // About four calls in five throw a spark, from 0.6 to 1.1 of the reach behind the root. The
  // chance is per call, so more frames mean more sparks.
  if (Math.random() < 0.8) throwHeat(view, car, root - reach * (0.6 + 0.5 * Math.random()), neon);
}

/**
 * `along` is metres along the car's heading and negative behind it; each axis then strays by up to
 * 0.4 m. It goes by `car.yaw`, not by the yaw that the flame is drawn with.
 */
function throwHeat(view: View, car: Vehicle, along: number, neon: string): void {
  const around = (): number => 0.8 * Math.random() - 0.4;
  view.spawn(car.x + Math.sin(car.yaw) * along + around(), car.z + Math.cos(car.yaw) * along + around(), 0.5, {
    life: 0.28,
    color: Math.random() < 0.6 ? '#FFB13C' : neon,
    size: 0.8,
    vy: 1.6,
    grav: 0,
    glow: true,
  });
}

/** Two plain plumes where the car's model has its exhausts, for turning a mesh car around with `car360=1`. */
export function drawBoostFlame(view: View, g: Context, car: Vehicle, { look }: CarMesh, yaw: number): void {
  const { ppm, time, gg } = view;
  const { neon } = look;
  const flick = 0.7 + 0.3 * Math.sin(40 * time);
  const flick2 = 0.8 + 0.2 * Math.sin(27 * time + 1.7);
  const { L, W } = drawnSize(car);
  const { back, spread, y, len } = VEHICLE_VISUALS[car.cfg.id]?.exhaust ?? EXHAUST_DEFAULT;
  const root = -L * back * TUNE.plumeBack;
  const plume = TUNE.plumeLen * len;
  const at = onCar(view, car, yaw);
  for (const side of [-W * spread, W * spread]) {
    const from = at(side, y, root);
    // The plume is 1.36 to 1.9 times its set length as `flick` runs from 0.4 to 1. The white core
    // below reaches only 0.58 to 0.8, so it ends inside the plume.
    const tip = at(side, y, root - plume * (1 + 0.9 * flick));
    const shade = (to: Context, ...alphas: number[]): CanvasGradient => {
      const made = to.createLinearGradient(from.x, from.y, tip.x, tip.y);
      // Three alphas sit at 0, 0.45 and 1; two sit at the ends, as 2 * i skips the middle stop.
      alphas.forEach((alpha, i) => made.addColorStop([0, 0.45, 1][alphas.length > 2 ? i : 2 * i]!, rgba(neon, alpha)));
      return made;
    };
    g.lineCap = 'round';
    gg.lineCap = 'round';
    strokeLine(g, from, tip, shade(g, 0.85, 0.42, 0), ppm * 0.42 * flick2);
    strokeLine(g, from, at(side, y, root - plume * (0.44 + 0.36 * flick)), 'rgba(255,252,235,0.95)', ppm * 0.17 * flick2);
    // The glow fades as the tail turns away and is fully transparent from the side and the front,
    // while the plume on `g` stays.
    strokeLine(gg, from, tip, shade(gg, 0.7 * tailFacing(yaw), 0), ppm * 0.9 * flick2);
    // Back to the canvas default, so that later strokes on these contexts don't get round ends.
    g.lineCap = 'butt';
    gg.lineCap = 'butt';
    const heart = lightOf(`plume ${neon}`, [
      [0, 'rgba(255,255,235,0.9)'],
      [1, rgba(neon, 0)],
    ]);
    const r = ppm * 0.5 * flick;
    stamp(g, heart, from.x - r, from.y - r, 2 * r, 2 * r, 1);
  }
}
