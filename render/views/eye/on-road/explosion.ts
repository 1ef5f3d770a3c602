// An explosion on the road: its first moment throws things about, then it burns out.

import { clamp } from '../../../../maths/numbers.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import { BLAST_FRAMES, blastImage } from '../../../effects/fx-images.ts';
import { mayFlash } from '../../../effects/flashes.ts';
import { EXPLO_T, type Explosion } from '../../../effects/stage.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';
import { cam, paraCamera, tela, type EyeView } from '../camera.ts';
import { anelChao, clarao, luzChao } from '../road/ground-light.ts';
import { scorch } from '../road/marks.ts';

/** Metres that a frame of it is wide. */
const EXPLO_M = 12;
/** Metres within which it shakes the camera. */
const SHAKES = 45;
/** Its light over the whole frame: too little to count as a flash. */
const VEIL = 0.12;
/** Seconds of its flash, and what is left of that at night. */
const FLASH = 0.32;
const DARK = 0.3;
/** Metres across the ring of dust that it drives outwards, from its soft edges to its middle, and how dense each is; and without a graphics card. */
const DUST = { soft: [[1.8, 0.07], [1.5, 0.09], [1.2, 0.11], [0.9, 0.13], [0.6, 0.15], [0.3, 0.17]], plain: [[0.55, 0.8]] } as const;
/** Metres before a driver's eyes: nearer fire looks no larger, clears over some of them, and is gone. */
const NEAR = { largest: 14, clears: 7, gone: 1 };

const random = Math.random;
const begun = new WeakSet<Explosion>();

export function explosao(g: Context, R: EyeView, blast: Explosion, hero: Vehicle): void {
  const age = R.time - blast.t0;
  if (age < 0 || age >= EXPLO_T) return;
  // Once, however often mirrors show it too.
  if (!begun.has(blast)) nasceExplosao(R, blast, hero);
  paintFire(g, R, blast);
  const fire = age < FLASH && shines(blast) && fireOf(blast, age);
  if (!fire) return;
  const { px, py, side, clear } = fire;
  const r = side * (0.46 + (1.39 * age) / FLASH);
  // The night's darkness lies over it and would make fog of it.
  const flash = clear * (1 - age / FLASH) * (R.cena?.clima?.noite ? DARK : 1);
  clarao(g, '255,236,190', px, py - 0.12 * side, r, flash);
  clarao(g, '255,255,255', px, py - 0.12 * side, 0.35 * r, 0.8 * flash);
}

/** Those that began together, and whether they light up what is around them: hits may follow each other too fast for that. */
let latest = { t0: NaN, shine: false };
const lit = new WeakMap<Explosion, boolean>();

function shines(blast: Explosion): boolean {
  const { t0 } = blast;
  if (!lit.has(blast)) {
    if (latest.t0 !== t0) latest = { t0, shine: mayFlash(t0) };
    lit.set(blast, latest.shine);
  }
  return lit.get(blast)!;
}

/** What burns, or a share of it, without its light. */
export function paintFire(g: Context, R: EyeView, blast: Explosion, share = 1): void {
  const age = R.time - blast.t0;
  const fire = age >= 0 && age < EXPLO_T && fireOf(blast, age);
  if (!fire) return;
  const { px, py, side, clear } = fire;
  const k = Math.floor((BLAST_FRAMES * age) / EXPLO_T);
  const frame = blastImage(k, side);
  // Fire behind the fire: without a graphics card a fight has no time for it.
  const before = k >= 3 && !drawsInSoftware() ? blastImage(k - 3, 0.72 * side) : null;
  withState(g, () => {
    g.globalAlpha *= clear * share;
    if (before) {
      const w = 0.72 * side;
      withState(g, () => {
        g.globalAlpha *= 0.75;
        g.translate(px + 0.16 * side, py - 0.2 * side);
        g.scale(-1, 1);
        g.drawImage(before, -w / 2, -0.62 * w, w, w);
      });
    }
    if (frame) g.drawImage(frame, px - side / 2, py - 0.62 * side, side, side);
  });
}

/** Metres by which a fire counts as nearer than its middle, and of its depth in which a car is half in it. */
export const FORWARD = 1.5;
const DEEP = 6;

/** The share of a fire that burns before something, by their metres ahead. Without a graphics card it is painted but once. */
export function burnsBefore(thing: number, fire: number): number {
  return drawsInSoftware() ? Number(thing > fire) : clamp(0.5 + (thing - fire) / DEEP, 0, 1);
}

interface Fire {
  px: number;
  py: number;
  side: number;
  /** How much of it is seen. */
  clear: number;
}

/** Where a fireball is on the screen, and how large; null behind the camera. */
export function fireOf({ x, z }: Explosion, age: number): Fire | null {
  const p = paraCamera(x, 1.2 + 1.6 * age, z);
  if (p[1] < NEAR.gone) return null;
  const [px, py] = tela(p);
  const grown = EXPLO_M * (0.9 + (0.35 * age) / EXPLO_T);
  // One drives through it, not into a white wall.
  const clear = cam.above ? 1 : Math.min(1, (p[1] - NEAR.gone) / NEAR.clears);
  return { px, py, side: (cam.F * grown) / (cam.above ? p[1] : Math.max(p[1], NEAR.largest)), clear };
}

/** Light and blow run over the road, under all that stands on it. */
export function blastsOnRoad(g: Context, R: EyeView): void {
  for (const blast of R.explosoes) {
    const { x, z, t0 } = blast;
    const age = R.time - t0;
    const depth = paraCamera(x, 0, z)[1];
    if (age < 0 || depth < 1) continue;
    const s = cam.F / depth;
    if (age < 0.7 && shines(blast)) luzChao(g, x, z, 10 + (6 * age) / EXPLO_T, '255,150,50', 0.9 * (1 - age / 0.7));
    if (age >= 0.6) continue;
    const q = age / 0.6;
    const r = 1.5 + 27 * q ** 0.65;
    for (const [wide, alpha] of drawsInSoftware() ? DUST.plain : DUST.soft) anelChao(g, x, z, r, `rgba(255,236,205,${alpha * (1 - q)})`, Math.max(2, s * wide * (1 - q)));
    anelChao(g, x, z, 0.82 * r, `rgba(255,150,60,${0.4 * (1 - q)})`, Math.max(1.5, s * 0.3 * (1 - q)));
  }
}

/** Embers, debris and smoke, a mark on the road, and a blow for those who are near. */
export function nasceExplosao(R: EyeView, blast: Explosion, hero: Vehicle): void {
  const { x, z } = blast;
  begun.add(blast);
  scorch(x, z, R.time);
  const any = (from: number, to: number): number => from + (to - from) * random();
  const way = (speed: number): { vx: number; vz: number } => {
    const angle = 2 * Math.PI * random();
    return { vx: Math.cos(angle) * speed, vz: Math.sin(angle) * speed };
  };
  for (let n = 0; n < 30; n++) {
    const ember = { vy: any(6, 17), life: any(0.7, 1.4), color: n % 3 === 2 ? '#FF4A1A' : '#FFB43D', size: 1.1, grav: -18, glow: true };
    R.spawn(x, z, 0.8, { ...way(any(6, 23)), ...ember });
  }
  for (let n = 0; n < 12; n++) {
    R.spawn(x, z, 0.6, { ...way(any(4, 14)), vy: any(7, 15), life: any(0.9, 1.4), color: '#2A221C', size: 0.5, grav: -24 });
  }
  for (let n = 0; n < 16; n++) {
    const out = way(1);
    const speed = any(0.8, 3.4);
    const puff = { vy: any(2.2, 5), life: any(2.4, 4), color: n % 2 ? '#5E5650' : '#3A3430', size: 5, grav: -0.25, smoke: true, dens: 1.7 };
    R.spawn(x + 1.6 * out.vx, z + 1.6 * out.vz, any(1, 3.5), { vx: out.vx * speed, vz: out.vz * speed, ...puff });
  }
  const near = 1 - Math.hypot(x - hero.x, z - hero.z) / SHAKES;
  if (near <= 0) return;
  cam.tremor = Math.max(cam.tremor, 1.1 * near);
  cam.clarao = Math.max(cam.clarao, VEIL * near);
}
