// Finds open ground for the ad boards. Nothing but the circuit decides, so a server that knows it gets the same boards.

import { limpa } from '../../content/clearance/clearance.ts';
import type { TrackDef } from '../../content/tracks.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import type { GroundPoint } from '../../render/view.ts';
import { FreeGround } from '../free-ground.ts';
import { Track } from '../../sim/track.ts';
import { pitSide } from '../track/pit-side.ts';
import { groundPoints } from '../geometry.ts';
import { cross, type ScreenBox } from '../plane.ts';
import type { SceneDef } from '../../content/circuits/scene.ts';
import { brandRotation, type AdBrand } from './brands.ts';

export interface BoardSite {
  tr: Track;
  /** Cleared off the road. */
  d: Pick<SceneDef, 'predios' | 'arquibancadas' | 'agua'>;
  /** For each centreline point the side of the pit lane, 0 without one. */
  temPit: ArrayLike<number>;
  /** Whether the boards are those of the store build. */
  store: boolean;
}

export interface BoardPlace {
  cx: number;
  cz: number;
  w: number;
  /** Unit vector along the board. */
  ex: number;
  ez: number;
  /** Heights of the face's lower and upper edge. */
  y0: number;
  y1: number;
  /** At the fence, on legs, or high on posts. */
  tipo: 'M' | 'L' | 'XL';
  m: AdBrand;
}

export const BOARDS = 30;
const TIPOS = ['M', 'L', 'M', 'XL', 'M', 'L'] as const;
/** Metres. `turn` moves on in the brands' rotation, so that neighbours differ. */
const DIM = {
  M: { w: 8, y0: 0.4, y1: 3.1, turn: 0, wide: 1, out: 0 },
  L: { w: 12, y0: 0.6, y1: 4.6, turn: 1, wide: 1.3, out: 0 },
  XL: { w: 15, y0: 2.5, y1: 7.5, turn: 2, wide: 1.3, out: 1 },
} as const;
/** Metres along the lap and beyond the wall, in the order tried. */
const DESL = [0, 5, -5, 10, -10, 16, -16, 24, -24, 34, -34, 46, -46] as const;
const DOFF = [1.5, 2.5, 3.5, 4.5, 6, 8, 10, 12] as const;
/** A board along the fence needs a bend of at least this radius. */
const BEND = 22;
/** Metres between two boards, and from a board to the wall. */
const GAP = 7;
const OFF_ROAD = 0.8;
/** Metres before a board from where it is seen, and between the places on the way that are looked at. */
const COMING = 20;
const STEP = 2;
/** Ground offset, in x and in z, of what a point one metre up hides. */
const HIDES = ISO_H / ISO_Y / 2;

const FACING = { x: Math.SQRT1_2, z: -Math.SQRT1_2 } as const;

/** The boards of a circuit as advertisers know them, whoever races there; `scene` is turned with its circuit. */
export function circuitBoards(def: TrackDef, scene: SceneDef, store: boolean): { tr: Track; boards: BoardPlace[] } {
  const tr = new Track(def);
  const d = limpa(tr, scene);
  return { tr, boards: planAdBoards({ tr, d, temPit: pitSide({ tr, d }), store }) };
}

export function planAdBoards({ tr, d, temPit, store }: BoardSite): BoardPlace[] {
  const room = new BoardRoom(tr, d);
  const { marcas, ordem, featured } = brandRotation(store);
  const brand = (key: string): AdBrand => marcas.find(({ k }) => k === key)!;
  const placed: BoardPlace[] = [];
  let featuredStands = false;

  for (let k = 0; k < BOARDS; k++) {
    const tipo = TIPOS[k % TIPOS.length]!;
    const m = brand(ordem[(k + DIM[tipo].turn) % ordem.length]!);
    const first = (k + (tipo === 'XL' && !featuredStands ? 1 : 0)) % 2 === 1 ? 1 : -1;
    const sites = DESL.flatMap((shift) => [first, -first].map((side) => ({ s: ((k + 0.5) / BOARDS) * tr.length + shift, side })));
    const candidates = sites
      .filter(({ s, side }) => sideIsOpen(tr, temPit, s, side, tipo))
      .flatMap(({ s, side }) => DOFF.map((out) => () => boardAt(tr, s, side, out, tipo, m)));
    const board = firstFit(candidates, (one) => room.takes(one, placed) && room.suits(one)) ?? firstFit(candidates, (one) => room.takes(one, placed));
    if (!board) continue;
    if (tipo === 'XL' && !featuredStands && board.w > DIM.XL.w) {
      featuredStands = true;
      board.m = brand(featured);
    }
    placed.push(board);
  }
  return store ? placed : acrossTheTrack(tr, room, placed, featured);
}

function firstFit(candidates: readonly (() => BoardPlace)[], fits: (board: BoardPlace) => boolean): BoardPlace | null {
  for (const make of candidates) {
    const board = make();
    if (fits(board)) return board;
  }
  return null;
}

/** Moves the first big board of the featured brand to the other side. */
function acrossTheTrack(tr: Track, room: BoardRoom, placed: BoardPlace[], featured: string): BoardPlace[] {
  const index = placed.findIndex(({ m, tipo }) => m.k === featured && tipo === 'XL');
  if (index < 0) return placed;
  const { cx, cz, m } = placed[index]!;
  const { s } = tr.project(cx, cz);
  const { x, z, tan } = tr.pointAt(s);
  const side = (cz - z) * tan.x - (cx - x) * tan.z > 0 ? -1 : 1;
  const others = placed.filter((_, i) => i !== index);
  const candidates = [...DESL, ...DESL.map((shift) => 2.2 * shift)].flatMap((shift) =>
    DOFF.map((out) => () => boardAt(tr, s + shift, side, out, 'XL', m)),
  );
  const board = firstFit(candidates, (one) => room.takes(one, others)) ?? firstFit(candidates, (one) => room.takes(one, others, { clear: false }));
  return board ? placed.map((one, i) => (i === index ? board : one)) : placed;
}

export function boardAt(tr: Track, s: number, side: number, out: number, tipo: BoardPlace['tipo'], m: AdBrand): BoardPlace {
  const { w, y0, y1, wide, out: further } = DIM[tipo];
  const { x, z, tan } = tr.pointAt(s, side * (tr.halfWidth + out + further));
  // Along the fence where that can be read; elsewhere the board turns to the viewer.
  const along = runsAcross(tan.z - tan.x, (tan.x + tan.z) * ISO_Y);
  const axis = along ? tan : FACING;
  return { cx: x, cz: z, w: along ? w * wide : w, ex: axis.x, ez: axis.z, y0, y1, tipo, m };
}

/** Whether a direction of the screen plane leads across it rather than up or down: a board along it can be read. */
export function runsAcross(u: number, v: number): boolean {
  return Math.abs(v) <= 0.84 * Math.abs(u);
}

function sideIsOpen(tr: Track, temPit: ArrayLike<number>, s: number, side: number, tipo: BoardPlace['tipo']): boolean {
  const { n, length, curv } = tr;
  const lap = ((s % length) + length) % length;
  const i = Math.round((lap / length) * n) % n;
  if (temPit[i] === side) return false;
  if (tipo === 'XL') return true;
  for (let k = -6; k <= 6; k++) if (Math.abs(curv[(i + k + n) % n]!) > 1 / BEND) return false;
  return true;
}

/** What a board needs of its ground: no road, no building or stand before or behind it, and no other board close by. */
export class BoardRoom {
  private readonly ground: FreeGround;
  private readonly structures: readonly ScreenBox[];

  constructor(private readonly tr: Track, { predios, arquibancadas, agua }: BoardSite['d']) {
    this.ground = new FreeGround(tr, [...predios, ...arquibancadas, ...agua]);
    this.structures = [
      ...predios.map(({ p, h = 10 }) => flatRect(groundPoints(p), h, 1)),
      ...arquibancadas.map(({ p, h = 8 }) => flatRect(groundPoints(p), h, 1)),
    ];
  }

  takes(board: BoardPlace, others: readonly BoardPlace[], { clear = true, gap = GAP } = {}): boolean {
    const { cx, cz, w } = board;
    if (!others.every((other) => Math.hypot(other.cx - cx, other.cz - cz) >= (other.w + w) / 2 + gap)) return false;
    const rect = boardRect(board);
    return !(clear && this.structures.some((structure) => cross(rect, structure))) && this.isOffRoad(board);
  }

  /** What else is good for it: dry feet, and nothing built between it and those who come along. */
  suits(board: BoardPlace): boolean {
    const { tr } = this;
    const { x, z } = tr.pointAt(tr.project(board.cx, board.cz).s - COMING);
    return ends(board).every((foot) => {
      for (let t = 0; t < 1; t += STEP / COMING) {
        if (!this.ground.isOpen({ x: foot.x + (x - foot.x) * t, z: foot.z + (z - foot.z) * t })) return false;
      }
      return true;
    });
  }

  /** Neither the board's foot nor what its top hides may reach the road. */
  private isOffRoad({ cx, cz, w, ex, ez, y1 }: BoardPlace): boolean {
    for (let q = 0; q <= 6; q++) {
      const t = (q / 6 - 0.5) * w;
      for (const up of [0, HIDES * y1]) {
        if (this.ground.fromWall({ x: cx + ex * t - up, z: cz + ez * t - up }) < OFF_ROAD) return false;
      }
    }
    return true;
  }
}

export function ends({ cx, cz, w, ex, ez }: BoardPlace): [GroundPoint, GroundPoint] {
  const half = w / 2;
  return [{ x: cx - ex * half, z: cz - ez * half }, { x: cx + ex * half, z: cz + ez * half }];
}

export function boardRect(board: BoardPlace): ScreenBox {
  return flatRect(ends(board), board.y1, 0.8);
}

/** What a thing of height `h` covers on the screen where the ground is flat. */
export function flatRect(points: readonly GroundPoint[], h: number, margin: number): ScreenBox {
  const u = points.map(({ x, z }) => z - x);
  const v = points.map(({ x, z }) => (x + z) * ISO_Y);
  return {
    u0: Math.min(...u) - margin,
    u1: Math.max(...u) + margin,
    v0: Math.min(...v) - ISO_H * h - margin,
    v1: Math.max(...v) + margin,
  };
}
