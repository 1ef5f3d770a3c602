// Marks on the road: soot of explosions, rubber of tyres.

import type { SkidStore } from '../../../effects/skids.ts';
import type { Context, GroundPoint } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill } from '../batch.ts';
import { cam, perto } from '../camera.ts';
import { luzChao } from './ground-light.ts';

interface ScorchMark extends GroundPoint {
  /** The picture's clock at its birth. */
  t0: number;
}

const marcas: ScorchMark[] = [];
const MOST = 12;
/** Seconds that soot is seen, for which it glows, and from which it fades. */
const SOOT = { life: 16, glows: 1.6, fades: 10 };
const REACH = 220;

export function scorch(x: number, z: number, t0: number): void {
  marcas.push({ x, z, t0 });
  if (marcas.length > MOST) marcas.shift();
}

export function marcasChao(g: Context, t: number): void {
  for (let i = marcas.length - 1; i >= 0; i--) {
    const { x, z, t0 } = marcas[i]!;
    const age = t - t0;
    if (age < 0 || age > SOOT.life) {
      marcas.splice(i, 1);
      continue;
    }
    if (!perto(x, z, REACH)) continue;
    const a = Math.min(1, age / 0.15, Math.max(0, 1 - (age - SOOT.fades) / (SOOT.life - SOOT.fades)));
    luzChao(g, x, z, 2.4, '16,12,10', 0.32 * a, 'source-over');
    luzChao(g, x + 0.2, z + 0.15, 1.3, '6,5,5', 0.3 * a, 'source-over');
    if (age < SOOT.glows) luzChao(g, x, z, 1.1, '255,105,30', 0.35 * (1 - age / SOOT.glows));
  }
}

/** Steps of darkness: each is one fill. */
const NIV_PNEU = 16;
const DARKEST = 0.62;
const RUBBER = { reach: 200, wide: 0.55 };

/** Where a tyre was, and how dark the way from there is. */
interface Step extends GroundPoint {
  level: number;
}

export function pneusChao(g: Context, { skids, minimo }: Pick<SkidStore, 'skids'> & { minimo: boolean }): void {
  if (minimo || skids.length === 0) return;
  const trails = new Map<object, Step[]>();
  abreLote(g);
  for (const { tyre, x1, z1, x2, z2, life, max, heat } of skids) {
    if ((x1 - cam.x) ** 2 + (z1 - cam.z) ** 2 > RUBBER.reach ** 2) continue;
    const level = Math.min(NIV_PNEU, Math.round((life / max) * (0.4 + 0.6 * heat) * NIV_PNEU));
    let trail = trails.get(tyre);
    const last = trail?.at(-1);
    if (!trail || last?.x !== x1 || last.z !== z1) {
      if (trail) paintTrail(g, trail);
      trails.set(tyre, (trail = [{ x: x1, z: z1, level }]));
    } else last.level = level;
    trail.push({ x: x2, z: z2, level });
  }
  for (const trail of trails.values()) paintTrail(g, trail);
  fechaLote();
}

/** A tyre's whole way as one band, so that its edges have no steps. */
function paintTrail(g: Context, trail: readonly Step[]): void {
  const edge = (i: number, side: number): void => {
    const [before, { x, z }, after] = [trail[Math.max(0, i - 1)]!, trail[i]!, trail[Math.min(trail.length - 1, i + 1)]!];
    const [dx, dz] = [after.x - before.x, after.z - before.z];
    const half = (side * RUBBER.wide) / 2 / (Math.hypot(dx, dz) || 1);
    corner(x - dz * half, 0.012, z + dx * half);
  };
  for (let from = 0; from < trail.length - 1;) {
    const { level } = trail[from]!;
    let to = from + 1;
    while (to < trail.length - 1 && trail[to]!.level === level) to++;
    if (level > 0) {
      for (let i = from; i <= to; i++) edge(i, 1);
      for (let i = to; i >= from; i--) edge(i, -1);
      fill(g, `rgba(10,8,14,${((level * DARKEST) / NIV_PNEU).toFixed(3)})`);
    }
    from = to;
  }
}
