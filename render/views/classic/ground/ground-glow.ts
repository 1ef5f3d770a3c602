// The glow of what the tiles hold. Glow buffers are empty at every frame, so it is stroked anew.

import { TUNE } from '../../../cars/tune.ts';
import { rgba } from '../../../colors.ts';
import { strokeLine } from '../../../shapes.ts';
import type { GroundView } from './ground-view.ts';
import { LIP_GLOW } from './ramp.ts';
import { TUBE_HEIGHT } from './road.ts';
import { gantryBeam } from './start-line.ts';

/**
 * Strokes light into the glow buffers for the neon tubes, the gantry beam and the lips of the
 * ramps, at the same places where the road layer paints the solid parts. It leaves at once when a
 * scenery draws the road or when there is no track or palette. Strips out of sight are dropped
 * once, then each side of the road is gathered into one path and stroked once. Tubes and beam go
 * to gg, lips to ggG.
 */
export function drawChaoBrilho(view: GroundView): void {
  const { track, pal, ppm, gg } = view;
  if (view.cena || !track || !pal) return;
  const seen = view.strips.filter(({ q }) => view.onScreen(view.toScreen(q[0].x, 0, q[0].z), 26 * ppm));
  for (const [color, from, to] of [
    [pal.neon, 0, 1],
    [pal.neon2, 2, 3],
  ] as const) {
    gg.strokeStyle = rgba(color, 0.75);
    gg.lineWidth = Math.max(2, 0.48 * ppm);
    gg.beginPath();
    for (const { q } of seen) {
      const a = view.toScreen(q[from].x, TUBE_HEIGHT, q[from].z);
      const b = view.toScreen(q[to].x, TUBE_HEIGHT, q[to].z);
      gg.moveTo(a.x, a.y);
      gg.lineTo(b.x, b.y);
    }
    gg.stroke();
  }

  const corner = track.pointAt(track.gridS, -track.halfWidth);
  if (view.onScreen(view.toScreen(corner.x, 0, corner.z), 14 * ppm)) {
    const [left, right] = gantryBeam(view);
    strokeLine(gg, left.top, right.top, rgba(pal.neon, 0.75), Math.max(2, 0.9 * ppm));
  }
  for (const zone of track.jumps) {
    const middle = track.pointAt(zone.s + zone.len / 2, zone.u);
    if (!view.onScreen(view.toScreen(middle.x, 0, middle.z), 14 * ppm)) continue;
    // The lip is the far end of the zone, where the plate has climbed to the full rampRise.
    const a = track.pointAt(zone.s + zone.len, zone.u - zone.w);
    const b = track.pointAt(zone.s + zone.len, zone.u + zone.w);
    const lip = [view.toScreen(a.x, TUNE.rampRise, a.z), view.toScreen(b.x, TUNE.rampRise, b.z)] as const;
    strokeLine(view.ggG, ...lip, LIP_GLOW, Math.max(2, 0.32 * ppm));
  }
}
