// The walls along the track, exactly where cars meet them: concrete, a painted stripe, a fence, tyres in tight bends.

import type { Board } from '../../../scenery.ts';
import type { Context } from '../../../view.ts';
import { abreLote, fechaLote, quad, type Foot } from '../batch.ts';
import { cam, perto, prof } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { mundo } from '../world.ts';
import { besideBoards } from './boards.ts';

interface Wall {
  /** Metres ahead of the camera. */
  depth: number;
  /** The wall's foot, and that of the tyres before it. */
  a: Foot;
  b: Foot;
  pn: { a: Foot; b: Foot } | null;
  /** Metres along the lap; the second is always larger. */
  s0: number;
  s1: number;
  /** Without a fence: a board stands behind it. */
  open: boolean;
  /** A post of the fence stands at the end. */
  poste: boolean;
  /** So far off that its details are left out. */
  longe: boolean;
}

const REACH = 330;
/** Metres from which on a stretch takes eight, four and two points. */
const COARSE = [[140, 8], [70, 4], [30, 2]] as const;
const FAR = 90;
/** Metres up to which one sees the dark foot of a wall, and the rim of black tyres. */
const FINE = { foot: 60, rim: 25 };
/** 1/m: a sharper bend has tyres, so many metres before the wall. */
const TYRES = { bend: 1 / 70, before: 0.7 };
const POSTS = 5;
const STRIPE = 3;

/** Lists the stretches of wall in this frame. */
export function muros(list: ViewItem[], boards: readonly Board[]): void {
  const { track, v, n, s } = mundo;
  mundo.open ??= besideBoards(boards);
  for (let i = 0; i < n;) {
    const p = v[i]!;
    const d2 = (p.x - cam.x) ** 2 + (p.z - cam.z) ** 2;
    let step: number = COARSE.find(([from]) => d2 > from * from)?.[1] ?? 1;
    while (i % step !== 0) step /= 2;
    step = Math.min(step, n - i);
    const j = (i + step) % n;
    if (perto(p.x, p.z, REACH, 20)) {
      const s1 = s[j]! > s[i]! ? s[j]! : s[j]! + track.length;
      for (const side of [1, -1] as const) {
        const walls = side > 0 ? track.wallPos : track.wallNeg;
        const from = walls?.[i] ?? track.halfWidth;
        const to = walls?.[j] ?? track.halfWidth;
        // Farther out there is no rail: the race only marks where the land ends.
        if (Math.max(from, to) <= track.halfWidth + 1) {
          const w = wall(i, j, side * from, side * to, s[i]!, s1, mundo.open[side].subarray(i, i + step).includes(1));
          // Behind what stands level with it.
          list.push({ d: w.depth + 0.2, k: Kind.wall, pts: [w.a, w.b], paint: (g) => muro(g, w) });
        }
      }
    }
    i += step;
  }
}

function wall(i: number, j: number, from: number, to: number, s0: number, s1: number, open: boolean): Wall {
  const a = foot(i, from);
  const b = foot(j, to);
  const depth = prof((a[0] + b[0]) / 2, (a[1] + b[1]) / 2);
  const inwards = -Math.sign(from) * TYRES.before;
  return {
    depth,
    a,
    b,
    pn: Math.abs(mundo.v[i]!.c) > TYRES.bend ? { a: foot(i, from + inwards), b: foot(j, to + inwards) } : null,
    s0,
    s1,
    open,
    poste: !open && Math.floor(s0 / POSTS) !== Math.floor(s1 / POSTS),
    longe: depth > FAR,
  };
}

function foot(i: number, u: number): Foot {
  const { x, z, nx, nz } = mundo.v[i]!;
  return [x + nx * u, z + nz * u];
}

function muro(g: Context, w: Wall): void {
  const { a, b, pn } = w;
  if (w.longe) {
    quad(g, a, b, 0, 0.86, '#c6c8cc');
    faixaMuro(g, w, a, b);
    return;
  }
  if (!w.open) {
    quad(g, a, b, 1.05, 3.6, 'rgba(58,62,70,0.2)');
    quad(g, a, b, 3.52, 3.6, '#5b6069');
  }
  if (w.poste) {
    const length = Math.hypot(b[0] - a[0], b[1] - a[1]) || 1;
    const [dx, dz] = [(0.07 * (b[0] - a[0])) / length, (0.07 * (b[1] - a[1])) / length];
    quad(g, [b[0] - dx, b[1] - dz], [b[0] + dx, b[1] + dz], 1, 3.75, '#3d4148');
  }
  quad(g, a, b, 0, 0.86, '#c6c8cc');
  // Tyres hide it.
  if (!pn && w.depth < FINE.foot) quad(g, a, b, 0, 0.12, '#6f7278');
  faixaMuro(g, w, a, b);
  if (!pn) return;
  quad(g, pn.a, pn.b, 0, 0.92, '#17171a');
  faixaMuro(g, w, pn.a, pn.b, 0.22, 0.7, '#c8242b');
  if (w.depth < FINE.rim) quad(g, pn.a, pn.b, 0.86, 0.92, '#2a2a2f');
}

/** A white band with blocks of colour, which stay in their places along the lap however the wall is cut. */
function faixaMuro(
  g: Context,
  { s0, s1 }: Pick<Wall, 's0' | 's1'>,
  a: Foot,
  b: Foot,
  y0 = 0.86,
  y1 = 1.05,
  color = '#d0262e',
): void {
  const length = s1 - s0;
  if (length <= 0.01) return;
  quad(g, a, b, y0, y1, '#f1f2f4');
  const at = (t: number): Foot => [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t];
  abreLote(g);
  for (let block = Math.floor(s0 / STRIPE); block * STRIPE < s1; block++) {
    if (block % 2 !== 0) continue;
    const t0 = Math.max(0, (STRIPE * block - s0) / length);
    const t1 = Math.min(1, (STRIPE * block + STRIPE - s0) / length);
    quad(g, at(t0), at(t1), y0, y1, color);
  }
  fechaLote();
}
