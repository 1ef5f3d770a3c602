// An explosion on the road: its first moment throws things about, then it burns out.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import { BLAST_FRAMES, blastImage } from '../../../effects/fx-images.ts';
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
/** What is left of its flash at night. */
const DARK = 0.3;

const random = Math.random;
const begun = new WeakSet<Explosion>();

export function explosao(g: Context, R: EyeView, blast: Explosion, hero: Vehicle): void {
  const age = R.time - blast.t0;
  if (age < 0 || age >= EXPLO_T) return;
  // Once, however often mirrors show it too.
  if (!begun.has(blast)) nasceExplosao(R, blast, hero);
  const { x, z } = blast;
  const u = age / EXPLO_T;
  const depth = paraCamera(x, 0, z)[1];
  if (depth < 1) return;
  const s = cam.F / depth;
  const fire = fireOf(blast, age);
  if (!fire) return;
  const { px, py, side } = fire;
  const k = Math.min(BLAST_FRAMES - 1, Math.floor(BLAST_FRAMES * u));
  // Fire behind the fire: without a graphics card a fight has no time for it.
  const before = k >= 3 && !drawsInSoftware() ? blastImage(k - 3, 0.72 * side) : null;
  if (before) {
    const w = 0.72 * side;
    withState(g, () => {
      g.globalAlpha *= 0.75;
      g.translate(px + 0.16 * side, py - 0.2 * side);
      g.scale(-1, 1);
      g.drawImage(before, -w / 2, -0.62 * w, w, w);
    });
  }
  const frame = blastImage(k, side);
  if (frame) g.drawImage(frame, px - side / 2, py - 0.62 * side, side, side);
  if (age >= 0.32) return;
  const r = s * (5 + (15 * age) / 0.32);
  // The night's darkness lies over it and would make fog of it.
  const flash = (1 - age / 0.32) * (R.cena?.clima?.noite ? DARK : 1);
  clarao(g, '255,236,190', px, py - 0.12 * side, r, flash);
  clarao(g, '255,255,255', px, py - 0.12 * side, 0.35 * r, 0.8 * flash);
}

/** Where a fireball is on the screen, and how large; null behind the camera. */
export function fireOf({ x, z }: Explosion, age: number): { px: number; py: number; side: number } | null {
  const p = paraCamera(x, 1.2 + 1.6 * age, z);
  if (p[1] < 1) return null;
  const [px, py] = tela(p);
  return { px, py, side: (cam.F / p[1]) * EXPLO_M * (0.9 + (0.35 * age) / EXPLO_T) };
}

/** Light and blow run over the road, under all that stands on it. */
export function blastsOnRoad(g: Context, R: EyeView): void {
  for (const { x, z, t0 } of R.explosoes) {
    const age = R.time - t0;
    const depth = paraCamera(x, 0, z)[1];
    if (age < 0 || depth < 1) continue;
    const s = cam.F / depth;
    if (age < 0.7) luzChao(g, x, z, 10 + (6 * age) / EXPLO_T, '255,150,50', 0.9 * (1 - age / 0.7));
    if (age >= 0.6) continue;
    const q = age / 0.6;
    const r = 1.5 + 27 * q ** 0.65;
    anelChao(g, x, z, r, `rgba(255,236,205,${0.8 * (1 - q)})`, Math.max(2, s * 0.55 * (1 - q)));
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
  cam.clarao = Math.max(cam.clarao, 0.3 * near);
}
