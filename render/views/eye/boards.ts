// Ad boards as awnings that lean over the track, with the face that the scenery paints.

import { surface } from '../../baked.ts';
import type { Board, Scenery } from '../../scenery.ts';
import type { Context } from '../../view.ts';
import { corner, fill, quad } from './batch.ts';
import { cam, paraCamera, perto, PERTO, prof, tela } from './camera.ts';
import { Kind, type ViewItem } from './items.ts';
import { emPerspectiva } from './warp.ts';
import { mundo } from './world.ts';

const REACH = 340;
/** Radians of the arc, and the strips that it is made of. */
const TOLDO_ANG = 0.9;
const TOLDO_N = 7;
/** Pixels across a face, and how often it is painted before it counts as finished: a logo may still be on its way. */
const FACE_W = 512;
/**
 * Counts draws of the face, not seconds: a board out of sight or seen from behind uses up none of
 * them.
 */
const PAINTINGS = 5;

interface Face {
  canvas: HTMLCanvasElement;
  sponsored: boolean;
  painted: number;
}

/** Kept as long as the board: its face, and the unit vector from it to the track. */
const faces = new WeakMap<Board, Face>();
const normals = new WeakMap<Board, readonly [nx: number, nz: number]>();

export function placas(list: ViewItem[], cena: Scenery): void {
  for (const board of cena.anuncios) {
    const { cx: x, cz: z, w } = board;
    // Half the width plus 3 m is the margin, so a board whose middle is just outside the picture
    // is still listed.
    if (board._ok === false || !perto(x, z, REACH, w / 2 + 3)) continue;
    const d = prof(x, z);
    if (d > 2) list.push({ d, k: Kind.board, x, z, paint: (g) => desenhaPlaca(g, cena, board) });
  }
}

/**
 * Tries a point at a right angle to the board; if that lies farther from the track's line than the
 * board does, the normal is flipped. With ex = 1, ez = 0 the trial is (cx, cz + 1), and if it is
 * farther out the normal points to -z. The result is kept, so the track is projected onto only
 * once for each board.
 */
function normalPlaca(board: Board): readonly [number, number] {
  let normal = normals.get(board);
  if (!normal) {
    const { cx, cz, ex, ez } = board;
    const { track } = mundo;
    const off = Math.abs(track.project(cx, cz).u);
    const side = Math.abs(track.project(cx - ez, cz + ex).u) > off ? -1 : 1;
    normals.set(board, (normal = [-ez * side, ex * side]));
  }
  return normal;
}

function facePlaca(cena: Scenery, board: Board): HTMLCanvasElement {
  const sponsored = board.patro !== undefined && cena.artePatro(board.patro) !== null;
  let face = faces.get(board);
  // Also true when there is no face yet. When a sponsor's art turns up or goes, the count starts
  // again on the same canvas.
  if (face?.sponsored !== sponsored) {
    face = { canvas: face?.canvas ?? surface(1, 1), sponsored, painted: 0 };
    faces.set(board, face);
  }
  if (face.painted < PAINTINGS) {
    face.painted += 1;
    const h = Math.max(24, Math.round((FACE_W * Math.max(0.5, board.y1 - board.y0)) / board.w));
    // Setting the size wipes the canvas, so each painting starts from blank. A board 8 m wide and
    // 1 m high gets 512 by 64 pixels.
    Object.assign(face.canvas, { width: FACE_W, height: h });
    const at = (x: number, y: number) => ({ x, y });
    cena.pintaFace(face.canvas.getContext('2d')!, board, at(0, h), at(FACE_W, h), at(FACE_W, 0), at(0, 0), 0.001);
  }
  return face.canvas;
}

function desenhaPlaca(g: Context, cena: Scenery, board: Board): void {
  const { cx, cz, ex, ez, w, y0, y1 } = board;
  const [nx, nz] = normalPlaca(board);
  let [ax, az, bx, bz] = [cx - (ex * w) / 2, cz - (ez * w) / 2, cx + (ex * w) / 2, cz + (ez * w) / 2];
  const [left, right] = [paraCamera(ax, y0, az), paraCamera(bx, y0, bz)];
  // From here on, a is the left end on the screen, or the lettering would run backwards. An end
  // too close to the camera has no usable column, so the order then stays.
  if (left[1] > PERTO && right[1] > PERTO && tela(right)[0] < tela(left)[0]) [ax, az, bx, bz] = [bx, bz, ax, az];
  const [ux, uz] = [(bx - ax) / w, (bz - az) / w];

  const post = 0.03 * w;
  quad(g, [ax, az], [ax + ux * post, az + uz * post], 0, y0, '#3a3d42');
  quad(g, [bx - ux * post, bz - uz * post], [bx, bz], 0, y0, '#3a3d42');

  const h = Math.max(0.3, y1 - y0);
  // The arc is as long as the board is high, so equal strips of the picture cover equal lengths of
  // it. For h = 0.9 the radius is 1: the top ends 0.78 m above y0 and 0.38 m out towards the
  // track.
  const R0 = h / TOLDO_ANG;
  const arc = Array.from({ length: TOLDO_N + 1 }, (_, k) => {
    const th = (TOLDO_ANG * k) / TOLDO_N;
    return { y: y0 + R0 * Math.sin(th), out: R0 * (1 - Math.cos(th)) };
  });
  const fromTrack = (cam.x - cx) * nx + (cam.z - cz) * nz > 0;
  const face = fromTrack ? facePlaca(cena, board) : null;
  for (let k = 0; k < TOLDO_N; k++) {
    const low = arc[k]!;
    const high = arc[k + 1]!;
    const lean = high.out - low.out;
    const [ox, oz] = [nx * low.out, nz * low.out];
    if (face) {
      const row = face.height / TOLDO_N;
      // Picture rows count from the top but strips from the bottom, so strip 0 takes the last of
      // the seven.
      const top = row * (TOLDO_N - 1 - k);
      emPerspectiva(g, face, ax + ox, az + oz, bx + ox, bz + oz, low.y, high.y, nx * lean, nz * lean, top, top + row);
    } else strip(ax, az, bx, bz, k % 2 ? '#2a2d33' : '#30333a');
    strip(ax, az, ax + ux * 0.12, az + uz * 0.12, '#22252a');
    strip(bx - ux * 0.12, bz - uz * 0.12, bx, bz, '#22252a');

    function strip(px: number, pz: number, qx: number, qz: number, color: string): void {
      corner(px + ox, low.y, pz + oz);
      corner(qx + ox, low.y, qz + oz);
      corner(qx + nx * high.out, high.y, qz + nz * high.out);
      corner(px + nx * high.out, high.y, pz + nz * high.out);
      fill(g, color);
    }
  }
  const { y, out } = arc[TOLDO_N]!;
  corner(ax + nx * out, y, az + nz * out);
  corner(bx + nx * out, y, bz + nz * out);
  corner(bx + nx * (out + 0.18), y - 0.06, bz + nz * (out + 0.18));
  corner(ax + nx * (out + 0.18), y - 0.06, az + nz * (out + 0.18));
  fill(g, '#9aa0a8');
}
