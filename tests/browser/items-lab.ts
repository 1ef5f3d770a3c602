// Runs in the page: paints single things of the race onto a canvas of their own.
import type { DrawnCar } from '../../render/cars/car-view.ts';
import { drawCarTags } from '../../render/cars/tags.ts';
import { drawExplosao } from '../../render/effects/explosion.ts';
import { BLAST_FRAMES, fxImg, M3D_N, m3dNome } from '../../render/effects/fx-images.ts';
import { drawParticle } from '../../render/effects/particles.ts';
import { iconeDesenho, icones } from '../../render/items/icons.ts';
import { drawOrdnance } from '../../render/items/ordnance.ts';
import { drawPickup } from '../../render/items/pickup.ts';
import { drawProjectile } from '../../render/items/projectile.ts';
import { item3d, ITENS3D } from '../../render/items/spin.ts';
import type { Picture } from '../../render/baked.ts';
import { iso } from '../../render/projection.ts';
import type { Context, View } from '../../render/view.ts';

export { icones };

const SIZE = 300;
const KINDS = ['ammo', 'drop', 'nitro', 'repair', 'armor', 'shield', 'muzzo'] as const;

interface Scene extends View {
  g: Context;
  /** Points that were asked for, and particles that were left. */
  asked: number[][];
  spawned: number[][];
}

function scene(changes: Partial<View> = {}): Scene {
  // Each call makes a new canvas, so g and gg can be read separately afterwards.
  const surface = () => new OffscreenCanvas(SIZE, SIZE).getContext('2d') as unknown as Context;
  const asked: number[][] = [];
  const spawned: number[][] = [];
  const view = {
    g: surface(), gg: surface(), asked, spawned, W: SIZE, H: SIZE, ppm: 20, time: 3, quality: 1,
    toScreen(x: number, y: number, z: number) {
      // Noted in world coordinates, before the projection, so that tests can check positions
      // without undoing it. The world's origin lands in the middle of the canvas, at 150, 150.
      asked.push([x, y, z]);
      const p = iso(x, y, z);
      return { x: SIZE / 2 + 20 * p.x, y: SIZE / 2 + 20 * p.y };
    },
    onScreen: (p: { x: number; y: number }, margin = 280) => p.x > -margin && p.x < SIZE + margin,
    // Particles are only written down here, never made or drawn.
    spawn: (...at: number[]) => spawned.push(at),
    ...changes,
  };
  // The cast hides that only these members exist. A drawing function that starts to read another
  // one gets undefined until it is added above or passed in `changes`.
  return view as unknown as Scene;
}

const shot = (changes = {}) => {
  // `life` counts down from `def.life`, so this rocket, with 1 of 2 seconds left, is one second
  // old.
  const owner = { x: 0, z: -5, yaw: 0, cfg: { hullHL: 2.5 } };
  return { owner, def: { life: 2 }, life: 1, x: 0, z: 0, yaw: 0.4, ...changes } as never;
};

/**
 * Each entry gives its painter just the fields listed here, and `as never` silences the type
 * check. A painter that needs a new field has to get it here as well.
 */
const THINGS: Record<string, (view: View, g: Context) => void> = {
  ...Object.fromEntries(KINDS.map((kind) => [kind, (view: View, g: Context) => drawPickup(view, g, { kind, s: 0.3, x: 0, z: 0 } as never)])),
  mine: (view, g) => drawOrdnance(view, g, { kind: 'mine', x: 0, z: 0, arm: 0, def: { radius: 4 } } as never),
  'mine, arming': (view, g) => drawOrdnance(view, g, { kind: 'mine', x: 0, z: 0, arm: 0.4, def: { radius: 4 } } as never),
  slick: (view, g) => drawOrdnance(view, g, { kind: 'slick', x: 0, z: 0, def: {} } as never),
  rocket: (view, g) => drawProjectile(view, g, shot()),
  spark: (view, g) => drawParticle(view, g, { x: 0, y: 1, z: 0, vx: 5, vy: 5, vz: 5, life: 1, max: 1, color: '#FFC53D', size: 3, glow: true } as never),
  // Begun a tenth of a second before the view's time, so that it is caught while it burns.
  explosion: (view, g) => drawExplosao(view, g, { x: 0, z: 0, t0: view.time - 0.1 }),
};

/** For each thing: how many pixels it covers, with its glow, and what it leaves changed on the context. */
export function paintEach(): Record<string, { covers: number; left: string }> {
  return Object.fromEntries(
    Object.entries(THINGS).map(([name, paint]) => {
      // A new scene for each thing, so that neither pixels nor a changed context can pass from one
      // to the next.
      const view = scene();
      paint(view, view.g);
      // A painter that cleans up leaves `1 source-over true` for both contexts. Anything else
      // would leak into whatever is drawn after it.
      const left = [view.g, view.gg].map((g) => `${g.globalAlpha} ${g.globalCompositeOperation} ${g.getTransform().isIdentity}`);
      // Alpha up to 8 of 255 counts as empty. A pixel covered on both canvases counts twice.
      return [name, { covers: count(view.g, (_r, _g, _b, a) => a > 8) + count(view.gg, (_r, _g, _b, a) => a > 8), left: left.join() }];
    }),
  );
}

function count({ canvas }: Context, test: (r: number, g: number, b: number, a: number) => boolean): number {
  const { data } = (canvas as unknown as OffscreenCanvas).getContext('2d')!.getImageData(0, 0, SIZE, SIZE);
  let found = 0;
  // Four bytes make one pixel: red, green, blue, alpha.
  for (let i = 0; i < data.length; i += 4) if (test(data[i]!, data[i + 1]!, data[i + 2]!, data[i + 3]!)) found++;
  return found;
}

/** Asks for every picture of the race until all are there; tells the size of each. */
export async function pictures(): Promise<Record<string, string>> {
  const wanted: [string, () => HTMLImageElement | Picture | null][] = [
    ['missil', () => fxImg('missil')],
    ...Array.from({ length: M3D_N }, (_, q): [string, () => HTMLImageElement | null] => [m3dNome(q), () => fxImg(m3dNome(q))]),
    ...Array.from({ length: BLAST_FRAMES }, (_, k): [string, () => HTMLImageElement | null] => [`explosao_${k}`, () => fxImg(`explosao_${k}`)]),
    ...KINDS.flatMap((kind) =>
      Array.from({ length: ITENS3D[kind] ?? 0 }, (_, v): [string, () => Picture | null] => [`${kind}_${v}`, () => item3d(kind, v)]),
    ),
  ];
  // `some` stops at the first picture still missing, so they are awaited in order. After 2400
  // waits of 50 ms, two minutes, it gives up, and what isn't there is reported as `missing`.
  for (let tries = 0; tries < 2400 && wanted.some(([, ask]) => !ask()); tries++) await new Promise((done) => setTimeout(done, 50));
  return Object.fromEntries(
    wanted.map(([name, ask]) => {
      const image = ask();
      return [name, image ? `${image.width} × ${image.height}` : 'missing'];
    }),
  );
}

/** Whether an item shows its finished picture, not the painted one. */
export const hasArt = (kind: string): boolean => iconeDesenho(kind) instanceof HTMLImageElement;

/** Where a rocket is drawn at an age in seconds, and how many particles it leaves. */
export function rocketAt(age: number): number[] {
  const view = scene();
  // Age is turned into remaining life: at 0.5 seconds the rocket has 1.5 of its 2 left. The yaw of
  // 0 makes it fly along one axis.
  drawProjectile(view, view.g, shot({ life: 2 - age, yaw: 0 }));
  // The first point asked for is taken as the rocket's place. Rounding to thousandths keeps
  // floating-point noise out of comparisons.
  return view.asked[0]!.map((v) => Math.round(v * 1000) / 1000);
}

/** Width in pixels of an opponent's bars. */
export function bars(car: Partial<DrawnCar>): { armor: number; health: number } {
  const view = scene();
  drawCarTags(view, view.g, { x: 0, z: 0, name: '', color: '#FFF', ...car } as DrawnCar, false);
  const { data } = view.g.getImageData(0, 0, SIZE, SIZE);
  const width = (r: number, g: number, b: number): number => {
    // Distinct columns are gathered, so the height of a bar does not matter. Byte 1204 is pixel
    // 301, which lies in column 1 of the second row.
    const columns = new Set<number>();
    for (let i = 0; i < data.length; i += 4) {
      // The three differences together must stay under 30, which forgives slightly blended edges.
      const near = Math.abs(data[i]! - r) + Math.abs(data[i + 1]! - g) + Math.abs(data[i + 2]! - b) < 30;
      if (near && data[i + 3]! > 200) columns.add((i / 4) % SIZE);
    }
    return columns.size;
  };
  // The two colours differ by 17 + 22 + 119 = 158, so with a tolerance of 30 no pixel can count
  // for both bars.
  return { armor: width(0x28, 0xe9, 0xff), health: width(0x39, 0xff, 0x88) };
}
