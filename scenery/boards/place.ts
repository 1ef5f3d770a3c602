// Where the boards stand: text boards on the wall, ad boards in the open ground behind it.

import { ISO_H, ISO_Y } from '../../render/projection.ts';
import type { GroundPoint } from '../../render/view.ts';
import { caixa, cross, isFar, uv, type ScreenBox } from '../plane.ts';
import { Rnd } from '../random.ts';
import { FreeGround } from '../free-ground.ts';
import { laidOutFor, type Site } from '../site.ts';
import type { Road } from '../track/analysis.ts';
import { folgaEixo } from '../track/axis.ts';
import { groundAt } from '../track/segments.ts';
import type { SceneTree, TreeShadow } from '../trees/place.ts';
import { moveOut, type StandingBoard } from './move-out.ts';
import { boardRect, circuitBoards, ends, runsAcross, type BoardPlace } from './plan.ts';

export interface TextBoard {
  p: [GroundPoint, GroundPoint];
  texto: string;
  cor: string;
  /** White text on the colour instead of the colour on a light face. */
  inv: boolean;
  caixa: ScreenBox;
  /** Whether it may be shown. */
  _ok: boolean;
}

export interface AdBoard extends StandingBoard {
  a: GroundPoint;
  b: GroundPoint;
  caixa: ScreenBox;
  /** The pier on which it stands in water. */
  pier: GroundPoint[] | null;
  /** Address of a sponsor's picture. */
  patro?: string;
  previa?: boolean;
}

/** Metres: from one text board to the next, their length, how far inside the wall they stand. */
const SLOT = 46;
const TEXT_BOARD = 9;
const ON_WALL = 0.35;
/** Metres that a board may stand inside the wall's line before it is in the way. */
const INSIDE = 0.6;

export function placeTextBoards(scene: Site & Pick<Road, 'temPit' | 'bordas'>): TextBoard[] {
  const { tr, temPit, d, def } = scene;
  const texts = [
    ...(def.billboards ?? []),
    d.placa ?? { text: 'INTERLAGOS', color: '#1F9D4A' },
    { text: 'TEAM ZERO', color: '#FFC53D' },
    { text: 'ZINKO VIREZ OVIV', color: '#FF2BD1' },
  ];
  const rnd = new Rnd(5150);
  const boards: TextBoard[] = [];
  for (let slot = 0, s = 20; s < tr.length - 20; slot++, s += SLOT) {
    if (rnd.next() < 0.35) continue;
    const i = Math.round((s / tr.length) * tr.n) % tr.n;
    const side = isFar(tr.tan[i]!, 1) ? 1 : -1;
    if (temPit[i] === side) continue;
    const { text, color } = texts[slot % texts.length]!;
    const at = (along: number): GroundPoint => groundAt(tr, along, side * (tr.halfWidth - ON_WALL));
    const p: TextBoard['p'] = [at(s), at(s + TEXT_BOARD)];
    boards.push({ p, texto: text, cor: color, inv: rnd.next() < 0.5, caixa: caixa(scene, p, 2), _ok: textFits(scene, p) });
  }
  return boards;
}

/** Where the guard-rail comes closer to the road, no board fits on it. Where it runs up the screen, a board would be a sliver. */
function textFits(scene: Pick<Site, 'tr' | 'relevo'> & Pick<Road, 'bordas'>, p: TextBoard['p']): boolean {
  const { tr, bordas } = scene;
  const [a, b] = [uv(scene, p[0].x, p[0].z), uv(scene, p[1].x, p[1].z)];
  if (!runsAcross(b.u - a.u, b.v - a.v)) return false;
  if (!p.every(({ x, z }) => folgaEixo(tr, x, z) >= tr.halfWidth - INSIDE)) return false;
  if (!bordas) return true;
  const side = tr.project(p[0].x, p[0].z).u > 0 ? 1 : -1;
  return p.every(({ x, z }) => bordas.tLongeEm(side, tr.project(x, z).s) >= tr.halfWidth - 0.1);
}

export function placeAdBoards(scene: Pick<Site, 'tr' | 'd' | 'relevo' | 'shared'>): AdBoard[] {
  const { tr, boards } = circuitBoards(laidOutFor(scene.tr), scene.shared, globalThis.ZNK_LOJA === true);
  const water = new FreeGround(tr, scene.d.agua);
  return moveOut(boards, tr, scene).map((place) => {
    const [a, b] = ends(place);
    const wet = !(water.isOpen(a) && water.isOpen(b));
    return { ...place, a, b, caixa: caixa(scene, [a, b], 12), pier: wet ? pierOf(place) : null };
  });
}

/** Metres that a pier reaches beyond its board. */
const PIER = 1.6;

function pierOf({ cx, cz, w, ex, ez }: BoardPlace): GroundPoint[] {
  const long = w / 2 + PIER;
  const corner = (along: number, across: number): GroundPoint => ({ x: cx + ex * along - ez * across, z: cz + ez * along + ex * across });
  return [corner(-long, -PIER), corner(long, -PIER), corner(long, PIER), corner(-long, PIER)];
}

interface Boarded {
  anuncios: readonly AdBoard[];
  arvores: SceneTree[];
  sombrasArv: TreeShadow[];
}

/** Takes out the trees that would hide a board, and their shadows. */
export function clearTreesOfBoards({ anuncios, arvores, sombrasArv }: Boarded): Pick<Boarded, 'arvores' | 'sombrasArv'> {
  const boards = anuncios.map(boardRect);
  const stays = arvores.map(({ x, z, e = 1 }) => {
    const u = z - x;
    const v = (x + z) * ISO_Y;
    const tree = { u0: u - 3.4 * e, u1: u + 3.4 * e, v0: v - ISO_H * 10 * e, v1: v + 0.5 };
    return !boards.some((board) => cross(tree, board));
  });
  return { arvores: arvores.filter((_, i) => stays[i]), sombrasArv: sombrasArv.filter((_, i) => stays[i]) };
}
