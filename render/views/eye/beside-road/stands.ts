// Grandstands as steps of seats between walls, with the scenery's own people on them.

import { baked, shrunk, type Picture } from '../../../baked.ts';
import { css, type Triple } from '../../../colors.ts';
import type { Scenery, Stand } from '../../../scenery.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context, type Point, type View } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill, type Place } from '../batch.ts';
import { cam, LONGE, paraCamera, perto, prof, tela, type CameraPoint } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { borrow } from '../projection.ts';
import { layTexels, type Laid } from '../texels.ts';
import { modules, texFace } from '../warp.ts';
import { frontFor, photo } from './facade.ts';

/** Metres up to which the structure has a texture, the back building a front, seats their backs, and rows their people. */
const REACH = { texture: 160, front: 170, detail: 90, people: 240 };
/** Metres of a row that are painted at once, from so many metres off. */
const STRETCHES = [[150, 42], [70, 14], [0, 6]] as const;
/** Height of a building from which on its back half is one. */
const TALL = 10;

/** A place on a stand: metres along its front, back from it, and up. */
type Spot = readonly [t: number, q: number, y: number];

export function arquibancadas(list: ViewItem[], cena: Scenery, R: View): void {
  for (const o of cena.arqs) {
    const { F0, Lv, Dv, comp, prof: deep } = o;
    const x = F0.x + (Lv.x * comp + Dv.x * deep) / 2;
    const z = F0.z + (Lv.z * comp + Dv.z * deep) / 2;
    const r = Math.hypot(comp, deep) / 2;
    if (!perto(x, z, LONGE + r, r + 5)) continue;
    const pts = [[0, 0], [comp, 0], [comp, deep], [0, deep]].map(([t, q]): [number, number] => [F0.x + Lv.x * t! + Dv.x * q!, F0.z + Lv.z * t! + Dv.z * q!]);
    const depths = pts.map(([px, pz]) => prof(px, pz)) as [number, number, number, number];
    const fromBehind = (cam.x - F0.x) * Dv.x + (cam.z - F0.z) * Dv.z > deep / 2;
    // Its front stands along the road: all that is on the road lies before it.
    const d = fromBehind ? Math.max(Math.min(...depths), prof(x, z) - r) + 0.35 * r : Math.max(depths[0], depths[1]);
    list.push({ d, k: Kind.stand, pts, paint: (g) => arqViva(g, R, cena, o, fromBehind, Math.max(1, prof(x, z) - r)) });
  }
}

function arqViva(g: Context, R: View, cena: Scenery, o: Stand, fromBehind: boolean, nearest: number): void {
  const { F0, Lv, Dv, comp, prof: deep, h } = o;
  const tall = h >= TALL;
  /** Where the seats end, how high the last row is, and how high the wall behind it. */
  const qs = deep * (tall ? 0.5 : 0.95);
  const yS = o.y0 + (o.y1 - o.y0) * Math.min(1, qs / deep);
  const back = qs < deep - 0.5 ? h : yS + 0.3;
  const at = ([t, q, y]: Spot): Place => [F0.x + Lv.x * t + Dv.x * q, y, F0.z + Lv.z * t + Dv.z * q];
  const shade = (k: number): string => css((o.cor ?? [168, 166, 160]).map((v) => v * k) as unknown as Triple);
  const poly = (color: string, ...spots: Spot[]): void => {
    for (const spot of spots) corner(...at(spot));
    fill(g, color);
  };
  const texture = nearest < REACH.texture * cam.fino ? photo('arq_estrutura') : null;
  const textured = (color: string, from: Spot, to: Spot, y1: number, ...outline: Spot[]): void => {
    poly(color, ...outline);
    if (!texture) return;
    const [ax, , az] = at(from);
    const [bx, , bz] = at(to);
    texFace(g, texture, outline.map(at), ax, az, bx, bz, 0, y1);
  };

  const wall: Spot[] = [[0, deep, 0], [comp, deep, 0], [comp, deep, back], [0, deep, back]];
  if (fromBehind) textured(shade(0.62), [0, deep, 0], [comp, deep, 0], back, ...wall);
  else poly(shade(0.62), ...wall);
  const along = (cam.x - F0.x) * Lv.x + (cam.z - F0.z) * Lv.z;
  for (const t of along > comp / 2 ? [0, comp] : [comp, 0]) {
    const side: Spot[] = [[t, 0, 0], [t, 0, o.y0], [t, qs, yS], [t, qs, back], [t, deep, back], [t, deep, 0]];
    textured(shade(0.74), [t, 0, 0], [t, deep, 0], back, ...side);
  }
  if (back > yS + 0.5) {
    if (cam.y > back) poly('#d9dcdf', [0, qs, back], [comp, qs, back], [comp, deep, back], [0, deep, back]);
    if (!fromBehind) paintBuilding();
  }
  if (fromBehind) return;

  poly(shade(0.82), [0, 0, o.y0], [comp, 0, o.y0], [comp, qs, yS], [0, qs, yS]);
  const afar: Laid[] = [];
  for (let f = (o.fileiras || 6) - 1; f >= 0; f--) paintRow(g, R, cena, o, at, shade, f, qs, yS, afar);
  if (afar.length > 0) layTexels(g, afar.reverse(), 1);
  poly(shade(0.7), [0, 0, 0], [comp, 0, 0], [comp, 0, o.y0], [0, 0, o.y0]);
  const rail = (color: string, q: number, y0: number, y1: number): void => poly(color, [0, q, y0], [comp, q, y0], [comp, q, y1], [0, q, y1]);
  rail(o.assento, -0.02, o.y0 - 0.32, o.y0 - 0.12);
  rail('rgba(190,215,235,0.16)', 0.05, o.y0, o.y0 + 1.05);
  rail('#9aa1a9', 0.05, o.y0 + 1, o.y0 + 1.09);

  function paintBuilding(): void {
    poly(shade(0.55), [0, qs, yS], [comp, qs, yS], [comp, qs, back], [0, qs, back]);
    const front = nearest < REACH.front * cam.fino ? frontFor(1, back - yS) : null;
    if (front) {
      const [ax, , az] = at([0, qs, 0]);
      const [bx, , bz] = at([comp, qs, 0]);
      modules(g, front, ax, az, bx, bz, yS, back);
    }
    poly('#e6e8ea', [0, qs - 0.6, back - 0.5], [comp, qs - 0.6, back - 0.5], [comp, qs + 0.4, back], [0, qs + 0.4, back]);
  }
}

interface Stretch {
  t: number;
  metres: number;
  from: Point;
  to: Point;
  depth: number;
}

/** One row: its steps and seats in as few fills as there are colours, then who sits there. */
function paintRow(
  g: Context,
  R: View,
  cena: Scenery,
  o: Stand,
  at: (spot: Spot) => Place,
  shade: (k: number) => string,
  f: number,
  qs: number,
  yS: number,
  afar: Laid[],
): void {
  const rows = o.fileiras || 6;
  const placeOf = (row: number): number => (row >= rows ? qs : 0.6 + (row * (qs - 0.8)) / Math.max(1, rows - 1));
  const height = (q: number): number => o.y0 + ((yS - o.y0) * q) / qs;
  const q = placeOf(f);
  const next = placeOf(f + 1);
  const y = height(q);
  const above = height(next);
  const middle = at([o.comp / 2, 0, 0]);
  const long = STRETCHES.find(([from]) => prof(middle[0], middle[2]) > from)?.[1] ?? 6;
  const kept: Stretch[] = [];

  abreLote(g);
  for (let t = 0; t < o.comp; t += long) {
    const end = Math.min(o.comp, t + long);
    const [a, b] = [paraCamera(...at([t, q, y])), paraCamera(...at([end, q, y]))];
    if (a[1] < 3 || b[1] < 3) continue;
    const [[ax, ay], [bx, by]] = [tela(a), tela(b)];
    if (Math.max(ax, bx) < -80 || Math.min(ax, bx) > cam.W + 80) continue;
    const depth = (a[1] + b[1]) / 2;
    kept.push({ t, metres: end - t, from: { x: ax, y: ay }, to: { x: bx, y: by }, depth });
    const band = (color: string, q0: number, y0: number, q1: number, y1: number): void => {
      corner(...at([t, q0, y0]));
      corner(...at([end, q0, y0]));
      corner(...at([end, q1, y1]));
      corner(...at([t, q1, y1]));
      fill(g, color);
    };
    const detailed = depth < REACH.detail * cam.fino;
    if (detailed) {
      band(shade(f % 2 ? 0.86 : 0.8), q, y, next, above - 0.42);
      band('rgba(30,32,36,0.5)', q, y - 0.42, q, y);
    }
    band(o.assento || '#2456B5', q - 0.05, y, q + 0.35, y + 0.42);
    if (detailed) band('rgba(0,0,0,0.28)', q + 0.3, y + 0.4, q + 0.36, y + 0.8);
  }
  fechaLote();

  const phase = ((o.id * 131 + 17 * f) % 97) / 97;
  cena._arqO = o;
  for (const stretch of kept) {
    if (stretch.depth > REACH.people * cam.fino) continue;
    const { t, metres, from, to } = stretch;
    // Without a graphics card all that are far off are laid in one go, over all the seats.
    const lay = drawsInSoftware() && ((row: Picture, jump: number): void => {
      const [left, right] = from.x <= to.x ? [t, t + metres] : [t + metres, t];
      const place = (along: number, up: number): CameraPoint => paraCamera(...at([along, q, y + jump + up]));
      const { picture } = shrunk(row, cam.F / stretch.depth / AFAR.fine);
      const bottom = (AFAR.over * AFAR.fine * picture.height) / row.height;
      afar.push({ picture, foot: place(left, 0), side: place(right, 0), head: place(left, AFAR.over), top: 0, bottom, times: metres / AFAR.long });
    });
    seatPeople(g, R, cena, o, stretch, phase, lay || null);
  }
}

/** Height of a metre where the scenery's own view looks down on people. */
const UPRIGHT = 0.86;
/** Pixels of a metre from which on people are painted one by one, in the frame and in a mirror. */
const FACES = { seen: 26, mirrored: 40 };
/** Rows farther off are copied: their number, metres, pixels for each, and metres over and under the seats. */
const AFAR = { rows: 8, long: 24, fine: 24, over: 1.3, under: 0.3 };
/** Seconds of a race in which people still arrive: pictures of them are on their way. */
const ARRIVAL = { every: 4, over: 20 };

/** People are as tall as they are far off, and as lively as the race before them. `lay` takes a row of those far off. */
function seatPeople(
  g: Context, R: View, cena: Scenery, { emo }: Stand, { t, metres, from, to, depth }: Stretch, phase: number, lay: ((row: Picture, jump: number) => void) | null,
): void {
  const metre = cam.F / depth;
  const e = emo[Math.min(emo.length - 1, Math.floor((t + metres / 2) / 10))] ?? 0.12;
  const lively = R.quality > 0;
  const frame = mood(e, phase, lively, cena.t);
  const jump = frame >= 3 && lively ? Math.abs(Math.sin(7 * cena.t + 6 * phase + t)) * 0.12 : 0;
  // Left to right, as the strip is painted.
  const [a, b] = from.x <= to.x ? [from, to] : [to, from];
  if (metre < (cam.espelho ? FACES.mirrored : FACES.seen)) {
    const row = rowAfar(R, cena, phase, frame);
    if (lay) lay(row, jump);
    else paintAfar(g, row, a, b, metre, metres, jump);
  } else borrow(R, { ppm: metre / UPRIGHT }, () => cena.fileiraPovo(g, a, b, metres, frame, false, phase, t, jump));
}

function rowAfar(R: View, cena: Scenery, phase: number, frame: number): Picture {
  const { rows, long, fine, over, under } = AFAR;
  const row = Math.floor(phase * rows);
  const arrived = Math.min(ARRIVAL.over, Math.floor(cena.t / ARRIVAL.every) * ARRIVAL.every);
  return baked(`crowd afar ${row} ${frame}`, long * fine, Math.ceil((over + under) * fine), (b) => {
    const [left, right] = [0, long * fine].map((x) => ({ x, y: over * fine })) as [Point, Point];
    borrow(R, { ppm: fine / UPRIGHT, W: long * fine }, () => cena.fileiraPovo(b, left, right, long, frame, false, row / rows, 0, 0));
  }, `${R.track!.id} ${arrived}`);
}

/** A row of people in one go. */
function paintAfar(g: Context, crowd: Picture, from: Point, to: Point, metre: number, metres: number, jump: number): void {
  const { fine, over } = AFAR;
  const shown = Math.min(crowd.width, metres * fine);
  withState(g, () => {
    g.transform((to.x - from.x) / shown, (to.y - from.y) / shown, 0, metre / fine, from.x, from.y - (over + jump) * metre);
    g.drawImage(crowd, 0, 0, shown, crowd.height, 0, 0, shown, crowd.height);
  });
}

function mood(e: number, phase: number, lively: boolean, t: number): number {
  if (e < 0.28) return lively && (0.7 * t + 9 * phase) % 3 < 0.5 ? 1 : 0;
  if (e < 0.6) {
    if (phase < (e - 0.28) / 0.32) return 2;
    return lively && (t + 7 * phase) % 2 < 0.4 ? 1 : 0;
  }
  if (phase < 0.18) return 2;
  return !lively || Math.floor(3.2 * t + 5 * phase) % 2 ? 3 : 4;
}
