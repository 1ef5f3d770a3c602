// Where guard-rails, fences and tyre stacks stand: on the lines from which the race builds its walls.

import type { EdgeLine, TrackEdges, TyreStack } from '../../content/bordas.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import type { GroundPoint } from '../../render/view.ts';
import { caixa, isFar, type ScreenBox } from '../plane.ts';
import type { Site } from '../site.ts';
import type { BySide, Road } from '../track/analysis.ts';
import { FENCE_TOP } from './looks.ts';

/** A straight piece of a barrier, and how far along its line it begins and ends. */
export interface BarrierPiece {
  a: GroundPoint;
  b: GroundPoint;
  d0: number;
  d1: number;
  /** Beyond the road as the camera sees it. */
  far: boolean;
  /** The pit lane runs here, behind a wall of its own. */
  pit: boolean;
  caixa: ScreenBox;
}

/** Neighbouring pieces that are tested together first: a tile meets few of a lap's thousand. */
interface PieceGroup {
  caixa: ScreenBox;
  pieces: BarrierPiece[];
}

export interface BarrierLine extends EdgeLine {
  groups: PieceGroup[];
}

const GROUP = 32;
/** Metres of the screen plane above the ground that any barrier stays below. */
const TALLEST = 8;
/** Metres: from the guard-rail to the fence behind it, between tyre stacks, from the rail to a stack. */
const FENCE = 3;
const TYRES = { spacing: 1.12, before: 0.6 };
/** 1/m: tyres stand outside bends with a radius under 70 m. */
export const HARD = 1 / 70;

/** None on street circuits, nor without the road's smooth edges. */
export interface BarrierLines {
  bTrilho: BySide<BarrierLine[]>;
  bCerca: BySide<BarrierLine[]>;
  bPneus: (TyreStack & { caixa: ScreenBox })[];
}

export function barrierLines(scene: Site & Pick<Road, 'faixas' | 'temPit'>, edges: TrackEdges): BarrierLines {
  const { tr, def, pista0, faixas, temPit } = scene;
  const options = {
    min: pista0.asfalto + pista0.zebra + (def.trilhoFolga ?? 2.5),
    ...(def.trilhoEspinho === undefined ? {} : { espinho: def.trilhoEspinho }),
  };
  const lines = (side: -1 | 1, u: number): BarrierLine[] =>
    edges.linha(side, u, options).linhas.map((line) => ({ ...line, groups: cut(scene, edges, line, side) }));
  const both = (u: number): BySide<BarrierLine[]> => ({ [-1]: lines(-1, u), 1: lines(1, u) });
  const bTrilho = both(tr.halfWidth);

  const bPneus = ([-1, 1] as const).flatMap((side) => {
    const outside = edges.suavizaMascara(faixas.map((f) => Number(f.dentro !== side && f.ac > HARD)), 6, 5);
    return edges
      .pneus(bTrilho[side], outside, TYRES.spacing, TYRES.before)
      .filter((stack) => temPit[edges.trecho(stack.s)] !== side)
      .map((stack) => ({ ...stack, caixa: caixa(scene, [stack], 2) }));
  });
  const bCerca = both(tr.halfWidth + FENCE);
  for (const group of [...bCerca[-1], ...bCerca[1]].flatMap((line) => line.groups)) {
    group.pieces = group.pieces.filter((piece) => piece.far && !hidesRoad(scene, edges, piece));
  }
  return { bTrilho, bCerca, bPneus };
}

/** Whether a fence here would stand before a road, as the camera sees it. */
function hidesRoad({ pista0 }: Pick<Site, 'pista0'>, edges: TrackEdges, { a }: BarrierPiece): boolean {
  return [0.5, 1].some((share) => {
    const up = (share * FENCE_TOP * ISO_H) / (2 * ISO_Y);
    return edges.dists(a.x - up, a.z - up, 0).min < pista0.asfalto + pista0.zebra;
  });
}

function cut(scene: Pick<Site, 'tr' | 'relevo'> & Pick<Road, 'temPit'>, edges: TrackEdges, { p, fechada, comp }: EdgeLine, side: -1 | 1): PieceGroup[] {
  const pieces = p.slice(fechada ? 0 : 1).map((_, k): BarrierPiece => {
    const a = p[k]!;
    const b = p[(k + 1) % p.length]!;
    const i = edges.trecho(edges.wrap(a.s));
    return {
      a,
      b,
      d0: a.d,
      d1: k + 1 < p.length ? b.d : comp,
      far: isFar(scene.tr.tan[i]!, side),
      pit: scene.temPit[i] === side,
      caixa: caixa(scene, [a, b], TALLEST),
    };
  });
  const groups: PieceGroup[] = [];
  for (let k = 0; k < pieces.length; k += GROUP) {
    const group = pieces.slice(k, k + GROUP);
    groups.push({ pieces: group, caixa: caixa(scene, group.flatMap(({ a, b }) => [a, b]), TALLEST) });
  }
  return groups;
}
