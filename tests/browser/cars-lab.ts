// Runs in the page: paints cars from their pictures onto canvases of their own.
import { content } from '../../content/content.ts';
import { BETWEEN, loadCar, SPRITES, SPRITE_KEY } from '../../render/cars/art.ts';
import type { DrawnCar } from '../../render/cars/car-view.ts';
import { FRAME0_YAW, spriteFor } from '../../render/cars/pose.ts';
import { drawShowroom, type ShowroomOptions } from '../../render/cars/showroom.ts';
import { paintSprite } from '../../render/cars/sprite.ts';
import { apoioArte } from '../../render/cars/stance.ts';
import { aquecerCarros } from '../../render/cars/warm-up.ts';
import { loadShapesBetween } from '../../render/cars/wheel-data.ts';
import { iso } from '../../render/projection.ts';
import { Renderer } from '../../render/renderer.ts';
import type { Context, View } from '../../render/view.ts';
import { CARS } from '../../sim/cars.ts';

export { SPRITES };

const SIZE = 500;
const PPM = 27;

/** Loads the art of all cars, wheels included. */
export async function load(): Promise<void> {
  new Renderer(document.createElement('canvas')).carregarArte();
  const race = { cars: Object.values(CARS).map((cfg) => ({ cfg })) } as never;
  while (!aquecerCarros(race)) await new Promise((done) => setTimeout(done, 20));
  await Promise.all([loadShapesBetween(), ...Object.values(SPRITE_KEY).map((key) => loadCar(key + BETWEEN))]);
}

function car(id: string, yaw: number): DrawnCar {
  const still = { x: 0, y: 0, z: 0, vx: 0, vz: 0, speed: 0, yawRate: 0, steerSmooth: 0, drift: 0, landHit: 0, ammo: 0 };
  return { ...still, cfg: CARS[id], yaw } as unknown as DrawnCar;
}

/** Paints one car in the middle, at an opacity, and gives every pixel's. */
function opacities(id: string, yaw: number, alpha: number): Uint8Array {
  const g = new OffscreenCanvas(SIZE, SIZE).getContext('2d') as unknown as Context;
  const toScreen = (x: number, y: number, z: number) => {
    const p = iso(x, y, z);
    return { x: SIZE / 2 + PPM * p.x, y: SIZE / 2 + PPM * p.y };
  };
  const view = { W: SIZE, H: SIZE, ppm: PPM, time: 3, quality: 1, placed: null, toScreen } as unknown as View;
  const one = car(id, yaw);
  const spr = spriteFor(SPRITE_KEY[id]!, yaw, undefined, true)!;
  g.globalAlpha = alpha;
  paintSprite(view, g, spr, one, apoioArte(view, spr, one, toScreen(0, 0, 0)));
  return g.getImageData(0, 0, SIZE, SIZE).data.filter((_, i) => i % 4 === 3) as unknown as Uint8Array;
}

/**
 * Turns every car once around. For each pose, in metres on screen: how far its picture's sides and its lower
 * edge lie beyond the car's box on the road.
 */
export function fullTurn(): { pose: string; left: number; right: number; below: number }[] {
  return Object.entries(CARS).flatMap(([id, { hullHL: L, hullHW: W }]) =>
    SPRITES.atlas![SPRITE_KEY[id]!]!.headReal!.map((head, pose) => {
      const yaw = FRAME0_YAW + (head * Math.PI) / 180;
      const solid = opacities(id, yaw, 1);
      const at = [...solid.keys()].filter((i) => solid[i]! > 128);
      const xs = at.map((i) => (i % SIZE) - SIZE / 2);
      const along = Math.abs(Math.cos(yaw) - Math.sin(yaw));
      const up = Math.abs(Math.sin(yaw) + Math.cos(yaw));
      const wide = (along * L + up * W) * PPM;
      const low = (up * L + along * W) * PPM * 0.52;
      return {
        pose: `${id} ${pose}`,
        left: (-xs.reduce((a, b) => Math.min(a, b)) - wide) / PPM,
        right: (xs.reduce((a, b) => Math.max(a, b)) - wide) / PPM,
        below: (Math.floor(at.at(-1)! / SIZE) - SIZE / 2 - low) / PPM,
      };
    }),
  );
}

/** The strongest opacity anywhere on a car that is painted at `alpha`. */
export function strongest(id: string, alpha: number): number {
  return opacities(id, FRAME0_YAW + 2.3, alpha).reduce((a, b) => Math.max(a, b)) / 255;
}

/** A showroom of 300 × 150 page pixels: the size of its surface, and how much of it is painted. */
export function showroom(options: ShowroomOptions): { width: number; height: number; painted: number } {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'position:fixed;width:300px;height:150px';
  document.body.append(canvas);
  const { car: id, look } = content.DRIVERS[0]!;
  drawShowroom(canvas, CARS[id]!, look, 1, options);
  const { width, height } = canvas;
  const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
  const painted = data.reduce((sum, value, i) => sum + Number(i % 4 === 3 && value > 0), 0) / (width * height);
  return { width, height, painted };
}
