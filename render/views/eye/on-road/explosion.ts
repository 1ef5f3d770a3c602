// An explosion on the road: its first moment throws things about, then it burns out.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import type { Explosion } from '../../../effects/stage.ts';
import type { Context } from '../../../view.ts';
import { cam, prof, type EyeView } from '../camera.ts';
import { clarao, dustRing, luzChao } from '../road/ground-light.ts';
import { scorch } from '../road/marks.ts';
import { burn, fireOf, stampFire } from './fire.ts';

/** Metres within which it shakes the camera. */
const SHAKES = 45;
/** Its light over the whole frame: too little to count as a flash. */
const VEIL = 0.1;
/** Seconds of its flash, how strong that is, and what is left of it at night. */
const FLASH = { seconds: 0.16, day: 0.75, night: 0.4 };
/** The dust that it drives outwards: seconds, metres from the middle in the end, and how dense it is. */
const DUST = { seconds: 0.55, far: 13, dense: 0.5 };
/** Its light on the player's own car, seen from inside: metres from which on there is none, and how strong it is beside it. */
const GLARE = { far: 45, day: 0.5, night: 0.75 };

const random = Math.random;
const begun = new WeakSet<Explosion>();

export function explosao(g: Context, R: EyeView, blast: Explosion, hero: Vehicle): void {
  const age = R.time - blast.t0;
  if (age < 0) return;
  // Once, however often mirrors show it too.
  if (!begun.has(blast)) nasceExplosao(R, blast, hero);
  const fire = fireOf(blast, R.time);
  if (!fire) return;
  stampFire(g, fire, fire.clear);
  if (age >= FLASH.seconds || !burn(blast, R.time).shines) return;
  const { px, py, side, clear } = fire;
  const left = 1 - age / FLASH.seconds;
  // The night's darkness lies over it and would make fog of it.
  const flash = clear * left * (R.cena?.clima?.noite ? FLASH.night : FLASH.day);
  clarao(g, '255,205,120', px, py - 0.12 * side, side * (0.95 - 0.35 * left), flash);
}

/** What burns, or a share of it, without its light. */
export function paintFire(g: Context, R: EyeView, blast: Explosion, share: number): void {
  const fire = fireOf(blast, R.time);
  if (fire) stampFire(g, fire, fire.clear * share);
}

/** Light and blow run over the road, under all that stands on it. */
export function blastsOnRoad(g: Context, R: EyeView): void {
  for (const blast of R.explosoes) {
    const fire = fireOf(blast, R.time);
    if (!fire) continue;
    const { x, z, shines } = burn(blast, R.time);
    if (shines) luzChao(g, x, z, 11, '255,140,45', 0.75 * fire.heat);
    const age = R.time - blast.t0;
    if (age >= DUST.seconds) continue;
    const q = age / DUST.seconds;
    const r = 2 + (DUST.far - 2) * Math.sqrt(q);
    // It passes under the camera unseen.
    dustRing(g, blast.x, blast.z, r, DUST.dense * (1 - q) * Math.min(1, (prof(blast.x, blast.z) - r - 1) / 5));
  }
}

/** Fire ahead shines on the hood and into the car, over the edge that hides its foot. */
export function fireOnCar(g: Context, R: EyeView): void {
  const most = R.cena?.clima?.noite ? GLARE.night : GLARE.day;
  for (const blast of R.explosoes) {
    const fire = fireOf(blast, R.time);
    if (!fire || fire.depth > GLARE.far || fire.heat <= 0) continue;
    const { px, py, side, depth, clear, heat } = fire;
    clarao(g, '255,126,40', px, py + 0.16 * side, 0.62 * side, most * (1 - depth / GLARE.far) * heat * clear);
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
    const ember = { vy: any(6, 17), life: any(0.5, 1.2), color: n % 3 === 2 ? '#FF4A1A' : '#FFB43D', size: 1.1, grav: -18, glow: true };
    R.spawn(x, z, 0.8, { ...way(any(6, 23)), ...ember });
  }
  for (let n = 0; n < 12; n++) {
    R.spawn(x, z, 0.6, { ...way(any(4, 14)), vy: any(7, 15), life: any(0.9, 1.4), color: '#2A221C', size: 0.5, grav: -24 });
  }
  for (let n = 0; n < 8; n++) {
    const out = way(1);
    const speed = any(0.8, 3.4);
    const smoke = { vy: any(2.2, 5), life: any(1.4, 2.6), color: n % 2 ? '#5E5650' : '#3A3430', size: 5, grav: -0.25, smoke: true, dens: 1.7 };
    R.spawn(x + 1.6 * out.vx, z + 1.6 * out.vz, any(1, 3.5), { vx: out.vx * speed, vz: out.vz * speed, ...smoke });
  }
  const near = 1 - Math.hypot(x - hero.x, z - hero.z) / SHAKES;
  if (near <= 0) return;
  cam.tremor = Math.max(cam.tremor, 1.1 * near);
  cam.clarao = Math.max(cam.clarao, VEIL * near);
}
