// The fire of a boosting car that is drawn from its picture.

import { rgba } from '../colors.ts';
import { lightOf, stamp } from '../effects/light.ts';
import { disc, strokeLine } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import { artKey } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import { maskEm, maskPronta } from './mask.ts';
import { drawnSize, onCar } from './on-car.ts';
import { bocaisDe } from './outlets.ts';
import { tailFacing, type PoseSprite } from './pose.ts';
import { CAR_VIS, EXHAUST_DEFAULT, TUNE, VEHICLE_VISUALS } from './tune.ts';

/** Picture pixels within which a flame looks for the edge of the body. */
const SEARCH = 160;
/** Tail to the camera by less than this, an outlet inside the body moves to its edge. */
const FROM_EDGE = 0.35;

/** Shares of the flame's length and width, sideways offset in widths, phase, and the colours from base to tip; the car's own are numbers. */
const TONGUES: readonly (readonly [length: number, width: number, off: number, phase: number, ...colors: (string | number)[]])[] = [
  [0.62, 0.7, 0.9, 1.3, 'rgba(255,200,90,0.55)', 0.4, 0],
  [0.55, 0.65, -0.9, 3.1, 'rgba(255,200,90,0.55)', 0.4, 0],
  [1, 1.25, 0, 0, 0.9, 0.55, 0],
  [0.78, 0.85, 0, 0.7, 'rgba(255,170,60,0.95)', 'rgba(255,140,40,0.6)', 'rgba(255,90,20,0)'],
  [0.46, 0.5, 0, 2.2, 'rgba(255,255,240,1)', 'rgba(255,245,190,0.85)', 'rgba(255,230,150,0)'],
];

/**
 * Called inside the body's transform. `depois`: painted over the body, from the outlets that the pose
 * shows; else from where the car has its exhausts, moved to the edge of the painted body.
 */
export function drawArtFlame(
  view: View,
  g: Context,
  car: DrawnCar,
  spr: PoseSprite,
  sc: number,
  contact: number,
  depois: boolean,
): void {
  const { placed, ppm, time } = view;
  if (!placed) return;
  const { f, frameYaw } = spr;
  const { L, W } = drawnSize(car);
  const exhaust = VEHICLE_VISUALS[car.cfg.id]?.exhaust ?? EXHAUST_DEFAULT;
  const at = onCar(view, car, frameYaw);
  const height = exhaust.y + TUNE.chamaAltura;
  const facing = Math.min(1, tailFacing(frameYaw));
  const back = unit(at(0, height, 0), at(0, height, -1));

  const measured = depois ? bocaisDe(artKey(car), spr.idx) : null;
  const outlets: readonly Point[] =
    measured?.map(([x, y]) => ({ x, y })) ??
    (exhaust.pares ?? [-exhaust.spread, exhaust.spread]).map((side) => {
      const p = at(side * W, height, -L * exhaust.back);
      return edgeOf(spr, { x: (p.x - placed.x) / sc + f.ax, y: (p.y - placed.y) / sc + contact }, back, facing);
    });

  const flick = 0.7 + 0.3 * Math.sin(40 * time);
  const flick2 = 0.8 + 0.2 * Math.sin(27 * time + 1.7);
  const fire: Fire = {
    color: CAR_VIS[car.cfg.id]?.nitro ?? car.color ?? '#28E9FF',
    length: TUNE.plumeLen * exhaust.len * (1 + 0.9 * flick) * ppm * 0.9,
    width: ppm * 0.2 * (0.85 + 0.3 * flick2),
    halo: ppm * 0.7 * flick,
    glow: ppm * 0.9 * flick2,
    facing,
  };
  if (outlets.length > 2) {
    fire.width *= 0.72;
    fire.halo *= 0.72;
  }
  outlets.forEach((p, i) => {
    // Two pixels inside the body, so that no gap shows.
    const inside = measured ? 0 : 2;
    const x = (p.x - f.ax) * sc - inside * back.x;
    const y = (p.y - contact) * sc - inside * back.y;
    drawPlume(view, g, { x, y }, back, fire, i);
  });
}

function unit(a: Point, b: Point): Point {
  const length = Math.hypot(b.x - a.x, b.y - a.y) || 1;
  return { x: (b.x - a.x) / length, y: (b.y - a.y) / length };
}

/**
 * Moves an outlet along the car to the edge of the painted body. With the tail turned away that is
 * the edge towards the nose: the body then covers the fire, as it would.
 */
function edgeOf({ im }: PoseSprite, from: Point, back: Point, facing: number): Point {
  const mask = maskPronta(im);
  if (!mask) return from;
  const solid = ({ x, y }: Point): boolean => maskEm(mask, Math.round(x), Math.round(y));
  const inside = solid(from);
  if (inside && facing >= FROM_EDGE) return from;
  const p = { ...from };
  for (let step = 0; step < SEARCH; step++) {
    p.x -= back.x;
    p.y -= back.y;
    if (solid(p) !== inside) return inside ? { x: p.x + 2 * back.x, y: p.y + 2 * back.y } : p;
  }
  return inside ? p : from;
}

interface Fire {
  color: string;
  /** Screen pixels. */
  length: number;
  width: number;
  halo: number;
  glow: number;
  facing: number;
}

function drawPlume(view: View, g: Context, from: Point, way: Point, fire: Fire, outlet: number): void {
  const { time } = view;
  const { color, length, width, halo, facing } = fire;
  const phase = 38 * time + 2.1 * outlet;
  g.save();
  // From here on x runs along the flame.
  g.transform(way.x, way.y, -way.y, way.x, from.x, from.y);
  g.globalCompositeOperation = 'lighter';
  for (const tongue of TONGUES) paintTongue(g, tongue, phase, fire);
  g.globalCompositeOperation = 'source-over';
  for (let k = 0; k < 3; k++) {
    const age = (3.1 * time + 0.37 * k + 0.19 * outlet) % 1;
    const ember = `rgba(255,220,140,${(0.8 * (1 - age)).toFixed(2)})`;
    disc(g, length * (0.5 + 0.9 * age), Math.sin(7.3 * k + 9 * time) * width * 1.6, view.ppm * 0.05 * (1 - 0.6 * age), ember);
  }
  const heart = lightOf(`flame ${color}`, [
    [0, 'rgba(255,255,235,0.85)'],
    [1, rgba(color, 0)],
  ]);
  stamp(g, heart, -halo, -halo, 2 * halo, 2 * halo, 1);
  if (view.quality > 0 && facing > 0) {
    const m = g.getTransform();
    drawGlow(view.gg, m.transformPoint({ x: 0, y: 0 }), m.transformPoint({ x: length, y: 0 }), fire);
  }
  g.restore();
}

function paintTongue(g: Context, [share, half, off, own, ...colors]: (typeof TONGUES)[number], phase: number, fire: Fire): void {
  const w = fire.width * half;
  const length = fire.length * share;
  const side = off * fire.width;
  const tip = Math.sin(1.3 * phase + own) * 0.9 * w + side;
  const waist = Math.sin(0.9 * phase + 1.7 * own) * 0.35 * w + 0.5 * side;
  const shade = g.createLinearGradient(0, 0, length, tip);
  colors.forEach((color, i) => shade.addColorStop(i / 2, typeof color === 'string' ? color : rgba(fire.color, color)));
  g.fillStyle = shade;
  g.beginPath();
  g.moveTo(0, w);
  g.bezierCurveTo(0.45 * length, 1.25 * w + waist, length, tip + 0.25 * w, length, tip);
  g.bezierCurveTo(length, tip - 0.25 * w, 0.45 * length, waist - 1.25 * w, 0, -w);
  g.fill();
}

/** A streak that shines over the frame, as far as the tail faces the camera. */
function drawGlow(gg: Context, from: Point, to: Point, { color, glow, facing }: Fire): void {
  const shine = gg.createLinearGradient(from.x, from.y, to.x, to.y);
  shine.addColorStop(0, rgba(color, 0.7 * facing));
  shine.addColorStop(1, rgba(color, 0));
  gg.lineCap = 'round';
  strokeLine(gg, from, to, shine, glow);
  gg.lineCap = 'butt';
}
