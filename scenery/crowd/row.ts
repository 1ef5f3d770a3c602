// One row of people, until live sprites have come: then `dressing/seats.ts` fills the stands.

import { ISO_H } from '../../render/projection.ts';
import { withState, type Context, type Point } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import { hash } from '../random.ts';
import type { Grandstand } from '../structures/piece.ts';
import type { SceneView } from '../view.ts';
import type { Look } from './bystanders.ts';
import { DETAIL, MIDDLE, people, pintaPovo, POVO_H, POVO_PPM, POVO_Q, POVO_W, REACH, SINGLE_W, SINGLES, SOLES } from './strip.ts';

/** Rise over run from which a row can't be cut from the strip: its people would lean. */
const STEEP = 0.7;
/** Metres from seat to seat, and the share of empty ones. */
const SEAT = 0.58;
const EMPTY = 0.11;

export interface RowPainter {
  /** One row of a stand's crowd between two screen points. */
  fileiraPovo(g: Context, s0: Point, s1: Point, metros: number, quadro: number, costas: boolean, fase: number, t0: number, pula: number): void;
}

interface CrowdedView extends Pick<Surface, 'R'> {
  /** The stand under way: its crowd looks where it looks. */
  _arqO: Grandstand | undefined;
}

/** People from one screen point to another that lie `metros` apart; `fase` and `t0` choose who sits there. */
export function fileiraPovo(
  scene: CrowdedView,
  g: Context,
  s0: Point,
  s1: Point,
  metros: number,
  quadro: number,
  costas: boolean,
  fase: number,
  t0: number,
  pula: number,
): void {
  const { R } = scene;
  const dx = s1.x - s0.x;
  const dy = s1.y - s0.y;
  if (Math.abs(dy) > STEEP * Math.abs(dx)) {
    oneByOne(scene, g, s0, s1, metros, quadro, costas, fase, t0, pula);
    return;
  }
  const from = Math.trunc((fase * 977 + t0 * POVO_PPM) % (POVO_W - 200));
  const width = Math.min(POVO_W - from, metros * POVO_PPM);
  if (width < 1) return;
  const bottom = ((costas ? POVO_Q : 0) + quadro + 1) * POVO_H;
  const tall = REACH[quadro]![2];
  const up = R.ppm * ISO_H;
  const along = metros * POVO_PPM;
  withState(g, () => {
    g.transform(dx / along, dy / along, 0, up / POVO_PPM, s0.x, s0.y - pula * up);
    g.drawImage(pintaPovo(), from * DETAIL, (bottom - tall) * DETAIL, width * DETAIL, tall * DETAIL, 0, SOLES - tall, width, tall);
  });
}

/** Rows that run up the screen: everyone stands upright, the farther ones first. */
function oneByOne(
  { R, _arqO }: CrowdedView,
  g: Context,
  s0: Point,
  s1: Point,
  metros: number,
  quadro: number,
  costas: boolean,
  fase: number,
  t0: number,
  pula: number,
): void {
  const picture = people();
  const [left, right, tall] = REACH[quadro]!;
  const kx = (R.ppm * Math.SQRT2) / POVO_PPM;
  const ky = (R.ppm * ISO_H) / POVO_PPM;
  const look = _arqO ? lookOf(R, _arqO) : costas ? 1 : 0;
  const side = Math.abs(look);
  const mirror = look < 0 ? -1 : 1;
  const sy = ((side * POVO_Q + quadro + 1) * POVO_H - tall) * DETAIL;
  const row = Math.floor(fase * 977);
  const first = Math.ceil(t0 / SEAT);
  const last = Math.ceil((t0 + metros) / SEAT) - 1;
  const down = s1.y >= s0.y;
  withState(g, () => {
    g.transform(mirror, 0, 0, 1, 0, 0);
    for (let k = first; k <= last; k++) {
      const seat = down ? k : first + last - k;
      const t = (seat * SEAT - t0) / metros;
      const y = s0.y + (s1.y - s0.y) * t - pula * R.ppm * ISO_H + SOLES * ky;
      if (y < 0 || y - tall * ky > R.H) continue;
      const who = hash(seat * 53 + row);
      if (who < EMPTY) continue;
      const x = mirror * (s0.x + (s1.x - s0.x) * t) - left * kx;
      const single = Math.floor(((who - EMPTY) / (1 - EMPTY)) * SINGLES);
      const sx = (single * SINGLE_W + MIDDLE - left) * DETAIL;
      g.drawImage(picture, sx, sy, (left + right) * DETAIL, tall * DETAIL, x, y - tall * ky, (left + right) * kx, tall * ky);
    }
  });
}

/** Where a stand's people look on the screen. */
export function lookOf(R: SceneView, { F0, Dv, costas }: Grandstand): Look {
  const from = R.toScreen(F0.x, 0, F0.z);
  const to = R.toScreen(F0.x - Dv.x, 0, F0.z - Dv.z);
  if (Math.abs(to.x - from.x) > Math.abs(to.y - from.y)) return to.x > from.x ? 2 : -2;
  return costas ? 1 : 0;
}
