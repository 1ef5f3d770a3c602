// Marks on the road: soot of explosions, rubber of tyres.

import type { SkidStore } from '../../effects/skids.ts';
import type { Context, GroundPoint } from '../../view.ts';
import { cam, paraCamera, perto, tela } from './camera.ts';
import { luzChao } from './ground-light.ts';

interface ScorchMark extends GroundPoint {
  /** The picture's clock at its birth. */
  t0: number;
}

const marcas: ScorchMark[] = [];
const MOST = 12;
/** Seconds that soot is seen, and from which it fades. */
const SOOT = { life: 16, fades: 10 };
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
    if (age < 3.5) luzChao(g, x, z, 1.1, '255,105,30', 0.5 * (1 - age / 3.5));
  }
}

/** Steps of darkness: each is one fill. */
const NIV_PNEU = 16;
const DARKEST = 0.62;
const RUBBER = { reach: 200, wide: 0.55 };

export function pneusChao(g: Context, { skids, minimo }: Pick<SkidStore, 'skids'> & { minimo: boolean }): void {
  if (minimo || skids.length === 0) return;
  const levels: Path2D[] = [];
  for (const { x1, z1, x2, z2, life, max, heat } of skids) {
    if ((x1 - cam.x) ** 2 + (z1 - cam.z) ** 2 > RUBBER.reach ** 2) continue;
    const level = Math.min(NIV_PNEU, Math.round((life / max) * (0.4 + 0.6 * heat) * NIV_PNEU));
    const a = paraCamera(x1, 0.012, z1);
    const b = paraCamera(x2, 0.012, z2);
    if (level < 1 || a[1] < 0.8 || b[1] < 0.8) continue;
    const [[ax, ay], [bx, by]] = [tela(a), tela(b)];
    const length = Math.hypot(bx - ax, by - ay);
    if (length < 0.05) continue;
    const half = Math.max(1, (cam.F / ((a[1] + b[1]) / 2)) * RUBBER.wide) / 2 / length;
    const [nx, ny] = [-(by - ay) * half, (bx - ax) * half];
    // Each reaches a pixel into its neighbours: in one path that leaves no joint.
    const [ex, ey] = [(bx - ax) / length, (by - ay) / length];
    const path = (levels[level] ??= new Path2D());
    path.moveTo(ax - ex + nx, ay - ey + ny);
    path.lineTo(bx + ex + nx, by + ey + ny);
    path.lineTo(bx + ex - nx, by + ey - ny);
    path.lineTo(ax - ex - nx, ay - ey - ny);
    path.closePath();
  }
  levels.forEach((path, level) => {
    g.fillStyle = `rgba(10,8,14,${(level * DARKEST) / NIV_PNEU})`;
    g.fill(path);
  });
}
