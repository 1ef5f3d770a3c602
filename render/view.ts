// What a painter sees of the frame it paints into.

import type { TrackPalette } from '../content/tracks.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';

export type Context = CanvasRenderingContext2D;

export interface Point {
  x: number;
  y: number;
}

/** A point on the ground, in metres. */
export interface GroundPoint {
  x: number;
  z: number;
}

/** Where a car's picture lies: a screen point q is its pixel ((q − this) / sc + (ax, contact)). */
export interface SpritePlacement extends Point {
  sc: number;
  contact: number;
  rot: number;
  shear: number;
}

/** How a particle begins. What isn't said is as for a white spark. */
export interface ParticleOptions {
  /** Metres a second. */
  vx?: number;
  vz?: number;
  vy?: number;
  /** Seconds. */
  life?: number;
  color?: string;
  size?: number;
  /** Vertical acceleration, metres a second squared. */
  grav?: number;
  glow?: boolean;
  smoke?: boolean;
  /** Density of a puff. */
  dens?: number;
}

/**
 * The frame as painters know it. Read every field at each call: a ground tile and the perspective
 * view lend painters a size, a scale, a projection and glow contexts of their own.
 */
export interface View {
  /** Size of the surface, in device pixels. */
  readonly W: number;
  readonly H: number;
  /** Pixels per metre, and for each pixel of the page. */
  readonly ppm: number;
  readonly dot: number;
  readonly cam: { x: number; z: number; shake: number };
  /** Height of the terrain under the camera, in metres. */
  readonly camH: number;
  /** Seconds of drawn time: the clock of everything that moves on its own. */
  readonly time: number;
  /** 1 with glow and reflections, 0 without. */
  readonly quality: 0 | 1;
  /** True on the slowest machines: paint what the race needs, nothing else. */
  readonly minimo: boolean;
  /** What is painted here glows over the objects of the frame. */
  readonly gg: Context;
  /** What is painted here glows on the road, under every object. */
  readonly ggG: Context;
  readonly track: Track | null;
  readonly pal: TrackPalette | null;
  readonly wet: boolean;
  /** The player's car of this frame. */
  readonly hero: Vehicle | null;
  readonly heroDepth: number;
  readonly heroScreen: Point | null;
  /** Where the picture of the car lies that is being painted; null for a mesh. */
  placed: SpritePlacement | null;
  /** The pixel of a point `y` metres above the ground at (x, z). */
  toScreen(x: number, y: number, z: number): Point;
  /** Set while a view from the car borrows a painter: the near edge, on the ground, of a footprint `r` metres wide to each side. */
  readonly persp?: ((x: number, z: number, r: number) => Point) | null;
  /** Whether a pixel lies in the frame grown by `margin` pixels, 14 metres unless given. */
  onScreen(p: Readonly<Point>, margin?: number): boolean;
  /** Adds one particle at (x, z), `y` metres up. */
  spawn(x: number, z: number, y: number, options: Readonly<ParticleOptions>): void;
}

/** Pixels of a surface for each unit that is drawn on it, whole ones: menus draw in pixels of the page. */
export function densityOf(g: Context): number {
  const { a, b } = g.getTransform();
  return Math.max(1, Math.round(Math.hypot(a, b)));
}

/** Runs `draw` and puts the context's state back, also after a throw. */
export function withState(g: Context, draw: () => void): void {
  g.save();
  try {
    draw();
  } finally {
    g.restore();
  }
}

/** A dash offset that nobody uses: marks the state in which a context was found. */
const FOUND = 1e6;
const MOST_OPEN = 99;

/** Like `withState` for several contexts, and also closes states that `draw` saved and never restored, as after a throw. */
export function unwinding(contexts: readonly Context[], draw: () => void): void {
  for (const g of contexts) {
    g.lineDashOffset += FOUND;
    g.save();
    g.lineDashOffset -= FOUND;
  }
  try {
    draw();
  } finally {
    for (const g of contexts) {
      for (let i = 0; i < MOST_OPEN && g.lineDashOffset < FOUND; i++) g.restore();
      g.lineDashOffset %= FOUND;
    }
  }
}

/** Runs `draw` while the view has other values in some of its fields or operations, and puts the old ones back, also after a throw. */
export function withView<V extends object>(view: V, changes: Partial<V>, draw: () => void): void {
  const keys = Object.keys(changes) as (keyof V)[];
  const before = keys.map((key) => Object.getOwnPropertyDescriptor(view, key));
  Object.assign(view, changes);
  try {
    draw();
  } finally {
    keys.forEach((key, i) => {
      const old = before[i];
      if (old) Object.defineProperty(view, key, old);
      else delete view[key];
    });
  }
}
