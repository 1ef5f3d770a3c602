// The shade in which a car stands: its outline on the road, soft and then dark, and a patch under each tyre.

import type { CarConfig } from '../../sim/cars.ts';
import { baked, type Picture } from '../baked.ts';
import { lightOf, stamp, type Stops } from '../effects/light.ts';
import { ISO_H, ISO_Y } from '../projection.ts';
import type { Context, Point, View } from '../view.ts';
import { contactRow, SPRITE_KEY } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import { drawnSize } from './on-car.ts';
import { ART_SLOPE, type PoseSprite } from './pose.ts';
import { shearOf } from './stance.ts';
import { TUNE, VEHICLE_VISUALS } from './tune.ts';
import { contactsOf, wheelTable, type Contact } from './wheel-data.ts';

/** How far the shade reaches beyond the body and towards the camera, in metres, and how dark it is. */
const LAYERS = [
  { beyond: 0.35, near: 0.3, alpha: TUNE.shadowAlpha },
  { beyond: 0.05, near: 0.1, alpha: TUNE.shadowCore },
];
/** Shade is soft and keeps all it has at this share of its size. */
const SCALE = 0.25;

const PATCH: Stops = [
  [0, 'rgba(0,0,0,0.85)'],
  [0.55, 'rgba(0,0,0,0.5)'],
  [1, 'rgba(0,0,0,0)'],
];

const SLAB = { size: 128, edge: 16, corner: 18, blur: 12 };

/** A soft dark slab, its sides three quarters of the way from the middle to the rim. */
function slab(): Picture {
  const { size, edge, corner, blur } = SLAB;
  return baked('car slab', size, size, (g) => {
    // Only the shadow of a shape beyond the picture falls into it: every browser blurs that.
    g.shadowColor = '#000';
    g.shadowBlur = blur;
    g.shadowOffsetX = size;
    g.beginPath();
    g.roundRect(edge - size, edge, size - 2 * edge, size - 2 * edge, corner);
    g.fill();
  });
}

/** `ground` is the car's centre on the road; `shrink` what its height above the road leaves of the shade. */
export function paintShadow(view: View, g: Context, spr: PoseSprite, car: DrawnCar, ground: Point, shrink: number): void {
  const { x, y, sc } = car._ap!;
  const road = y + car.y * ISO_H * view.ppm;
  const { m, px } = shearOf(car, spr);
  g.save();
  g.translate(x, road);
  g.transform(sc, m * sc, 0, sc, 0, -m * px * sc);
  // Enlarged so little that nobody sees the pixels of so soft a shade, and a quarter of the cost.
  g.imageSmoothingEnabled = false;
  g.globalAlpha *= shrink;
  drawShade(g, spr, car.cfg, (road - ground.y) / sc);
  g.restore();
}

/**
 * The shade of one pose, in pixels of its picture around its anchor. `drop` is how far below the car's
 * centre the frame has the near tyres; from there back the picture's own slope holds.
 */
export function drawShade(g: Context, spr: PoseSprite, cfg: CarConfig, drop: number): void {
  const key = SPRITE_KEY[cfg.id]!;
  const middle = (-drop * ART_SLOPE) / ISO_Y;
  const metre = spr.maxW / (2 * drawnSize({ cfg }).L * Math.SQRT2 * (VEHICLE_VISUALS[cfg.id]?.artScale || 1));
  const cos = (Math.cos(spr.frameYaw) - Math.sin(spr.frameYaw)) * metre;
  const sin = (Math.sin(spr.frameYaw) + Math.cos(spr.frameYaw)) * metre;
  const reach = LAYERS[0]!.beyond + LAYERS[0]!.near;
  const L = (cfg.hullHL + reach) / 0.75;
  const W = (cfg.hullHW + reach) / 0.75;
  const across = Math.abs(cos) * L + Math.abs(sin) * W;
  const down = (Math.abs(sin) * L + Math.abs(cos) * W) * ART_SLOPE;

  const paint = (g: Context): void => {
    g.scale(SCALE, SCALE);
    g.translate(across, down - middle);
    for (const { beyond, near, alpha } of LAYERS) {
      const l = (cfg.hullHL + beyond) / 0.75;
      const w = (cfg.hullHW + beyond) / 0.75;
      g.save();
      g.transform(cos * l, sin * ART_SLOPE * l, -sin * w, cos * ART_SLOPE * w, 0, middle + near * metre);
      stamp(g, slab(), -1, -1, 2, 2, alpha);
      g.restore();
    }
    for (const { x, y, size } of tyresOf(key, spr)) {
      const [left, top] = [x - spr.f.ax - 0.95 * size, y - contactRow(spr.f) - 0.44 * size];
      g.drawImage(lightOf('tyre shade', PATCH), left, top, 1.9 * size, 0.6 * size);
    }
  };
  const size = (half: number): number => Math.ceil(2 * half * SCALE);
  const shade = baked(`shade ${key} ${spr.idx}`, size(across), size(down), paint, wheelTable());
  g.drawImage(shade, -across, middle - down, 2 * across, 2 * down);
}

/** Where the visible tyres stand in the picture. The painted wheels tell it best. */
export function tyresOf(key: string, { f, idx, im }: PoseSprite): Contact[] {
  const wheels = wheelTable()?.carros[key]?.[idx];
  if (!wheels) return Object.values(contactsOf(key, idx) ?? {});
  const scale = f.w / (im.naturalWidth || f.w);
  return [wheels.r, wheels.f].map(({ chao: [x, y, size] }) => ({ x: x * scale, y: y * scale, size: size * scale }));
}
