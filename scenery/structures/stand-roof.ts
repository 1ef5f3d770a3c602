// What rises over the seats of a tall stand: boxes with their guests, and the roof.

import { shade } from '../../render/colors.ts';
import { ISO_H } from '../../render/projection.ts';
import { poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { clamp } from '../../maths/numbers.ts';
import type { RowPainter } from '../crowd/row.ts';
import { cut } from '../geometry.ts';
import type { Surface } from '../plane.ts';
import { hash } from '../random.ts';
import { alturaArq, cortaProf, depthIn, type Lift, type StandPiece } from './stand-shape.ts';
import { visibleWalls } from './walls.ts';

/** Metres: from post to post, height of the roof's edge, of a floor of boxes, of its glass and of its balcony. */
const POSTS = 8;
const FASCIA = 0.55;
const FLOOR = 3.2;
const GLASS = 2.5;
const BALCONY = 0.85;
/** Metres behind the roof's edge between which a stripe in the stand's colour runs. */
const STRIPE = [0.9, 2.1] as const;

export function paintStandRoof(scene: Pick<Surface, 'R'> & RowPainter, g: Context, piece: StandPiece, lift: Lift): void {
  const { o, p } = piece;
  if (o.tetoDe >= o.prof) return;
  const covered = cortaProf(p, o, o.tetoDe);
  if (covered.length < 3) return;
  paintBoxes(scene, g, piece, covered, lift);

  const { ppm } = scene.R;
  const onTop = (points: readonly GroundPoint[]): Point[] => points.map(({ x, z }) => lift(x, o.h, z));
  const top = onTop(covered);
  const under = top.map(({ x, y }) => ({ x, y: y + FASCIA * ISO_H * ppm }));
  for (const { feetA, feetB, topA, topB, nz } of visibleWalls({ ...piece, p: covered }, under, top)) {
    g.fillStyle = shade(o.assento, clamp(0.75 + 0.25 * nz, 0.6, 1));
    poly(g, [feetA, feetB, topB, topA]);
  }
  g.fillStyle = o.temp ? '#D9DCE0' : '#E8E8E4';
  poly(g, top);
  g.strokeStyle = 'rgba(90,90,90,0.5)';
  g.lineWidth = 1;
  g.stroke();
  g.fillStyle = o.assento;
  const behind = cortaProf(covered, o, o.tetoDe + STRIPE[0]);
  poly(g, onTop(cut(behind, ({ x, z }) => o.tetoDe + STRIPE[1] - depthIn(o, x, z))));
}

/** Under the roof's front edge: floors of glass with guests on their balconies, and the posts. */
function paintBoxes(scene: Pick<Surface, 'R'> & RowPainter, g: Context, { o }: StandPiece, covered: readonly GroundPoint[], lift: Lift): void {
  const { F0, Lv, Dv, tetoDe, h, id, assento, costas } = o;
  const edge = covered
    .filter(({ x, z }) => depthIn(o, x, z) < tetoDe + 0.01)
    .map(({ x, z }) => (x - F0.x) * Lv.x + (z - F0.z) * Lv.z);
  if (edge.length < 2 || costas) return;
  const from = Math.min(...edge);
  const to = Math.max(...edge);
  const at = (l: number, y: number): Point => {
    const x = F0.x + Lv.x * l + Dv.x * tetoDe;
    const z = F0.z + Lv.z * l + Dv.z * tetoDe;
    return lift(x, y, z);
  };
  const wall = (color: string, low: number, high: number): void => {
    g.fillStyle = color;
    poly(g, [at(from, low), at(to, low), at(to, high), at(from, high)]);
  };
  const seats = alturaArq(o, F0.x + Dv.x * tetoDe, F0.z + Dv.z * tetoDe);
  wall('#8F959C', seats, h);
  for (let floor = 0; seats + floor * FLOOR + GLASS < h; floor++) {
    const y = seats + floor * FLOOR + 0.3;
    wall('#1D2C3E', y, y + GLASS);
    wall('rgba(255,205,130,0.34)', y + GLASS - 0.5, y + GLASS - 0.2);
    const phase = hash(id * 29 + floor * 7);
    scene.fileiraPovo(g, at(from, y), at(to, y), to - from, 2, false, phase, from, 0);
    wall(floor % 2 === 0 ? assento : '#E8E8E4', y - 0.3, y - 0.3 + BALCONY);
  }
  for (let l = Math.ceil(from / POSTS) * POSTS; l < to; l += POSTS) {
    strokeLine(g, at(l, seats), at(l, h), '#5C6168', Math.max(1, 0.16 * scene.R.ppm));
  }
}
