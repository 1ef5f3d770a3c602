// The crowd of a stand, seat by seat. The numbering runs along the whole row, so that no column of a stand begins anew.
// `crowd/row.ts` paints it until the pictures have come.

import { lazyImage } from '../../render/images.ts';
import { ISO_H } from '../../render/projection.ts';
import { strokeLine } from '../../render/shapes.ts';
import type { Context, Point } from '../../render/view.ts';
import { clamp } from '../../maths/numbers.ts';
import { BYSTANDERS, bystandersFile, drawBystander } from '../crowd/bystanders.ts';
import { lookOf } from '../crowd/row.ts';
import type { Surface } from '../plane.ts';
import type { Grandstand } from '../structures/piece.ts';
import { alturaArq, type StandPiece } from '../structures/stand-shape.ts';
import { hash2 } from './dice.ts';
import { spriteScales } from './scales.ts';
import { sheets, type Figure } from './sheets.ts';
import { sourceOf } from './sprites.ts';

/** Metres of a row for each seat, an aisle every so many, and seats painted at most in one go. */
const ASSENTO = 0.64;
const AISLE = { every: 12, at: 6 };
const MOST = 160;
/** Share of the seats that are taken, where there is power to paint and where there is little. */
const TAKEN = { full: 0.93, light: 0.82 };
const BLUE = '#2456B5';

interface Sitter {
  n: Figure;
  /** Metres. */
  alt: number;
}

/** Grown-ups of a city's crowd, shuffled for good. */
export function poolArq(prefixes: readonly string[]): Sitter[] {
  const seen = new Set<string>();
  const pool: (Sitter & { key: number })[] = [];
  for (const n of prefixes.flatMap((prefix) => sheets.animacoes(prefix))) {
    const [first] = n;
    const height = sheets.altPessoa(first);
    if (seen.has(first) || height < 1.5) continue;
    seen.add(first);
    const alt = clamp(height, 1.66, 1.82);
    pool.push({ n, alt, key: hash2(7 * first.length + first.charCodeAt(first.length - 1), 31 * alt) });
  }
  return pool.sort((a, b) => a.key - b.key);
}

type SeatScene = Pick<Surface, 'R'> & { t: number; _arqO: Grandstand | undefined };

interface Seat {
  x: number;
  y: number;
  i: number;
  /** Two fixed random numbers of the place. */
  h1: number;
  h2: number;
}

/** False when nobody can sit there yet. */
export function fileiraIndiv(
  scene: SeatScene,
  g: Context,
  pool: readonly Sitter[],
  light: boolean,
  s0: Point,
  s1: Point,
  metros: number,
  fase: number,
  t0: number,
): boolean {
  const { R, t, _arqO } = scene;
  if (pool.length === 0 || !sourceOf(pool[0]!.n[0], 0)) return false;
  const vy = ISO_H * R.ppm;
  const b = Math.floor(1000 * fase);
  const seats = seatsOf(scene, s0, s1, metros, fase, t0, b);
  if (seats.length === 0) return true;
  const w = (ASSENTO * Math.hypot(s1.x - s0.x, s1.y - s0.y)) / metros;
  const threshold = light ? TAKEN.light : TAKEN.full;
  const color = _arqO?.assento ?? BLUE;
  /** A box on every seat, between two heights. */
  const boxes = (fill: string, list: readonly Seat[], wide: number, low: number, high: number): void => {
    g.fillStyle = fill;
    g.beginPath();
    for (const { x, y } of list) g.rect(x - wide / 2, y - high * vy, wide, (high - low) * vy);
    g.fill();
  };

  boxes(color, light ? seats.filter(({ h1 }) => h1 > threshold) : seats, Math.max(4, 0.86 * w), 0.42, 0.98);
  const stride = pool.length % 7 === 0 ? 11 : 7;
  for (const { x, y, i, h1, h2 } of seats) {
    if (h1 > threshold) continue;
    const { n, alt } = pool[(b + i * stride) % pool.length]!;
    const still = R.quality === 0 || (0.09 * t + 11 * h1) % 3 < 2.11;
    const frame = still ? Math.floor(4 * h1) : Math.floor(t * (0.6 + 0.6 * h2) + 4 * h2) % 4;
    drawBust(g, n[frame]!, x, y - 0.4 * vy, alt * vy * spriteScales.gente * 0.94);
  }
  boxes(color, seats, 0.88 * w, 0.28, 0.42);
  if (!light) boxes('rgba(0,0,0,0.28)', seats, 0.88 * w, 0.25, 0.3);
  return true;
}

/** The seats of a stretch that lie in the frame. */
function seatsOf({ R }: SeatScene, s0: Point, s1: Point, metros: number, fase: number, t0: number, b: number): Seat[] {
  const seats: Seat[] = [];
  const last = Math.floor((t0 + metros) / ASSENTO);
  for (let i = Math.floor(t0 / ASSENTO); i <= last && seats.length < MOST; i++) {
    const m = ((i + 0.5) * ASSENTO - t0) / metros;
    if (m < 0 || m > 1 || i % AISLE.every === AISLE.at) continue;
    const x = s0.x + m * (s1.x - s0.x);
    const y = s0.y + m * (s1.y - s0.y);
    if (x < -40 || x > R.W + 40 || y < -120 || y > R.H + 120) continue;
    seats.push({ x, y, i, h1: hash2(0.013 * b + 1.7 * i, 0.31 * i + 9 * fase), h2: hash2(3.1 * i + 17 * fase, 0.07 * b) });
  }
  return seats;
}

/** A sprite down to its hips, which lie on (x, y). */
function drawBust(g: Context, name: string, x: number, y: number, hpx: number): void {
  const sprite = sheets.info(name);
  if (!sprite) return;
  const [sx, sy, w, , footX, footY] = sprite;
  const scale = hpx / footY;
  const source = sourceOf(name, scale);
  if (!source) return;
  const { picture, k } = source;
  g.drawImage(picture, sx * k, sy * k, w * k, (footY / 2) * k, x - footX * scale, y - hpx / 2, w * scale, hpx / 2);
}

/** A steel rail along a column's front. */
export function guardaCorpo({ R, relevo }: Surface, g: Context, { o, a0, a1 }: StandPiece): void {
  const { F0, Lv, Dv, comp, base } = o;
  const [x0, z0] = [F0.x + 0.15 * Dv.x, F0.z + 0.15 * Dv.z];
  const along = Lv.z - Lv.x;
  const start = z0 - x0;
  const flat = Math.abs(along) < 0.0001;
  if (flat && (start < a0 || start > a1)) return;
  const ends = flat ? [0, comp] : [(a0 - start) / along, (a1 - start) / along];
  const from = clamp(Math.min(...ends), 0, comp);
  const to = clamp(Math.max(...ends), 0, comp);
  if (to - from < 0.3) return;

  const ramp = alturaArq(o, x0, z0);
  const at = (t: number, h: number): Point => {
    const [x, z] = [x0 + Lv.x * t, z0 + Lv.z * t];
    return R.toScreen(x, base + ramp + h - (relevo ? relevo(x, z) : 0), z);
  };
  const posts = Math.max(1, Math.floor((to - from) / 2));
  for (let k = 0; k <= posts; k++) {
    const t = from + ((to - from) * k) / posts;
    strokeLine(g, at(t, 0), at(t, 1.05), 'rgba(60,64,72,0.95)', Math.max(1.5, 0.1 * R.ppm));
  }
  for (const h of [1.05, 0.55]) {
    strokeLine(g, at(from, h), at(to, h), 'rgba(20,22,26,0.9)', Math.max(2, 0.14 * R.ppm));
    const lit = [at(from, h), at(to, h)].map(({ x, y }) => ({ x, y: y - 0.5 })) as [Point, Point];
    strokeLine(g, ...lit, 'rgba(205,212,222,0.95)', Math.max(1, 0.07 * R.ppm));
  }
}

/** A row that runs up the screen, or shows its backs: every second seat, from the farthest on, with someone who looks at the road. */
export function rowInProfile(
  { R, _arqO }: SeatScene,
  g: Context,
  cid: string,
  s0: Point,
  s1: Point,
  metros: number,
  quadro: number,
  fase: number,
  t0: number,
): boolean {
  const picture = lazyImage(bystandersFile(cid));
  if (!picture || !_arqO) return false;
  const look = lookOf(R, _arqO);
  const row = Math.floor(1000 * fase);
  const first = Math.ceil(t0 / (2 * ASSENTO) - 0.5);
  const last = Math.ceil((t0 + metros) / (2 * ASSENTO) - 0.5) - 1;
  const down = s1.y >= s0.y;
  for (let k = first; k <= last; k++) {
    const i = down ? k : first + last - k;
    const who = hash2(1.7 * i + 0.013 * row, 9 * fase);
    if (who > TAKEN.full) continue;
    const m = ((i + 0.5) * 2 * ASSENTO - t0) / metros;
    const at = { x: s0.x + m * (s1.x - s0.x), y: s0.y + m * (s1.y - s0.y) };
    const cheers = quadro >= 3 || (quadro === 2 && who < 0.3);
    drawBystander(g, picture, at, Math.floor((who / TAKEN.full) * BYSTANDERS) % BYSTANDERS, { look, cheers, sits: look === 1 }, R.ppm * spriteScales.gente * 0.94);
  }
  return true;
}
