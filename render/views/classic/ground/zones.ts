// Paint on the road that marks where it does something to a car: boost pads, ramps, oil.

import type { Track, TrackZone } from '../../../../sim/track.ts';
import { rgba } from '../../../colors.ts';
import { poly, quadW, type Quad } from '../../../shapes.ts';
import type { Context, Point, View } from '../../../view.ts';
import { drawRamp } from './ramp.ts';

/** Metres. */
const CELL = 4;
/**
 * Metres from the shoulders of an arrowhead to its tip; its tails start 0.45 of this, 1.44 m,
 * behind the shoulders.
 */
const REACH = 3.2;

/**
 * Paints nothing while the view has no track. The kind holds for the whole list, and the colour
 * only shows on pads: ramps are not given it and oil has its own.
 */
export function drawZones(
  view: View,
  g: Context,
  zones: readonly TrackZone[],
  color: string,
  kind: 'pad' | 'ramp' | 'slick',
): void {
  const { track } = view;
  if (!track) return;
  for (const zone of zones) {
    if (kind === 'ramp') drawRamp(view, g, track, zone);
    else paintCells(view, g, track, zone, color, kind);
  }
}

function paintCells(view: View, g: Context, track: Track, zone: TrackZone, color: string, kind: 'pad' | 'slick'): void {
  // Whole cells fill the zone exactly, so their length gives way: 10 m become 3 cells of 3.33 m,
  // and 3 m still get 2 of 1.5 m.
  const cells = Math.max(2, Math.round(zone.len / CELL));
  const length = zone.len / cells;
  for (let k = 0; k < cells; k++) {
    const s = zone.s + k * length;
    const first = track.pointAt(s, zone.u - zone.w);
    // One corner stands for the whole cell, so the margin of 10 m has to cover the rest of it.
    if (!view.onScreen(view.toScreen(first.x, 0, first.z), 10 * view.ppm)) continue;
    const cell: Quad = [
      first,
      track.pointAt(s, zone.u + zone.w),
      track.pointAt(s + length, zone.u + zone.w),
      track.pointAt(s + length, zone.u - zone.w),
    ];
    if (kind === 'slick') {
      g.fillStyle = 'rgba(8,7,12,0.86)';
      quadW(view, g, cell, 0.03);
      g.fillStyle = rgba('#9B5BFF', 0.16);
      quadW(view, g, cell, 0.04);
      continue;
    }
    // A wave of light runs down the pad.
    const pulse = 0.5 + 0.5 * Math.sin(7 * view.time - 0.9 * k);
    // The pulse swings between 0 and 1, which takes the fill from 0.05 to 0.12 and the arrowhead
    // from 0.35 to 0.95. A cell lags 0.9 radians behind the one before it.
    g.fillStyle = rgba(color, 0.05 + 0.07 * pulse);
    quadW(view, g, cell, 0.03);
    chevron(view, g, track, s, zone, color, 0.35 + 0.6 * pulse);
  }
}

/** An arrowhead on the road that points the way of travel. */
function chevron(view: View, g: Context, track: Track, s: number, zone: TrackZone, color: string, alpha: number): void {
  const half = 0.82 * zone.w;
  const at = (along: number, across: number): Point => {
    const p = track.pointAt(s + along, zone.u + across);
    return view.toScreen(p.x, 0.05, p.z);
  };
  const tip = at(REACH, 0);
  if (!view.onScreen(tip, 8 * view.ppm)) return;
  const back = -0.45 * REACH;
  // The tip is listed twice on purpose: the outline is two slim triangles, one from each side,
  // that meet there and leave the middle open.
  const shape = [at(0, half), tip, at(0, -half), at(back, -half), tip, at(back, half)];
  g.fillStyle = rgba(color, alpha);
  poly(g, shape);
  view.ggG.fillStyle = rgba(color, 0.55 * alpha);
  poly(view.ggG, shape);
}
