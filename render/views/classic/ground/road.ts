// The road layer: the scenery's own, or the city's ring of pavement, kerbs, asphalt and neon.

import type { TrackPalette } from '../../../../content/tracks.ts';
import { Rng } from '../../../../maths/numbers.ts';
import type { Track } from '../../../../sim/track.ts';
import { rgba, shade } from '../../../colors.ts';
import { roughen } from '../../../grain.ts';
import { neonLine, quadsW, quadW, strokeLine } from '../../../shapes.ts';
import type { Context, GroundPoint, Point } from '../../../view.ts';
import type { GroundView } from './ground-view.ts';
import { drawPuddles } from './puddles.ts';
import { drawStartLine } from './start-line.ts';
import { onStrip, type RoadStrip } from './strips.ts';
import { drawZones } from './zones.ts';

/**
 * Paints the road from the bottom up: pavement, cycle lane and kerb, then asphalt, puddles, light
 * and shade, edges with their tubes, dashes, zones and the start line. A scenery replaces all of
 * this with its own road. The strips in view are picked once and handed to each painter, which
 * turns them into quads or strokes. Whatever alternates or is scattered depends on a strip's index
 * in the track, so neighbouring tiles fit together.
 */
const ASPHALT = ['#3C3C40', '#414147'] as const;
const EDGE = ['#EDEDF5', '#C4304A'] as const;
const CYCLE_LANE = '#2E6E5C';
/** Metres above the road at which the neon tubes float. */
export const TUBE_HEIGHT = 1.9;

export function drawRoad(view: GroundView, g: Context): void {
  if (view.cena) {
    view.cena.pista(g);
    return;
  }
  const { track, pal } = view;
  if (!track || !pal) return;
  // Strips are filtered once here, because the painters below don't test them again.
  const strips = view.strips.filter((strip) => inView(view, strip));

  paintBands(view, g, strips, pal);
  paintAsphalt(view, g, strips);
  if (view.wet) drawPuddles(view, g, strips, pal);
  paintNeonSpill(view, g, strips, pal);
  paintEdgeShade(view, g, strips);
  paintEdges(view, g, strips, pal);
  paintCentreDashes(view, g, track);

  // Pads stay out of the tiles and are drawn over them in each frame instead.
  if (!view._assando) drawZones(view, g, track.pads, pal.neon2, 'pad');
  drawZones(view, g, track.jumps, '#FFC53D', 'ramp');
  drawZones(view, g, track.pits, '#0B0A10', 'slick');
  drawStartLine(view, g);
}

/** A strip is as wide as a screen: its middle and radius decide, not one of its corners. */
function inView(view: GroundView, { cx, cz, r }: RoadStrip): boolean {
  const { x, y } = view.toScreen(cx, 0, cz);
  // A metre of ground spans up to √2 metres of screen.
  const margin = (Math.SQRT2 * r + 3) * view.ppm;
  // With a radius of 10 metres the middle may lie about 17 metres of screen outside before the
  // strip is dropped.
  return x > -margin && x < view.W + margin && y > -margin && y < view.H + margin;
}

/** Alternations count strips of the track, never of the picture, so that they match from tile to tile. */
function parity(strip: RoadStrip): 0 | 1 {
  // Strips begin at every second point, so i / 2 is whole: 0, 2 and 4 give 0, 1 and 0.
  return ((strip.i / 2) % 2) as 0 | 1;
}

function paintBands(view: GroundView, g: Context, strips: readonly RoadStrip[], pal: TrackPalette): void {
  g.fillStyle = shade(pal.ground, 1, 46);
  // Each band is a full quad across the road, and the narrower ones cover its middle. Widest
  // first, or the pavement would hide the rest.
  quadsW(view, g, strips.map((strip) => strip.outer), -0.16);
  g.fillStyle = CYCLE_LANE;
  quadsW(view, g, strips.map((strip) => strip.cycle), -0.14);
  g.fillStyle = shade(pal.ground, 1, 30);
  quadsW(view, g, strips.map((strip) => strip.kerb), -0.12);
  g.fillStyle = 'rgba(233,247,240,0.40)';
  for (const { cycle, kerb } of strips.filter((s) => parity(s) === 0)) {
    // Corners 0 and 1 are the left side, 3 and 2 the right one, both in the direction of the
    // track.
    for (const [from, to] of [[0, 1], [3, 2]] as const) paintLaneDash(view, g, cycle[from], kerb[from], cycle[to], kerb[to]);
  }
}

/** A dash in the middle of the cycle lane, widened by the lane's own edge so that it has a width from every side. */
function paintLaneDash(
  view: GroundView,
  g: Context,
  outer0: GroundPoint,
  inner0: GroundPoint,
  outer1: GroundPoint,
  inner1: GroundPoint,
): void {
  const dx = outer0.x - inner0.x;
  const dz = outer0.z - inner0.z;
  // Scales the vector across the lane to 0.16 metres, so the dash is 0.32 wide. If both points
  // coincide, the 1 avoids a division by zero.
  const k = 0.16 / (Math.hypot(dx, dz) || 1);
  const beside = (a: GroundPoint, b: GroundPoint, side: number): GroundPoint => ({
    x: (a.x + b.x) / 2 + side * dx * k,
    z: (a.z + b.z) / 2 + side * dz * k,
  });
  quadW(
    view,
    g,
    [beside(outer0, inner0, -1), beside(outer1, inner1, -1), beside(outer1, inner1, 1), beside(outer0, inner0, 1)],
    -0.13,
  );
}

function paintAsphalt(view: GroundView, g: Context, strips: readonly RoadStrip[]): void {
  g.fillStyle = ASPHALT[0];
  quadsW(view, g, strips.map((strip) => strip.q), 0);
  g.fillStyle = ASPHALT[1];
  // Only the odd strips are painted over; the even ones keep the first tone.
  quadsW(view, g, strips.filter((strip) => parity(strip) === 1).map((strip) => strip.q), 0);
  roughen(view, g, 0.3, () => quadsW(view, g, strips.map((strip) => strip.q), 0));
  g.fillStyle = 'rgba(255,255,255,0.05)';
  for (const strip of strips) {
    if (parity(strip) !== 0) continue;
    // Seeded by the strip, so a strip cut by the border of two tiles gets the same flecks in both.
    const rng = new Rng(strip.i * 2654435761);
    for (let fleck = 0; fleck < 5; fleck++) {
      const u = rng.next();
      const at = onStrip(view, strip, u, rng.next(), 0.01);
      g.fillRect(at.x, at.y, 2, 2);
    }
  }
}

function paintNeonSpill(view: GroundView, g: Context, strips: readonly RoadStrip[], pal: TrackPalette): void {
  const stops = [
    [0, rgba(pal.neon, 0.05)],
    [0.28, rgba(pal.neon, 0)],
    [0.72, rgba(pal.neon2, 0)],
    [1, rgba(pal.neon2, 0.05)],
  ] as const;
  // The gradient is made for each strip, from its first left corner to its second right one, since
  // the road turns. Between 28 and 72 percent it is clear.
  for (const { q } of strips) {
    const a = view.toScreen(q[0].x, 0, q[0].z);
    const b = view.toScreen(q[2].x, 0, q[2].z);
    const spill = g.createLinearGradient(a.x, a.y, b.x, b.y);
    for (const [at, color] of stops) spill.addColorStop(at, color);
    g.fillStyle = spill;
    quadW(view, g, q, 0.01);
  }
}

/** The wall takes light from the road beside it. */
function paintEdgeShade(view: GroundView, g: Context, strips: readonly RoadStrip[]): void {
  g.strokeStyle = 'rgba(0,0,0,0.09)';
  // Pieces of one stroke, so that round ends join them without overlap.
  g.lineCap = 'round';
  // The three widths add up towards the edge: one layer out to 2.5 metres from it, two within 1.5
  // and three within 0.7, where about a quarter of the light is gone.
  for (const metres of [5, 3, 1.4]) {
    g.lineWidth = metres * view.ppm;
    g.beginPath();
    for (const { q } of strips) {
      for (const [from, to] of [[0, 1], [2, 3]] as const) {
        const a = view.toScreen(q[from].x, 0, q[from].z);
        const b = view.toScreen(q[to].x, 0, q[to].z);
        g.moveTo(a.x, a.y);
        g.lineTo(b.x, b.y);
      }
    }
    g.stroke();
  }
  // The context is shared with the painters that follow, which would otherwise get round ends.
  g.lineCap = 'butt';
}

function paintEdges(view: GroundView, g: Context, strips: readonly RoadStrip[], pal: TrackPalette): void {
  const lineWidth = Math.max(2, 0.22 * view.ppm);
  const tube = 0.16 * view.ppm;
  const at = (p: GroundPoint, y: number): Point => view.toScreen(p.x, y, p.z);
  for (const strip of strips) {
    // The corners run round the strip: a to b is the left edge, c to d the right one, backwards.
    const [a, b, c, d] = strip.q;
    strokeLine(g, at(a, 0), at(b, 0), EDGE[parity(strip)], lineWidth);
    strokeLine(g, at(c, 0), at(d, 0), EDGE[parity(strip)], lineWidth);
    neonLine(view, g, at(a, TUBE_HEIGHT), at(b, TUBE_HEIGHT), pal.neon, tube);
    neonLine(view, g, at(c, TUBE_HEIGHT), at(d, TUBE_HEIGHT), pal.neon2, tube);
  }
}

function paintCentreDashes(view: GroundView, g: Context, { pts, tan, n }: Track): void {
  const width = Math.max(1, 0.14 * view.ppm);
  // A dash starts at every twelfth centreline point and reaches 4 times the tangent, which leaves
  // the gaps.
  for (let i = 0; i < n; i += 12) {
    const p = pts[i]!;
    const t = tan[i]!;
    const from = view.toScreen(p.x, 0.02, p.z);
    if (!view.onScreen(from, 4 * view.ppm)) continue;
    strokeLine(g, from, view.toScreen(p.x + 4 * t.x, 0.02, p.z + 4 * t.z), 'rgba(235,235,255,0.32)', width);
  }
}
