// Sparks, smoke and debris: pooled records that live for a second or two.

import { baked, type Picture } from '../baked.ts';
import { css, mix, rgba } from '../colors.ts';
import { iso } from '../projection.ts';
import { disc } from '../shapes.ts';
import { drawsInSoftware } from '../software.ts';
import type { Context, ParticleOptions, Point, View } from '../view.ts';
import { softDisc, stamp } from './light.ts';

/** Its `life` is what it has left. */
export interface Particle extends Required<ParticleOptions> {
  /** Metres; y is the height above the ground. */
  x: number;
  z: number;
  y: number;
  /** Seconds that it lives. */
  max: number;
}

export interface ParticleStore {
  /** Live, oldest first. */
  particles: Particle[];
  /** Retired, to be used again. */
  pool: Particle[];
  maxParticles: number;
}

/** Seconds of flight that one look takes in. */
const SHUTTER = 0.07;
/** A spark's picture: its size, and where its white-hot point lies. */
const SPARK = { w: 64, h: 16, heart: 52 };
/** Pixels of the one picture of a puff that a graphics card copies at every size. */
const PUFF = 64;
/** Without a card each size has its own, which stays in memory: so many from one size to its double. */
const PUFF_SIZES = 16;

const NO_OPTIONS: ParticleOptions = {};

export function spawn(
  store: ParticleStore,
  x: number,
  z: number,
  y: number,
  options: Readonly<ParticleOptions> = NO_OPTIONS,
): void {
  const p = store.pool.pop() ?? ({} as Particle);
  p.x = x;
  p.z = z;
  p.y = y || 0;
  p.vx = options.vx ?? 0;
  p.vz = options.vz ?? 0;
  p.vy = options.vy ?? 0;
  p.life = options.life || 0.6;
  p.max = p.life;
  p.color = options.color || '#FFF';
  p.size = options.size || 1;
  p.grav = options.grav ?? -8;
  p.glow = options.glow === true;
  p.smoke = options.smoke === true;
  p.dens = options.dens || 1;
  store.particles.push(p);
  if (store.particles.length > store.maxParticles) store.pool.push(store.particles.shift()!);
}

/** How often something happens in `dt` seconds that happens `rate` times a second. */
export function times(rate: number, dt: number): number {
  return Math.floor(rate * dt + Math.random());
}

export function stepParticles(store: ParticleStore, dt: number): void {
  const { particles, pool } = store;
  let kept = 0;
  for (const p of particles) {
    p.life -= dt;
    if (p.life <= 0) {
      pool.push(p);
      continue;
    }
    p.x += p.vx * dt;
    p.z += p.vz * dt;
    p.y += p.vy * dt;
    p.vy += p.grav * dt;
    if (p.y < 0) {
      p.y = 0;
      p.vy = 0;
    }
    particles[kept++] = p;
  }
  particles.length = kept;
}

export function drawParticle(view: View, g: Context, p: Readonly<Particle>): void {
  const at = view.toScreen(p.x, p.y, p.z);
  if (!view.onScreen(at, 2 * view.ppm)) return;
  const age = Math.max(0, p.life / p.max);
  if (p.smoke) {
    const alpha = Math.min(1, 0.3 * age * p.dens);
    if (alpha <= 0.003) return;
    const r = Math.max(1.5, p.size * view.ppm * 0.22 * (0.5 + 1.5 * (1 - age)));
    stampPuff(g, p.color, at, r, alpha);
    return;
  }
  const r = Math.max(1, p.size * view.ppm * 0.19 * (0.35 + 0.65 * age));
  if (!p.glow) {
    disc(g, at.x, at.y, r, rgba(p.color, 0.9 * age));
    return;
  }
  drawSpark(view, g, p, at, r, age);
}

/** A glowing piece, drawn out along its flight as the eye sees it: a streak while it is fast, a point when it rests. */
function drawSpark(view: View, g: Context, p: Readonly<Particle>, { x, y }: Point, r: number, age: number): void {
  const way = iso(p.vx, p.vy, p.vz);
  const speed = Math.hypot(way.x, way.y);
  // Pieces of one ring differ, each told by its way. None is longer than the way that it has flown.
  const flown = Math.min(SHUTTER * (0.4 + 0.6 * Math.abs(Math.sin(97 * p.vx + 41 * p.vz))), p.max - p.life);
  const length = 2 * r + flown * speed * view.ppm;
  const [cos, sin] = speed > 0 ? [way.x / speed, way.y / speed] : [1, 0];
  const wide = 1.7 * r * Math.sqrt((2 * r) / length);
  g.save();
  g.transform(cos, sin, -sin, cos, x, y);
  // So small a thing has no pixels to be seen.
  g.imageSmoothingEnabled = !drawsInSoftware();
  stamp(g, spark(p.color), (-SPARK.heart / SPARK.w) * length, -wide / 2, length, wide, Math.min(1, 2 * age));
  g.restore();
  if (view.quality > 0) softDisc(view.gg, x, y, 2.2 * r, p.color, 0.45 * age);
}

/** White-hot in front, and cooling towards its end. */
function spark(color: string): CanvasImageSource {
  const { w, h, heart } = SPARK;
  return baked(`spark ${color}`, w, h, (g) => {
    g.scale(1, h / w);
    const heat = g.createRadialGradient(heart, w / 2, 0, w / 2, w / 2, w / 2);
    heat.addColorStop(0, '#FFF');
    heat.addColorStop(0.3, css(mix('#FFF', color, 0.35)));
    heat.addColorStop(0.6, rgba(color, 0.7));
    heat.addColorStop(1, rgba(color, 0));
    g.fillStyle = heat;
    g.fillRect(0, 0, w, w);
  });
}

function stampPuff(g: Context, color: string, { x, y }: Point, r: number, alpha: number): void {
  if (!drawsInSoftware()) {
    stamp(g, puff(color, PUFF), x - r, y - r, 2 * r, 2 * r, alpha);
    return;
  }
  // By whole pixels, in size as in place: in smoke nobody can tell, and hundreds of puffs cost a third.
  const step = Math.max(1, 2 ** Math.floor(Math.log2(2 * r)) / PUFF_SIZES);
  const side = step * Math.round((2 * r) / step);
  stamp(g, puff(color, side), Math.round(x - side / 2), Math.round(y - side / 2), side, side, alpha);
}

/** A soft ball of smoke. */
function puff(color: string, side: number): Picture {
  return baked(`puff ${color} ${side}`, side, side, (g) => {
    const r = side / 2;
    const soft = g.createRadialGradient(r, r, 0, r, r, r);
    soft.addColorStop(0, rgba(color, 1));
    soft.addColorStop(0.55, rgba(color, 0.16 / 0.3));
    soft.addColorStop(1, rgba(color, 0));
    g.fillStyle = soft;
    g.fillRect(0, 0, side, side);
  });
}
