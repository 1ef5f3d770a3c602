// The boards of a ground tile: texts on the wall, then the ads with their legs. `dressing/board-feet.ts` paints what else holds
// them, before the fences.

import { shade } from '../../render/colors.ts';
import { poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { dentro, type ScreenBox, type Surface } from '../plane.ts';
import { onFace, pintaFace } from './face.ts';
import type { AdBoard, TextBoard } from './place.ts';

/** Shares of a text's size: the room between its letters, and the edge around them. */
const SPREAD = 0.1;
const EDGE = 0.13;
/** Width of the legs in metres. */
const LEGS = { M: 0, L: 0.22, XL: 0.5 } as const;

export interface BoardScene extends Surface {
  placas: readonly TextBoard[];
  anuncios: readonly AdBoard[];
}

export function paintBoards(scene: BoardScene, g: Context, j: ScreenBox): void {
  for (const board of scene.placas) {
    if (dentro(board.caixa, j) && board._ok) paintText(scene, g, board);
  }
  for (const board of scene.anuncios) {
    if (dentro(board.caixa, j) && board._ok) paintAd(scene, g, board);
  }
}

/** Metres from the water to a pier's planks. */
const PIER_HEIGHT = 0.35;

/** What boards stand on where there is water. */
export function paintPiers({ R, anuncios }: BoardScene, g: Context, window: ScreenBox): void {
  for (const { pier, caixa, _ok } of anuncios) {
    if (!pier || !_ok || !dentro(caixa, window)) continue;
    const [foot, head] = [0, PIER_HEIGHT].map((y) => pier.map(({ x, z }) => R.toScreen(x, y, z))) as [Point[], Point[]];
    g.fillStyle = '#5E5A50';
    for (const i of pier.keys()) poly(g, [foot[i]!, foot[(i + 1) % 4]!, head[(i + 1) % 4]!, head[i]!]);
    g.fillStyle = '#A39C8B';
    poly(g, head);
  }
}

/** The face's corners from the lower left one on, as the viewer reads them. */
function corners({ R }: Surface, a: GroundPoint, b: GroundPoint, low: number, high: number): [Point, Point, Point, Point] {
  const [left, right] = b.z - b.x < a.z - a.x ? [b, a] : [a, b];
  const at = (p: GroundPoint, y: number): Point => R.toScreen(p.x, y, p.z);
  return [at(left, low), at(right, low), at(right, high), at(left, high)];
}

function paintText(scene: Surface, g: Context, { p, texto, cor, inv }: TextBoard): void {
  const [q0, q1, q2, q3] = corners(scene, p[0], p[1], 0.15, 1.25);
  g.fillStyle = inv ? cor : '#F5F5F2';
  poly(g, [q0, q1, q2, q3]);
  onFace(g, q0, q1, q2, q3, (w, h) => {
    const size = Math.max(6, Math.round(0.62 * h));
    g.font = `800 ${size}px 'Chakra Petch', Arial, sans-serif`;
    g.letterSpacing = `${(SPREAD * size).toFixed(1)}px`;
    g.textAlign = 'center';
    g.scale(Math.min(1, (0.92 * w) / g.measureText(texto).width), 1);
    // A dark edge makes the small letters bolder, and readable where they are as pale as the face.
    g.strokeStyle = shade(cor, 0.55);
    g.lineJoin = 'round';
    g.lineWidth = EDGE * size;
    g.strokeText(texto, 0, 0);
    g.fillStyle = inv ? '#FFFFFF' : cor;
    g.fillText(texto, 0, 0);
  });
}

function paintAd(scene: BoardScene, g: Context, board: AdBoard): void {
  const { R } = scene;
  const { a, b, tipo, y0, y1 } = board;
  const [z0, z1, z2, z3] = corners(scene, a, b, y0, y1);
  if (LEGS[tipo] > 0) {
    const [left, right] = corners(scene, a, b, 0, 0);
    for (const t of [0.12, 0.88]) {
      const foot = { x: left.x + (right.x - left.x) * t, y: left.y + (right.y - left.y) * t };
      const head = { x: z0.x + (z1.x - z0.x) * t, y: z0.y + (z1.y - z0.y) * t };
      strokeLine(g, foot, head, '#3A3D42', Math.max(1.5, LEGS[tipo] * R.ppm));
    }
  }
  pintaFace(scene.R, g, board, z0, z1, z2, z3, R.ppm);
}
