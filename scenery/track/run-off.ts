// Run-off areas outside the bends. They open from the road's edge and close again, and gravel lies in a bed of old asphalt.

import type { TrackEdges } from '../../content/bordas.ts';
import type { GroundPoint } from '../../render/view.ts';
import { clamp, smoothstep } from '../../maths/numbers.ts';
import type { Site } from '../site.ts';
import type { Road, RoadSegment } from './analysis.ts';

/** Metres that it lies under the kerb, and stays short of the wall. */
export const RUN_OFF = { under: 0.05, wall: 0.6 };
/** Metres over which it opens and closes. */
const OPENS = 16;

export function shapeRunOff(scene: Site & Pick<Road, 'faixas' | 'zOn'>, edges: TrackEdges): void {
  const { tr, pista0, faixas, zOn } = scene;
  for (const side of [-1, 1] as const) {
    const outside = (f: RoadSegment): boolean => f.escape !== null && f.dentro !== side;
    const opening = openings(edges, faixas.map((f) => Number(outside(f))));
    const gravelOpening = openings(edges, faixas.map((f) => Number(outside(f) && f.escape === 'brita')));
    for (const f of faixas) {
      if (!outside(f)) continue;
      const inner = pista0.asfalto + (zOn[side][f.i] ? pista0.zebra : 0) - RUN_OFF.under;
      const outer = (s: number): number => {
        const limit = Math.min(tr.halfWidth, edges.tLongeEm(side, s)) - RUN_OFF.wall;
        return Math.max(inner, pista0.asfalto + (limit - pista0.asfalto) * opening(f.i, s));
      };
      const outline = (from: (s: number) => number): GroundPoint[] =>
        edges.faixa(f.d0, tr.dist[f.i + 1]!, (s) => side * from(s), (s) => side * outer(s), 1);
      const paved = outline(() => inner);
      if (f.escape === 'asfalto') {
        f.runOff = paved;
      } else {
        f.bed = paved;
        f.runOff = outline((s) => outer(s) + (inner - outer(s)) * gravelOpening(f.i, s));
      }
    }
  }
}

/** For each run of marked stretches how far it is open at a lap distance, 0 to 1. */
function openings(edges: TrackEdges, mask: readonly number[]): (i: number, s: number) => number {
  const n = mask.length;
  const runs = edges.trechosMascara(mask).map((run) => ({ ...run, ...edges.sTrecho(run) }));
  const runOf = new Map(runs.flatMap((run) => Array.from({ length: run.len }, (_, k) => [(run.i0 + k) % n, run] as const)));
  const lap = edges.sTrecho({ i0: 0, len: n }).s1;
  return (i, s) => {
    const run = runOf.get(i);
    if (!run) return 0;
    if (run.len === n) return 1;
    const along = i < run.i0 ? s + lap : s;
    // A short one stays narrow.
    const reach = Math.min(OPENS, (run.s1 - run.s0) / 2);
    return (reach / OPENS) * smoothstep(clamp(Math.min(along - run.s0, run.s1 - along) / reach, 0, 1));
  };
}
