// The paint on a road: kerbs and edge lines, with the dirt on them.

import { roughen } from '../../render/grain.ts';
import type { Context, GroundPoint } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { KerbStripe } from './analysis.ts';
import { EDGE_LINE, KERB_OVERLAP } from './edges.ts';
import { across, fillAll, LIFT, type RoadView, type Segments } from './fill.ts';
import { KERB_COLORS } from './kerbs.ts';

/** Share of gravel's roughness. */
const GRIME = 0.35;

export function paintKerbsAndLines(scene: RoadView, g: Context, visible: Segments): void {
  const stripes = visible.flatMap((f) => scene.zBlocos[f.i] ?? []);
  const outlines = stripes.map((stripe) => kerbOutline(scene, stripe));
  const lines = edgeLines(scene, visible);
  // White under all blocks, then the red ones: no ground shows between them, and every tile has the same edges.
  const [red, white] = KERB_COLORS;
  g.fillStyle = white;
  fillAll(scene, g, outlines, LIFT.paint);
  g.fillStyle = red;
  fillAll(scene, g, outlines.filter((_, k) => stripes[k]!.cor === red), LIFT.paint);
  g.fillStyle = '#EDEDE8';
  fillAll(scene, g, lines, LIFT.paint);
  roughen(scene.R, g, GRIME, () => fillAll(scene, g, [...outlines, ...lines], LIFT.paint));

  strokeEdge(scene, g, outlines, 'inner', 'rgba(255,255,255,0.35)');
  strokeEdge(scene, g, outlines, 'outer', 'rgba(20,10,10,0.40)');
}

function kerbOutline({ tr, pista0 }: RoadView, { p, s0, s1, l }: KerbStripe): GroundPoint[] {
  if (p) return p;
  const inner = l * (pista0.asfalto - KERB_OVERLAP);
  const outer = l * (pista0.asfalto + pista0.zebra);
  return [tr.pointAt(s0, inner), tr.pointAt(s1, inner), tr.pointAt(s1, outer), tr.pointAt(s0, outer)];
}

function edgeLines(scene: RoadView, visible: Segments): GroundPoint[][] {
  const { asfalto } = scene.pista0;
  return visible.flatMap((f) =>
    ([-1, 1] as const)
      .filter((side) => !scene.zOn[side][f.i])
      .map((side) => f.borda?.[side] ?? across(scene, f, side * (asfalto - EDGE_LINE), side * asfalto)),
  );
}

/** One long edge of every kerb block: light where it rises from the asphalt, dark where it drops to the grass. */
function strokeEdge({ R }: Surface, g: Context, outlines: readonly GroundPoint[][], edge: 'inner' | 'outer', color: string): void {
  g.strokeStyle = color;
  g.lineWidth = Math.max(1, 0.08 * R.ppm);
  g.beginPath();
  for (const outline of outlines) {
    const half = outline.length / 2;
    const points = edge === 'inner' ? outline.slice(0, half) : outline.slice(half);
    points.forEach((p, k) => {
      const at = R.toScreen(p.x, LIFT.paint, p.z);
      if (k === 0) g.moveTo(at.x, at.y);
      else g.lineTo(at.x, at.y);
    });
  }
  g.stroke();
}
