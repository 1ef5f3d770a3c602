// The chequered strip at the start, and the gantry over it.

import { neonLine, quadW, strokeLine } from '../../../shapes.ts';
import type { Context, Point, View } from '../../../view.ts';

/**
 * Paints two rows of chequers across the road, then the gantry's posts and its neon beam above
 * them. Places are given along and across the track and become pixels through the view, so the
 * line follows the road's direction. The glow painter asks for the same beam, which keeps light
 * and tube together.
 */
const CELLS = 12;
/** Metres: length of a chequer, distance of the posts from the road, height of the beam. */
const CELL = 2.6;
const POST = 1.5;
const BEAM = 12;

export function drawStartLine(view: View, g: Context): void {
  const { track, pal, ppm } = view;
  if (!track || !pal) return;
  const width = (2 * track.halfWidth) / CELLS;
  for (const row of [0, 1]) {
    // Row 0 ends at gridS and row 1 begins there, so the line spans 2.6 metres to either side.
    const s = track.gridS + (row - 1) * CELL;
    for (let c = 0; c < CELLS; c++) {
      const u = -track.halfWidth + c * width;
      const first = track.pointAt(s, u);
      if (!view.onScreen(view.toScreen(first.x, 0, first.z), 14 * ppm)) continue;
      g.fillStyle = (row + c) % 2 === 1 ? '#F0F0F8' : '#14141C';
      quadW(view, g, [first, track.pointAt(s, u + width), track.pointAt(s + CELL, u + width), track.pointAt(s + CELL, u)], 0.05);
    }
  }
  const [left, right] = gantryBeam(view);
  for (const { foot, top } of [left, right]) strokeLine(g, foot, top, '#15151E', 0.4 * ppm);
  neonLine(view, g, left.top, right.top, pal.neon, 0.3 * ppm);
}

interface Post {
  foot: Point;
  top: Point;
}

/**
 * Needs a track, which callers check beforehand. The left post comes first.
 */
export function gantryBeam(view: View): [Post, Post] {
  const track = view.track!;
  const post = (side: number): Post => {
    const p = track.pointAt(track.gridS, side * (track.halfWidth + POST));
    return { foot: view.toScreen(p.x, 0, p.z), top: view.toScreen(p.x, BEAM, p.z) };
  };
  return [post(-1), post(1)];
}
