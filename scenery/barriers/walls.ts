// Concrete walls: beside the pit lane, and along a street circuit.

import { poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint } from '../../render/view.ts';
import type { CountryColors } from '../people/countries.ts';
import { dentro, isFar, type ScreenBox, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Road, RoadSegment } from '../track/analysis.ts';
import type { Air } from '../weather/weather.ts';
import { HARD, type BarrierLines } from './lines.ts';
import { paintTyres } from './looks.ts';

/** Metres. */
const PIT_WALL = 1.1;
const STREET_WALL = 1;
const STREET_FENCE = 6;
/** Metres of road for each coloured block of a street's wall. */
const BLOCK = 9;

export interface WalledRoad extends Surface, Site, Road, Pick<Air, 'clima'> {
  readonly cores: CountryColors;
  bTrilho?: BarrierLines['bTrilho'];
}

/**
 * Both sides go through the same visible stretches, one whole side after the other. A stretch gets
 * at most one barrier on a side: the pit wall wins over the street wall, and tyres come last. They
 * need a scene without `bTrilho`, a side other than `f.dentro` and an `ac` above HARD.
 */
export function paintWalls(scene: WalledRoad, g: Context, window: ScreenBox): void {
  const { tr, rua, temPit, bTrilho } = scene;
  const visible = scene.faixas.filter((f) => dentro(f.caixa, window));
  for (const side of [-1, 1] as const) {
    for (const f of visible) {
      const far = isFar(tr.tan[f.i]!, side);
      if (temPit[f.i] === side) paintPitWall(scene, g, f, side, far);
      else if (rua) paintStreetWall(scene, g, f, side, far);
      else if (!bTrilho && f.dentro !== side && f.ac > HARD) paintTyreRow(scene, g, f, side);
    }
  }
}

/** A wall face between two ground points, with the line of its top edge. */
function paintFace(
  { R }: Surface,
  g: Context,
  [a, b]: readonly [GroundPoint, GroundPoint],
  height: number,
  fills: readonly string[],
  edge: string,
  edgeWidth: number,
): void {
  const top = [R.toScreen(a.x, height, a.z), R.toScreen(b.x, height, b.z)] as const;
  const face = [R.toScreen(a.x, 0, a.z), R.toScreen(b.x, 0, b.z), top[1], top[0]];
  // The fills go over the same face in order, so a translucent one tints the one before it.
  for (const fill of fills) {
    g.fillStyle = fill;
    poly(g, face);
  }
  strokeLine(g, ...top, edge, Math.max(1, edgeWidth * R.ppm));
}

/**
 * `before` shifts the line towards the middle of the road: the tyre row's 0.75 puts it 0.75 m
 * inside the road's half width.
 */
function wallLine({ ponto, tr }: Pick<Site, 'tr'> & Pick<Road, 'ponto'>, { i, j }: RoadSegment, side: number, before = 0): readonly [GroundPoint, GroundPoint] {
  const u = side * (tr.halfWidth - before);
  return [ponto(i, u), ponto(j, u)];
}

function paintPitWall(scene: WalledRoad, g: Context, f: RoadSegment, side: number, far: boolean): void {
  paintFace(scene, g, wallLine(scene, f, side), PIT_WALL, [far ? '#B8B6B0' : '#CFCDC6'], '#8E8C86', 0.06);
}

function paintStreetWall(scene: WalledRoad, g: Context, f: RoadSegment, side: number, far: boolean): void {
  const { R, tr, cores } = scene;
  const line = wallLine(scene, f, side);
  const [a, b] = line;
  // Inside a bend tighter than the wall's distance the line runs backwards.
  const tan = tr.tan[f.i]!;
  // The dot product with the road's direction gives how far this piece of wall runs forward; it is
  // negative where the piece runs backwards.
  const ahead = (b.x - a.x) * tan.x + (b.z - a.z) * tan.z;
  // A piece that gains less than a quarter of its stretch is dropped: for a stretch of 4 m,
  // anything under 1 m.
  if (ahead < 0.25 * (tr.dist[f.i + 1]! - f.d0)) return;

  // Blocks follow the distance at the stretch's start: 10 m falls in block 1 and is plain, 20 m in
  // block 2 and is coloured. A stretch never changes colour midway.
  const plain = Math.floor(f.d0 / BLOCK) % 2 === 1;
  // The country's colour has no darker twin to pick from, so on the far side a thin black layer
  // shades it.
  const fills = plain ? [far ? '#C9C6BE' : '#DCD9D1'] : [cores[0], ...(far ? ['rgba(0,0,0,0.18)'] : [])];
  paintFace(scene, g, line, STREET_WALL, fills, '#8C8981', 0.07);
  if (!far) return;
  const at = (p: GroundPoint, y: number) => R.toScreen(p.x, y, p.z);
  g.fillStyle = 'rgba(200,206,210,0.10)';
  poly(g, [at(a, STREET_WALL), at(b, STREET_WALL), at(b, STREET_FENCE), at(a, STREET_FENCE)]);
  const wire = Math.max(1, 0.06 * R.ppm);
  strokeLine(g, at(a, STREET_FENCE), at(b, STREET_FENCE), '#7E8388', wire);
  // Posts stand only at the start of even stretches, so there is one for every two.
  if (f.i % 2 === 0) strokeLine(g, at(a, STREET_WALL), at(a, STREET_FENCE), '#7E8388', wire);
}

/** Three stacks to a stretch, for a page without the track edges. */
function paintTyreRow(scene: WalledRoad, g: Context, f: RoadSegment, side: number): void {
  const [a, b] = wallLine(scene, f, side, 0.75);
  for (let t = 0; t < 3; t++) {
    // Stacks stand at 0, 1/3 and 2/3 of the line. The end stays free, so that a stretch beginning
    // there doesn't put a second stack on the same spot.
    const at = { x: a.x + ((b.x - a.x) * t) / 3, z: a.z + ((b.z - a.z) * t) / 3 };
    // Three is odd, so the alternation carries on from stretch to stretch: number 4 gives false,
    // true, false and number 5 begins with true.
    paintTyres(scene.R, g, at, (f.i + t) % 2 === 1);
  }
}
