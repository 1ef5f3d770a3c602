// A ramp: a welded steel plate that climbs from the road to a lip.

import { smoothstep } from '../../../../maths/numbers.ts';
import type { Track, TrackZone } from '../../../../sim/track.ts';
import { TUNE } from '../../../cars/tune.ts';
import { disc, poly, strokeLine } from '../../../shapes.ts';
import type { Context, Point, View } from '../../../view.ts';

/**
 * Draws a ramp from back to front: side walls, deck, striped foot, tread, welds, bolts and at last
 * the lip. All of it hangs on one helper that turns a place on the plate into a pixel, with the
 * height taken from the deck's curve unless given. Later parts lie on top of earlier ones, so the
 * order of painting matters.
 */
const STRIPES = ['rgba(20,20,28,0.92)', 'rgba(255,197,61,0.92)'] as const;
const BEADS = ['rgba(22,22,32,0.9)', 'rgba(178,178,198,0.95)'] as const;
export const LIP_GLOW = 'rgba(255,197,61,0.55)';

export function drawRamp(view: View, g: Context, track: Track, zone: TrackZone): void {
  // The grid follows the size of the zone but never gets coarser than 8 by 4: a zone 8 metres long
  // has 10 rows.
  const rows = Math.max(8, Math.round(zone.len / 0.8));
  const columns = Math.max(4, Math.round(1.1 * zone.w));
  const { ppm } = view;
  /** A point of the plate: t from foot to lip, v from −1 to +1 across. */
  const node = (t: number, v: number, height = deckHeight(t)): Point => {
    const p = track.pointAt(zone.s + t * zone.len, zone.u + v * zone.w);
    return view.toScreen(p.x, height, p.z);
  };
  // The middle of the plate at road height decides, before any edge is worked out.
  if (!view.onScreen(node(0.5, 0, 0), 14 * ppm)) return;

  const steps = Array.from({ length: rows + 1 }, (_, i) => i / rows);
  const left = steps.map((t) => node(t, -1));
  const right = steps.map((t) => node(t, 1));
  const foot = left[0]!;
  const lipLeft = left[rows]!;
  const lipRight = right[rows]!;

  for (const [edge, v] of [[left, -1], [right, 1]] as const) {
    g.fillStyle = gradient(g, edge[0]!, edge[rows]!, ['#101016', '#24242E']);
    // The outline climbs along the deck and returns along the road, hence the reversed points.
    poly(g, [...edge, ...steps.map((t) => node(t, v, 0)).reverse()]);
  }
  g.fillStyle = gradient(g, foot, lipLeft, ['#2B2B36', '#42424F', '#5E5E6B'], 0.55);
  poly(g, [...left, ...[...right].reverse()]);

  // Cells that share a band run together into diagonal bars.
  const striped = Math.max(2, Math.round(0.34 * rows));
  const across = (j: number): number => -1 + (2 * j) / columns;
  for (let i = 0; i < striped; i++) {
    for (let j = 0; j < columns; j++) {
      // The sum of row and column picks the band: 0 and 1 are dark, 2 and 3 yellow, 4 and 5 dark
      // again.
      g.fillStyle = STRIPES[(Math.floor((i + j) / 1.7) % 2) as 0 | 1];
      const [t0, t1] = [i / rows, (i + 1) / rows];
      poly(g, [node(t0, across(j)), node(t0, across(j + 1)), node(t1, across(j + 1)), node(t1, across(j))]);
    }
  }
  const tread = Math.max(1, 0.04 * ppm);
  for (let i = striped; i < rows; i++) {
    // Odd rows start one column later, which staggers the marks.
    for (let j = i % 2; j < columns; j += 2) {
      strokeLine(g, node(i / rows, across(j)), node((i + 0.7) / rows, across(j + 0.7)), 'rgba(255,255,255,0.055)', tread);
    }
  }
  paintWelds(g, node, striped / rows, 3 * columns, Math.max(0.9, 0.055 * ppm));
  const bolt = Math.max(1.3, 0.085 * ppm);
  for (let i = 1; i < rows; i += 2) {
    for (const v of [-0.93, 0.93]) {
      const { x, y } = node(i / rows, v);
      disc(g, x, y, bolt, '#7A7A8A');
      disc(g, x, y, 0.45 * bolt, '#15151E');
    }
  }
  strokeLine(g, lipLeft, lipRight, '#CFCFDC', Math.max(2, 0.17 * ppm));
  strokeLine(g, lipLeft, lipRight, 'rgba(255,197,61,0.95)', Math.max(1.5, 0.075 * ppm));
  // While a tile is painted ggG is the sink, so this glow is lost there and stroked again for each
  // frame.
  strokeLine(view.ggG, lipLeft, lipRight, LIP_GLOW, Math.max(2, 0.32 * ppm));
}

function deckHeight(t: number): number {
  // The mean of a smooth curve and a straight slope, 0 at the foot and rampRise at the lip.
  return TUNE.rampRise * (smoothstep(t) + t) / 2;
}

/** Three seams of overlapping beads across the bare plate. */
function paintWelds(g: Context, node: (t: number, v: number) => Point, from: number, beads: number, r: number): void {
  // The seams split the bare part in four: from 0.3 they lie at 0.475, 0.65 and 0.825.
  for (const k of [1, 2, 3]) {
    const t = from + (k / 4) * (1 - from);
    for (let b = 0; b <= beads; b++) {
      const { x, y } = node(t, -1 + (2 * b) / beads);
      disc(g, x, y, r, BEADS[(b % 2) as 0 | 1]);
    }
  }
}

function gradient(g: Context, a: Point, b: Point, colors: readonly string[], middle = 0.5): CanvasGradient {
  const fill = g.createLinearGradient(a.x, a.y, b.x, b.y);
  // Only colours between the first and the last use the middle stop, so two colours ignore it.
  colors.forEach((color, i) => fill.addColorStop(i === 0 ? 0 : i === colors.length - 1 ? 1 : middle, color));
  return fill;
}
