// Ad boards as awnings that lean over the track, with the face that the scenery paints.

import { surface } from '../../../baked.ts';
import type { Board, Scenery } from '../../../scenery.ts';
import type { Context, GroundPoint } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill, quad } from '../batch.ts';
import { cam, paraCamera, perto, PERTO, prof, tela } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { emPerspectiva, type Placed } from '../warp.ts';
import { mundo } from '../world.ts';

const REACH = 340;
/** Radians of the arc, and the strips that it is made of. */
const TOLDO_ANG = 0.9;
const FLAT = 1e-3;
const TOLDO_N = 7;
/** Pixels that one of them has at least. */
const STRIP = 12;
const PIER_HEIGHT = 0.35;
/** Metres before a board from where it has to be seen well; the sine of the angle under which it isn't; metres from the ground to its lower edge. */
const COMING = 25;
const EDGE_ON = 0.3;
const OVER_WALL = 1.2;
/** Pixels across a face, and how often it is painted before it counts as finished: a logo may still be on its way. */
const FACE_W = 512;
const PAINTINGS = 5;

interface Face {
  canvas: HTMLCanvasElement;
  sponsored: boolean;
  painted: number;
}

/** Unit vectors along a board and towards those who see it. */
interface Stance {
  ex: number;
  ez: number;
  nx: number;
  nz: number;
}

/** Kept as long as the board. */
const faces = new WeakMap<Board, Face>();
const stances = new WeakMap<Board, Stance>();

export function placas(list: ViewItem[], cena: Scenery): void {
  for (const board of cena.anuncios) {
    const { cx: x, cz: z, w } = board;
    if (board._ok === false || !perto(x, z, REACH, w / 2 + 3)) continue;
    const d = prof(x, z);
    if (d > 2) list.push({ d, k: Kind.board, x, z, paint: (g) => desenhaPlaca(g, cena, board) });
  }
}

/** Where a board stands in these views. Its face is the side that drivers come from; one that they would see edge on stands along the road. */
export function stance(board: Board): Stance {
  let known = stances.get(board);
  if (!known) {
    const { cx, cz } = board;
    const { track } = mundo;
    const { s, tan } = track.project(cx, cz);
    const from = track.pointAt(s - COMING);
    const [dx, dz] = [from.x - cx, from.z - cz];
    const shown = (x: number, z: number): number => (dz * x - dx * z) / Math.hypot(dx, dz);
    let [ex, ez] = [board.ex, board.ez];
    if (Math.abs(shown(ex, ez)) < Math.min(EDGE_ON, Math.abs(shown(tan.x, tan.z)))) [ex, ez] = [tan.x, tan.z];
    const side = shown(ex, ez) > 0 ? 1 : -1;
    stances.set(board, (known = { ex, ez, nx: -ez * side, nz: ex * side }));
  }
  return known;
}

/** Heights of a face as it stands on the road's side: no wall hides its lower edge. */
export function heights({ y0, y1 }: Board): readonly [low: number, high: number] {
  const low = Math.max(y0, OVER_WALL);
  return [low, low + Math.max(0.3, y1 - y0)];
}

/** Metres before a board from which nothing hides it. */
const IN_SIGHT = [4, 12, 20, 28, 36, 44];

/** Marks the centreline points, left and right, beside which a fence would hide a board from who comes along. */
export function besideBoards(boards: readonly Board[]): Record<1 | -1, Uint8Array> {
  const { track, v, n } = mundo;
  const beside = { 1: new Uint8Array(n), [-1]: new Uint8Array(n) };
  const near = 1 + track.length / n;
  for (const board of boards) {
    if (board._ok === false) continue;
    const { cx, cz, w } = board;
    const { ex, ez } = stance(board);
    const { s } = track.project(cx, cz);
    const [first, last] = [track.pointAt(s - 60).i, track.pointAt(s + 40).i];
    const ends = [-0.55, 0, 0.55].map((share) => [cx + ex * w * share, cz + ez * w * share] as const);
    for (const before of IN_SIGHT) {
      const { x, z } = track.pointAt(s - before);
      for (let i = first; i !== last; i = (i + 1) % n) {
        const p = v[i]!;
        for (const side of [1, -1] as const) {
          const out = side * ((side > 0 ? track.wallPos : track.wallNeg)?.[i] ?? track.halfWidth);
          const [wx, wz] = [p.x + p.nx * out - x, p.z + p.nz * out - z];
          if (ends.some(([bx, bz]) => isOnWay(wx, wz, bx - x, bz - z, near))) beside[side][i] = 1;
        }
      }
    }
  }
  return beside;
}

/** Whether a point lies within `near` metres of the line from here to another. */
function isOnWay(px: number, pz: number, bx: number, bz: number, near: number): boolean {
  const length = Math.hypot(bx, bz);
  const along = (px * bx + pz * bz) / length;
  return along > 0 && along < length && Math.abs(px * bz - pz * bx) / length < near;
}

function facePlaca(cena: Scenery, board: Board): HTMLCanvasElement {
  const sponsored = board.patro !== undefined && cena.artePatro(board.patro) !== null;
  let face = faces.get(board);
  if (face?.sponsored !== sponsored) {
    face = { canvas: surface(1, 1), sponsored, painted: 0 };
    faces.set(board, face);
  }
  if (face.painted < PAINTINGS) {
    face.painted += 1;
    const h = Math.max(24, Math.round((FACE_W * Math.max(0.5, board.y1 - board.y0)) / board.w));
    // A new one each time: smaller copies of the last one are kept.
    face.canvas = surface(FACE_W, h);
    const at = (x: number, y: number) => ({ x, y });
    cena.pintaFace(face.canvas.getContext('2d')!, board, at(0, h), at(FACE_W, h), at(FACE_W, 0), at(0, 0), 0.001);
  }
  return face.canvas;
}

function paintPier(g: Context, pier: readonly GroundPoint[]): void {
  const corners = pier.map(({ x, z }) => [x, z] as const);
  for (const [i, a] of corners.entries()) quad(g, a, corners[(i + 1) % 4]!, 0, PIER_HEIGHT, '#5e5a50');
  for (const [x, z] of corners) corner(x, PIER_HEIGHT, z);
  fill(g, '#a39c8b');
}

function desenhaPlaca(g: Context, cena: Scenery, board: Board): void {
  const { cx, cz, w } = board;
  const { ex, ez, nx, nz } = stance(board);
  const [y0, y1] = heights(board);
  let [ax, az, bx, bz] = [cx - (ex * w) / 2, cz - (ez * w) / 2, cx + (ex * w) / 2, cz + (ez * w) / 2];
  const [left, right] = [paraCamera(ax, y0, az), paraCamera(bx, y0, bz)];
  if (left[1] > PERTO && right[1] > PERTO && tela(right)[0] < tela(left)[0]) [ax, az, bx, bz] = [bx, bz, ax, az];
  const [ux, uz] = [(bx - ax) / w, (bz - az) / w];

  if (board.pier) paintPier(g, board.pier);
  const post = 0.03 * w;
  quad(g, [ax, az], [ax + ux * post, az + uz * post], 0, y0, '#3a3d42');
  quad(g, [bx - ux * post, bz - uz * post], [bx, bz], 0, y0, '#3a3d42');

  const h = y1 - y0;
  const bend = board.flat ? FLAT : TOLDO_ANG;
  const R0 = h / bend;
  // One strip has no seams, and far off nobody sees the bend.
  const strips = board.flat ? 1 : Math.min(TOLDO_N, Math.ceil((cam.F * h) / Math.max(1, prof(cx, cz)) / STRIP));
  const arc = Array.from({ length: strips + 1 }, (_, k) => {
    const th = (bend * k) / strips;
    return { y: y0 + R0 * Math.sin(th), out: R0 * (1 - Math.cos(th)) };
  });
  const fromTrack = (cam.x - cx) * nx + (cam.z - cz) * nz > 0;
  const face = fromTrack ? facePlaca(cena, board) : null;
  const row = (face?.height ?? 0) / strips;
  const parts = arc.slice(1).map((high, k): Placed => {
    const low = arc[k]!;
    const [ox, oz] = [nx * low.out, nz * low.out];
    const lean = high.out - low.out;
    const top = row * (strips - 1 - k);
    return [ax + ox, az + oz, bx + ox, bz + oz, low.y, high.y, nx * lean, nz * lean, top, top + row];
  });
  const strip = (k: number, px: number, pz: number, qx: number, qz: number, color: string): void => {
    const [low, high] = [arc[k]!, arc[k + 1]!];
    corner(px + nx * low.out, low.y, pz + nz * low.out);
    corner(qx + nx * low.out, low.y, qz + nz * low.out);
    corner(qx + nx * high.out, high.y, qz + nz * high.out);
    corner(px + nx * high.out, high.y, pz + nz * high.out);
    fill(g, color);
  };
  if (face) emPerspectiva(g, face, ...parts);
  abreLote(g);
  if (!face) {
    // The back in one piece, and every other strip over it: between neighbours the sky would shine through.
    for (let k = 0; k < strips; k++) strip(k, ax, az, bx, bz, '#30333a');
    for (let k = 1; k < strips; k += 2) strip(k, ax, az, bx, bz, '#2a2d33');
  }
  for (let k = 0; k < strips; k++) {
    strip(k, ax, az, ax + ux * 0.12, az + uz * 0.12, '#22252a');
    strip(k, bx - ux * 0.12, bz - uz * 0.12, bx, bz, '#22252a');
  }
  fechaLote();
  const { y, out } = arc[strips]!;
  corner(ax + nx * out, y, az + nz * out);
  corner(bx + nx * out, y, bz + nz * out);
  corner(bx + nx * (out + 0.18), y - 0.06, bz + nz * (out + 0.18));
  corner(ax + nx * (out + 0.18), y - 0.06, az + nz * (out + 0.18));
  fill(g, '#9aa0a8');
}
