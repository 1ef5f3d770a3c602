// One column of a grandstand.

import { shade } from '../../render/colors.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { lerpP, poly, strokeLine } from '../../render/shapes.ts';
import { withState, type Context, type Point } from '../../render/view.ts';
import { clamp } from '../../maths/numbers.ts';
import type { RowPainter } from '../crowd/row.ts';
import { cobreHeroi, type Surface } from '../plane.ts';
import { hash } from '../random.ts';
import type { SceneView } from '../view.ts';
import type { Air } from '../weather/weather.ts';
import type { Grandstand } from './piece.ts';
import { awaitColumn, showColumn, type Moment } from './column-shots.ts';
import { paintStandRoof } from './stand-roof.ts';
import { alturaArq, STRETCH, type Lift, type StandPiece } from './stand-shape.ts';
import { offScreen, screenRect, visibleWalls } from './walls.ts';

/** Opacity of a column that would hide the player's car. */
const FADED = 0.3;
/** Metres from the front of a seat to its back. */
const BENCH = 0.6;
/** Metres of the screen by which rows go on beyond a column that cuts them off, so that its neighbour shows the other halves. */
const OVER = 1.2;
/** Excitement from which people stand up, and from which they cheer. */
const WARM = 0.28;
const WILD = 0.6;

interface StandScene extends Surface, Pick<Air, 't'>, RowPainter {
  /** What another layer puts before the first row. */
  standFront(g: Context, piece: StandPiece): void;
  _arqO: Grandstand | undefined;
}

export function desenhaArqPeca(scene: StandScene, g: Context, piece: StandPiece): void {
  const { R } = scene;
  const { o, p } = piece;
  const lift = liftOf(scene, o);
  const rect = screenRect(p.map(({ x, z }) => R.toScreen(x, 0, z)), p.map(({ x, z }) => lift(x, o.h, z)));
  const moment = momentOf(scene, piece);
  const paint = (to: Context): void => paintColumn(scene, to, piece);
  if (offScreen(R, rect, 60)) {
    awaitColumn(scene, piece, moment, paint);
    return;
  }

  const faded = cobreHeroi(scene.R, piece.d, rect.x0, rect.x1, rect.top, rect.base);
  if (faded) g.globalAlpha = FADED;
  if (!showColumn(scene, g, piece, moment, paint)) paint(g);
  if (faded) g.globalAlpha = 1;
}

function liftOf({ R, relevo }: Surface, { base }: Grandstand): Lift {
  return (x, y, z) => R.toScreen(x, base + y - (relevo ? relevo(x, z) : 0), z);
}

function paintColumn(scene: StandScene, g: Context, piece: StandPiece): void {
  const { R } = scene;
  const { o, p } = piece;
  const lift = liftOf(scene, o);
  const feet = p.map(({ x, z }) => R.toScreen(x, 0, z));
  const ramp = p.map(({ x, z }) => lift(x, alturaArq(o, x, z), z));
  paintWalls(g, piece, feet, ramp);
  g.fillStyle = shade(o.cor, 0.82);
  poly(g, ramp);
  scene._arqO = o;
  withState(g, () => {
    // The roof of the next column must not show the people of this one.
    if (o.costas) clipToColumn(R, g, piece);
    paintRows(scene, g, piece, lift);
  });
  paintStandRoof(scene, g, piece, lift);
  scene.standFront(g, piece);
}

function clipToColumn(R: SceneView, g: Context, { p, a0, a1 }: StandPiece): void {
  const corner = p[0]!;
  const left = R.toScreen(corner.x, 0, corner.z).x + (a0 - corner.z + corner.x) * R.ppm;
  g.beginPath();
  g.rect(left, 0, (a1 - a0) * R.ppm, R.H);
  g.clip();
}

/** Moods of a column and how its people move in them: how many moments, and seconds from one to the next. */
const MOODS = [
  { upTo: WARM, moments: 3, step: 1.43 },
  { upTo: 0.45, moments: 2, step: 0.9 },
  { upTo: WILD, moments: 2, step: 0.6 },
  { upTo: Infinity, moments: 4, step: 0.16 },
] as const;

function momentOf({ R, t }: Surface & Pick<Air, 't'>, { o, p, a0 }: StandPiece): Moment {
  const along = p.map(({ x, z }) => (x - o.F0.x) * o.Lv.x + (z - o.F0.z) * o.Lv.z);
  const first = stretchAt(o, Math.min(...along));
  const last = stretchAt(o, Math.max(...along));
  let mood = '';
  for (let k = first; k <= last; k++) mood += MOODS.findIndex(({ upTo }) => o.emo[k]! < upTo);
  const { moments, step } = MOODS[Number(mood[mood.length >> 1])]!;
  const moment = R.quality > 0 ? Math.floor(t / step + hash(Math.round(a0))) % moments : 0;
  return { key: `${mood}${R.quality}${moment}`, t: moment * step };
}

function stretchAt({ emo }: Grandstand, along: number): number {
  return clamp(Math.floor(along / STRETCH), 0, emo.length - 1);
}

function paintWalls(g: Context, piece: StandPiece, feet: readonly Point[], ramp: readonly Point[]): void {
  const { cor, costas } = piece.o;
  for (const { feetA, feetB, topA, topB, nz, length } of visibleWalls(piece, feet, ramp)) {
    g.fillStyle = shade(cor, clamp(0.6 + 0.25 * nz, 0.45, 1));
    poly(g, [feetA, feetB, topB, topA]);
    const beams = costas ? Math.floor(length / 4) : 0;
    for (let k = 1; k <= beams; k++) {
      strokeLine(g, lerpP(feetA, feetB, k / (beams + 1)), lerpP(topA, topB, k / (beams + 1)), shade(cor, 0.5), 1);
    }
  }
}

/** The steps with their seats, then the people: from the farthest row to the nearest, each covering the legs of the one behind it. */
function paintRows(scene: StandScene, g: Context, piece: StandPiece, lift: Lift): void {
  const { id, emo, assento, costas } = piece.o;
  const rows = rowsOf(scene, piece, lift);
  const riser = 0.42 * ISO_H * scene.R.ppm;
  fillAll(g, 'rgba(30,32,36,0.42)', rows, ({ s0, s1 }) => [s0, s1, { x: s1.x, y: s1.y + riser }, { x: s0.x, y: s0.y + riser }]);
  fillAll(g, assento, rows, ({ s0, s1, bench }) => [s0, s1, { x: s1.x + bench.x, y: s1.y + bench.y }, { x: s0.x + bench.x, y: s0.y + bench.y }]);

  for (const { f, from, to, s0, s1 } of rows) {
    // A row that runs up the screen lies whole in one column, and its people do not all feel the same.
    const stretches = Math.max(1, Math.round((to - from) / STRETCH));
    const phase = hash(id * 131 + f * 17);
    for (let n = 0; n < stretches; n++) {
      const t0 = from + ((to - from) * n) / stretches;
      const t1 = from + ((to - from) * (n + 1)) / stretches;
      const excitement = emo[stretchAt(piece.o, (t0 + t1) / 2)]!;
      const { frame, jump } = pose(scene, excitement, phase);
      const [a, b] = stretches === 1 ? [s0, s1] : [lerpP(s0, s1, n / stretches), lerpP(s0, s1, (n + 1) / stretches)];
      scene.fileiraPovo(g, a, b, t1 - t0, frame, costas, phase, t0, jump);
    }
  }
}

interface Row {
  f: number;
  /** Metres along the front between which the row lies in this column, and their points on the screen. */
  from: number;
  to: number;
  s0: Point;
  s1: Point;
  /** From a seat's front edge to its back, on the screen. */
  bench: Point;
}

function rowsOf(scene: Surface, { o, a0, a1 }: StandPiece, lift: Lift): Row[] {
  const { F0, Lv, Dv, comp, prof, h, fileiras, costas } = o;
  const { ppm } = scene.R;
  const seated = prof * (h >= 10 ? 0.5 : 0.95);
  const perMetre = Lv.z - Lv.x;
  const bench = { x: (Dv.z - Dv.x) * BENCH * ppm, y: (Dv.x + Dv.z) * ISO_Y * BENCH * ppm };
  const over = costas ? OVER : 0;
  const rows: Row[] = [];
  for (let k = 0; k < fileiras; k++) {
    const f = costas ? k : fileiras - 1 - k;
    const back = 0.6 + (f * (seated - 0.8)) / Math.max(1, fileiras - 1);
    const x = F0.x + Dv.x * back;
    const z = F0.z + Dv.z * back;
    const start = z - x;
    let from = 0;
    let to = comp;
    if (Math.abs(perMetre) >= 0.0001) {
      const [one, other] = [(a0 - over - start) / perMetre, (a1 + over - start) / perMetre];
      from = clamp(Math.min(one, other), 0, comp);
      to = clamp(Math.max(one, other), 0, comp);
    } else if (start < a0 - over || start > a1 + over) continue;
    if (to - from < 0.05) continue;
    const y = alturaArq(o, x, z);
    const at = (t: number): Point => lift(x + Lv.x * t, y, z + Lv.z * t);
    rows.push({ f, from, to, s0: at(from), s1: at(to), bench });
  }
  return rows;
}

/** One fill for all rows: a path costs more than its corners. */
function fillAll(g: Context, color: string, rows: readonly Row[], shape: (row: Row) => readonly [Point, ...Point[]]): void {
  g.fillStyle = color;
  g.beginPath();
  for (const row of rows) {
    const [a, ...others] = shape(row);
    g.moveTo(a.x, a.y);
    for (const p of others) g.lineTo(p.x, p.y);
    g.closePath();
  }
  g.fill();
}

/** What the people of a row do: frame of the strip and metres off the ground. */
function pose({ t, R }: Surface & Pick<Air, 't'>, excitement: number, phase: number): { frame: number; jump: number } {
  const moves = R.quality > 0;
  if (excitement < WARM) return { frame: moves && (0.7 * t + 9 * phase) % 3 < 0.5 ? 1 : 0, jump: 0 };
  if (excitement < WILD) {
    if (phase < (excitement - WARM) / (WILD - WARM)) return { frame: 2, jump: 0 };
    return { frame: moves && (t + 7 * phase) % 2 < 0.4 ? 1 : 0, jump: 0 };
  }
  if (phase < 0.18) return { frame: 2, jump: 0 };
  if (!moves) return { frame: 3, jump: 0 };
  return { frame: Math.floor(3.2 * t + 5 * phase) % 2 === 1 ? 3 : 4, jump: Math.abs(Math.sin(7 * t + 6 * phase)) * 0.12 };
}
