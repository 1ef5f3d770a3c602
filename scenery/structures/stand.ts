// One column of a grandstand.

import { shade } from '../../render/colors.ts';
import { ISO_H } from '../../render/projection.ts';
import { lerpP, poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { clamp } from '../../sim/numbers.ts';
import { hash } from '../random.ts';
import type { Cenario } from '../scenery.ts';
import type { Grandstand, ScenePiece } from './build.ts';
import { cut } from './geometry.ts';
import { offScreen, screenRect, visibleWalls } from './walls.ts';

type StandPiece = ScenePiece & { o: Grandstand };
type Lift = (x: number, y: number, z: number) => Point;

/** Opacity of a column that would hide the player's car. */
const FADED = 0.3;
/** Metres of the front that share one excitement. */
const STRETCH = 10;
/** Metres from post to post of a roof, and the height of its edge. */
const POSTS = 8;
const FASCIA = 0.55;
/** Metres from the front of a seat to its back. */
const BENCH = 0.4;
/** Excitement from which people stand up, and from which they cheer. */
const WARM = 0.28;
const WILD = 0.6;

export function desenhaArqPeca(scene: Cenario, g: Context, piece: StandPiece): void {
  const { R, relevo } = scene;
  const { o, p } = piece;
  const lift: Lift = (x, y, z) => R.toScreen(x, o.base + y - (relevo ? relevo(x, z) : 0), z);
  const feet = p.map(({ x, z }) => R.toScreen(x, 0, z));
  const ramp = p.map(({ x, z }) => lift(x, scene.alturaArq(o, x, z), z));
  const rect = screenRect(feet, p.map(({ x, z }) => lift(x, o.h, z)));
  if (offScreen(R, rect, 60)) return;

  const faded = scene.cobreHeroi(piece.d, rect.x0, rect.x1, rect.top, rect.base);
  if (faded) g.globalAlpha = FADED;
  paintWalls(g, piece, feet, ramp);
  g.fillStyle = shade(o.cor, 0.82);
  poly(g, ramp);
  scene._arqO = o;
  paintRows(scene, g, piece, lift);
  paintRoof(scene, g, piece, lift);
  if (faded) g.globalAlpha = 1;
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

/** From the farthest row to the nearest: each covers the legs of the one behind it. */
function paintRows(scene: Cenario, g: Context, { o, a0, a1 }: StandPiece, lift: Lift): void {
  const { F0, Lv, Dv, comp, prof, h, fileiras, emo, id, assento, costas } = o;
  const seated = prof * (h >= 10 ? 0.5 : 0.95);
  const perMetre = Lv.z - Lv.x;
  const riser = 0.42 * ISO_H * scene.R.ppm;
  for (let k = 0; k < fileiras; k++) {
    const f = costas ? k : fileiras - 1 - k;
    const back = 0.6 + (f * (seated - 0.8)) / Math.max(1, fileiras - 1);
    const x = F0.x + Dv.x * back;
    const z = F0.z + Dv.z * back;
    const start = z - x;
    let from = 0;
    let to = comp;
    if (Math.abs(perMetre) >= 0.0001) {
      const [one, other] = [(a0 - start) / perMetre, (a1 - start) / perMetre];
      from = clamp(Math.min(one, other), 0, comp);
      to = clamp(Math.max(one, other), 0, comp);
    } else if (start < a0 || start > a1) continue;
    if (to - from < 0.05) continue;

    const y = scene.alturaArq(o, x, z);
    const at = (t: number, behind: number): Point => lift(x + Lv.x * t + Dv.x * behind, y, z + Lv.z * t + Dv.z * behind);
    const s0 = at(from, 0);
    const s1 = at(to, 0);
    g.fillStyle = 'rgba(30,32,36,0.42)';
    poly(g, [s0, s1, { x: s1.x, y: s1.y + riser }, { x: s0.x, y: s0.y + riser }]);
    g.fillStyle = assento;
    poly(g, [s0, s1, at(to, BENCH), at(from, BENCH)]);

    // A row that runs up the screen lies whole in one column, and its people do not all feel the same.
    const stretches = Math.max(1, Math.round((to - from) / STRETCH));
    const phase = hash(id * 131 + f * 17);
    for (let n = 0; n < stretches; n++) {
      const t0 = from + ((to - from) * n) / stretches;
      const t1 = from + ((to - from) * (n + 1)) / stretches;
      const excitement = emo[Math.min(emo.length - 1, Math.floor((t0 + t1) / 2 / STRETCH))];
      const { frame, jump } = pose(scene, excitement, phase);
      scene.fileiraPovo(g, at(t0, 0), at(t1, 0), t1 - t0, frame, costas, phase, t0, jump);
    }
  }
}

/** What the people of a row do: frame of the strip and metres off the ground. */
function pose({ t, R }: Cenario, excitement: number, phase: number): { frame: number; jump: number } {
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

function paintRoof(scene: Cenario, g: Context, piece: StandPiece, lift: Lift): void {
  const { o, p } = piece;
  if (o.tetoDe >= o.prof) return;
  const covered = scene.cortaProf(p, o, o.tetoDe);
  if (covered.length < 3) return;
  const { ppm } = scene.R;
  g.fillStyle = 'rgba(12,16,26,0.5)';
  poly(g, covered.map(({ x, z }) => lift(x, scene.alturaArq(o, x, z), z)));
  paintPosts(scene, g, o, covered, lift);

  const top = covered.map(({ x, z }) => lift(x, o.h, z));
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
}

/** Along the roof's front edge, where this column has a part of it. */
function paintPosts(scene: Cenario, g: Context, o: Grandstand, covered: readonly GroundPoint[], lift: Lift): void {
  const edge = covered.filter(({ x, z }) => depthIn(o, x, z) < o.tetoDe + 0.01).map(({ x, z }) => (x - o.F0.x) * o.Lv.x + (z - o.F0.z) * o.Lv.z);
  if (edge.length < 2) return;
  const end = Math.max(...edge);
  for (let l = Math.ceil(Math.min(...edge) / POSTS) * POSTS; l < end; l += POSTS) {
    const x = o.F0.x + o.Lv.x * l + o.Dv.x * o.tetoDe;
    const z = o.F0.z + o.Lv.z * l + o.Dv.z * o.tetoDe;
    strokeLine(g, lift(x, scene.alturaArq(o, x, z), z), lift(x, o.h, z), shade(o.cor, 0.5), Math.max(1, 0.16 * scene.R.ppm));
  }
}

/** Metres behind the front. */
function depthIn({ F0, Dv }: Grandstand, x: number, z: number): number {
  return (x - F0.x) * Dv.x + (z - F0.z) * Dv.z;
}

/** Height of the seats over the stand's base at a ground point. */
export function alturaArq(stand: Grandstand, x: number, z: number): number {
  return stand.y0 + (stand.y1 - stand.y0) * clamp(depthIn(stand, x, z) / stand.prof, 0, 1);
}

/** The part of a polygon that lies at least `d0` metres behind the front. */
export function cortaProf(polygon: readonly GroundPoint[], stand: Grandstand, d0: number): GroundPoint[] {
  return cut(polygon, ({ x, z }) => depthIn(stand, x, z) - d0);
}
