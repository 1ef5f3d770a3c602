// The flat world under everything that stands: land, streets, run-off, asphalt. With less detail far off.

import type { Context } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill } from '../batch.ts';
import { cam, LONGE, perto } from '../camera.ts';
import { SNOW, snows } from '../sky/weather.ts';
import { mundo, type Area } from '../world.ts';
import { texturaChao, texturas, TEX_LONGE, type TexturedGround } from './textures.ts';
import { paintWater } from './water.ts';

/** A stretch of road between two centreline points, and how far off it is. */
interface Strip {
  i: number;
  j: number;
  d2: number;
}

/** Metres from which on strips take two and four points. */
const COARSE = [210, 110] as const;
/** Metres up to which textures cover flat asphalt, and up to which rubber shows. */
const COVERED = 125;
const RUBBER = 220;
/** 1/m: a sharper bend runs off into gravel. */
const GRAVEL = 1 / 90;
const LOOK = {
  grass: ['#4f7d39', '#5a8a43'],
  snow: [SNOW, '#d6dce3'],
  gravel: ['#ad9b78', '#b3a17f'],
  asphalt: ['#45464a', '#434448'],
  street: '#54555b',
  rubber: 'rgba(12,12,14,0.065)',
  sheen: 'rgba(255,255,255,0.018)',
} as const;

/** What grows beside the road, and how much of it is seen through the snow. */
const nature = (): { look: 'grass' | 'snow'; seen: number } => (snows() ? { look: 'snow', seen: 0.16 } : { look: 'grass', seen: 1 });

/** Fills the road along centreline points that follow each other, from one offset to another, both to the left. As one polygon it has half the edges, and no seams. */
export function faixa(g: Context, way: readonly number[], u0: number, u1: number, color: string, height = 0): void {
  const along = (i: number, u: number): void => {
    const { x, z, nx, nz } = mundo.v[i]!;
    corner(x + nx * u, height, z + nz * u);
  };
  for (let k = 0; k < way.length; k++) along(way[k]!, u0);
  for (let k = way.length - 1; k >= 0; k--) along(way[k]!, u1);
  fill(g, color);
}

type Stretch = Pick<Strip, 'i' | 'j'>;

/** Points along all the stretches that follow each other and look the same: `look` is undefined where there is nothing. */
export function runs<S extends Stretch, L>(strips: readonly S[], look: (strip: S) => L | undefined): { way: number[]; look: L }[] {
  const found: { way: number[]; look: L }[] = [];
  for (const strip of strips) {
    const here = look(strip);
    if (here === undefined) continue;
    const last = found.at(-1);
    if (last?.look === here && last.way.at(-1) === strip.i) last.way.push(strip.j);
    else found.push({ way: [strip.i, strip.j], look: here });
  }
  return found;
}

export function paintGround(g: Context): void {
  const around = texturas() && square(TEX_LONGE + 10);
  const textured = around !== null;
  if (around) {
    // A second, larger copy breaks up the repetition.
    const { seen } = nature();
    texturaChao(g, [{ name: 'grama', at: around, metres: 3.6, alpha: 0.9 * seen }, { name: 'grama', at: around, metres: 23, alpha: 0.3 * seen }]);
  }
  abreLote(g);
  for (const area of mundo.chao) if (area.paved || !textured) paintArea(g, area);
  fechaLote();
  paintWater(g, around);
  abreLote(g);
  for (const { p, w } of mundo.ruas) for (let i = 1; i < p.length; i++) paintStreet(g, p[i - 1]!, p[i]!, w || 5);
  fechaLote();

  paintRoad(g, stripsInView(), textured);
}

function square(half: number): number[] {
  const [x0, z0, x1, z1] = [cam.x - half, cam.z - half, cam.x + half, cam.z + half];
  return [x0, z0, x1, z0, x1, z1, x0, z0, x1, z1, x0, z1];
}

function paintArea(g: Context, { o, cx, cz, r, cor, paved }: Area): void {
  if (!perto(cx, cz, LONGE + r, r)) return;
  for (const [x, z] of o.p) corner(x, 0, z);
  fill(g, !paved && snows() ? LOOK.snow[1] : cor);
}

function paintStreet(g: Context, [ax, az]: readonly number[], [bx, bz]: readonly number[], w: number): void {
  if (!perto(ax!, az!, LONGE, 60)) return;
  const half = w / 2 / (Math.hypot(bx! - ax!, bz! - az!) || 1);
  const [nx, nz] = [-(bz! - az!) * half, (bx! - ax!) * half];
  corner(ax! + nx, 0, az! + nz);
  corner(bx! + nx, 0, bz! + nz);
  corner(bx! - nx, 0, bz! - nz);
  corner(ax! - nx, 0, az! - nz);
  fill(g, LOOK.street);
}

/** In the order of the lap. Strips end on a fixed grid of points, which doesn't move with the camera. */
function stripsInView(): Strip[] {
  const { v, n } = mundo;
  const strips: Strip[] = [];
  for (let i = 0; i < n;) {
    const { x, z } = v[i]!;
    const d2 = (x - cam.x) ** 2 + (z - cam.z) ** 2;
    let step = d2 > COARSE[0] ** 2 ? 4 : d2 > COARSE[1] ** 2 ? 2 : 1;
    step = Math.min(step - (i % step), n - i);
    if (perto(x, z, LONGE, 25)) strips.push({ i, j: (i + step) % n, d2 });
    i += step;
  }
  return strips;
}

function paintRoad(g: Context, strips: readonly Strip[], textured: boolean): void {
  const { track, v, s } = mundo;
  const A = track.asfalto;
  const wall = track.halfWidth;
  const side = A + track.zebra;
  const runOff = wall > side + 0.5;
  const flat = ({ d2 }: Strip): boolean => !textured || d2 > COVERED ** 2;
  const grounds: Record<'grama' | 'brita' | 'asfalto', TexturedGround> = {
    grama: { name: 'grama', at: [], metres: 3.2, alpha: 0.9 * nature().seen },
    brita: { name: 'brita', at: [], metres: 2.4, alpha: 0.95 },
    asfalto: { name: 'asfalto', at: [], metres: 3, alpha: 1 },
  };

  const isGravel = ({ i }: Strip): boolean => Math.abs(v[i]!.c) > GRAVEL;
  const beside = nature().look;
  const ground = (strip: Strip): 'gravel' | 'grass' | 'snow' => (isGravel(strip) ? 'gravel' : beside);
  const sides = (way: readonly number[], look: 'gravel' | 'grass' | 'snow', shade: 0 | 1): void => {
    // In sharp bends the inner side folds: as one polygon it would have holes.
    const parts = look === 'gravel' ? way.slice(1).map((j, k) => [way[k]!, j]) : [way];
    for (const part of parts) {
      faixa(g, part, -wall, -side, LOOK[look][shade]);
      faixa(g, part, side, wall, LOOK[look][shade]);
    }
  };
  abreLote(g);
  if (runOff) for (const { way, look } of runs(strips, ground)) sides(way, look, 0);
  for (const { way } of runs(strips, (strip) => flat(strip) || undefined)) faixa(g, way, -A, A, LOOK.asphalt[0]);
  fechaLote();
  for (const strip of textured ? strips : []) {
    const { i, j, d2 } = strip;
    if (d2 >= TEX_LONGE ** 2) continue;
    const { at } = grounds[isGravel(strip) ? 'brita' : 'grama'];
    if (runOff) for (const [u0, u1] of [[-wall, -side], [side, wall]] as const) lay(at, i, j, u0, u1);
    lay(grounds.asfalto.at, i, j, -A - 0.05, A + 0.05);
  }

  const odd = ({ i }: Strip, metres: number): boolean => Math.floor(s[i]! / metres) % 2 === 1;
  abreLote(g);
  if (runOff) for (const { way, look } of runs(strips, (strip) => (odd(strip, 9) === isGravel(strip) ? ground(strip) : undefined))) sides(way, look, 1);
  // Shades so alike aren't worth a slow machine's time.
  const shaded = cam.fino === 1;
  if (shaded) for (const { way } of runs(strips, (strip) => (flat(strip) && odd(strip, 6)) || undefined)) faixa(g, way, -A, A, LOOK.asphalt[1]);
  fechaLote();
  if (textured) texturaChao(g, Object.values(grounds));

  const worn = strips.filter(({ d2 }) => d2 <= RUBBER ** 2);
  abreLote(g);
  for (const { way } of runs(worn, () => true)) {
    faixa(g, way, -0.46 * A, -0.28 * A, LOOK.rubber);
    faixa(g, way, 0.28 * A, 0.46 * A, LOOK.rubber);
  }
  if (shaded) for (const { i, j } of worn) if (i % 4 === 0) faixa(g, [i, j], -0.86 * A, 0.86 * A, LOOK.sheen);
  fechaLote();
}

/** Two triangles over the same stretch as a strip of paint. */
function lay(at: number[], i: number, j: number, u0: number, u1: number): void {
  const a = mundo.v[i]!;
  const b = mundo.v[j]!;
  const put = (p: typeof a, u: number): void => void at.push(p.x + p.nx * u, p.z + p.nz * u);
  put(a, u0);
  put(b, u0);
  put(b, u1);
  put(a, u0);
  put(b, u1);
  put(a, u1);
}
