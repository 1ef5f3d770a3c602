// The road cut at its centreline points.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import type { Quad } from '../geometry.ts';
import { caixa } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Road, RoadSegment } from './analysis.ts';

/** Curvatures (1/m) above which a bend has kerbs and run-off. */
const SHARP = { inside: 1 / 150, outside: 1 / 85, gravel: 1 / 58, asphalt: 1 / 210 };

/** The ground point `u` metres left of the road's middle, `s` metres into the lap. */
export function groundAt(tr: Track, s: number, u: number): GroundPoint {
  const { x, z } = tr.pointAt(s, u);
  return { x, z };
}

export function pointAcross({ pts, tan }: Track): (i: number, u: number) => GroundPoint {
  return (i, u) => {
    const p = pts[i]!;
    const t = tan[i]!;
    // Moves along the tangent turned by a quarter, so `u` is in metres only while `tan` holds unit
    // vectors. A tangent of x 1, z 0 with `u` = 2 shifts the point by 2 in z.
    return { x: p.x - t.z * u, z: p.z + t.x * u };
  };
}

export function roadSegments(scene: Pick<Site, 'tr' | 'pista0' | 'relevo'> & Pick<Road, 'curv' | 'ponto'>): RoadSegment[] {
  const { tr, pista0, curv, ponto } = scene;
  const outer = tr.halfWidth + 6;
  // Corners 0 and 2 are diagonal, right at `i` and left at `j`, so the midpoint between them gives
  // `cx` and `cz`.
  const across = (i: number, j: number, u: number): Quad => [ponto(i, -u), ponto(j, -u), ponto(j, u), ponto(i, u)];
  return Array.from({ length: tr.n }, (_, i) => {
    const j = (i + 1) % tr.n;
    const ac = Math.abs(curv[i]!);
    const asf = across(i, j, pista0.asfalto);
    // A radius of 100 m gives `ac` = 0.01, above 1/150 and 1/210 but below 1/85 and 1/58: a kerb
    // inside, none outside, asphalt run-off. Gravel is tested first because its bends pass the
    // asphalt limit too.
    return {
      i,
      j,
      ac,
      dentro: curv[i]! > 0 ? 1 : -1,
      d0: tr.dist[i]!,
      asf,
      cx: (asf[0].x + asf[2].x) / 2,
      cz: (asf[0].z + asf[2].z) / 2,
      caixa: caixa(scene, across(i, j, outer), 4),
      zebraDentro: ac > SHARP.inside,
      zebraFora: ac > SHARP.outside,
      escape: ac > SHARP.gravel ? 'brita' : ac > SHARP.asphalt ? 'asfalto' : null,
    };
  });
}
