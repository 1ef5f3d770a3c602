// Smooth outlines of the road, its run-off, its edge lines and its kerbs.

import type { Site } from '../site.ts';
import type { Road } from './analysis.ts';
import { KERB_BLOCK, KERB_COLORS } from './kerbs.ts';
import { shapeRunOff } from './run-off.ts';

/** Width of the white line at the edge of the asphalt. */
export const EDGE_LINE = 0.32;
/** Metres that a kerb reaches onto the asphalt. */
export const KERB_OVERLAP = 0.15;

/** Replaces the straight pieces of the road by smooth ones; without the track edges they stay. */
export function smoothEdges(scene: Site & Pick<Road, 'faixas' | 'zOn'>): Partial<Pick<Road, 'bordas' | 'zBlocos'>> {
  const { tr, pista0, faixas, zOn } = scene;
  const { asfalto, zebra } = pista0;
  const edges = globalThis.ZNK_BORDAS?.criar(tr, { HW: tr.halfWidth });
  if (!edges) return {};

  for (const f of faixas) {
    const s1 = tr.dist[f.i + 1]!;
    f.asf = edges.faixa(f.d0, s1, -asfalto, asfalto, 1.5);
    f.borda = {};
    for (const side of [-1, 1] as const) {
      if (!zOn[side][f.i]) f.borda[side] = edges.faixa(f.d0, s1, side * (asfalto - EDGE_LINE), side * asfalto, 1.5);
    }
  }

  shapeRunOff(scene, edges);

  const zBlocos: Road['zBlocos'] = faixas.map(() => null);
  for (const { p, cor, s0, s1, lado } of edges.zebras(zOn, asfalto - KERB_OVERLAP, asfalto + zebra, KERB_BLOCK, KERB_COLORS)) {
    (zBlocos[edges.trecho(edges.wrap((s0 + s1) / 2))] ??= []).push({ p, cor, s0, s1, l: lado });
  }
  return { bordas: edges, zBlocos };
}
