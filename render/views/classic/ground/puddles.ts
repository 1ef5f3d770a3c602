// Puddles of a wet road: two painted pictures, laid in the same places every lap.

import type { TrackPalette } from '../../../../content/tracks.ts';
import { Rng } from '../../../../maths/numbers.ts';
import { baked } from '../../../baked.ts';
import { rgba } from '../../../colors.ts';
import { oval } from '../../../shapes.ts';
import type { Context } from '../../../view.ts';
import type { GroundView } from './ground-view.ts';
import { onStrip, type RoadStrip } from './strips.ts';

interface PuddleSpot {
  /** Across the asphalt from its left edge, and along the strip, 0 to 1. */
  u: number;
  v: number;
  /** Metres. */
  r: number;
  neon: 'neon' | 'neon2';
}

export function drawPuddles(view: GroundView, g: Context, strips: readonly RoadStrip[], pal: TrackPalette): void {
  for (const strip of strips) {
    const spot = puddleFor(strip.i);
    if (!spot) continue;
    const at = onStrip(view, strip, spot.u, spot.v, 0.012);
    const w = 2 * spot.r * view.ppm;
    const h = 0.42 * w;
    if (at.x < -w || at.x > view.W + w) continue;
    g.drawImage(puddle(pal[spot.neon]), at.x - w / 2, at.y - h / 2, w, h);
  }
}

/** The puddle of the strip that begins at a centreline point; most have none. */
function puddleFor(i: number): PuddleSpot | null {
  const rng = new Rng(i * 40503 + 7);
  if (rng.next() > 0.3) return null;
  const u = 0.12 + 0.28 * rng.next();
  const left = rng.next() >= 0.5;
  const v = rng.next();
  const r = 0.9 + 2.2 * rng.next();
  return { u: left ? u : 1 - u, v, r, neon: rng.next() < 0.5 ? 'neon' : 'neon2' };
}

function puddle(color: string): CanvasImageSource {
  return baked(`puddle ${color}`, 128, 128, (g) => {
    const water = g.createRadialGradient(64, 64, 0, 64, 64, 64);
    water.addColorStop(0, 'rgba(12,12,20,0.62)');
    water.addColorStop(0.72, 'rgba(16,16,26,0.32)');
    water.addColorStop(1, 'rgba(16,16,26,0)');
    g.fillStyle = water;
    g.fillRect(0, 0, 128, 128);
    const mirrored = g.createLinearGradient(0, 40, 0, 88);
    mirrored.addColorStop(0, rgba(color, 0));
    mirrored.addColorStop(0.5, rgba(color, 0.2));
    mirrored.addColorStop(1, rgba(color, 0));
    oval(g, 64, 64, 40, 24, mirrored);
  });
}
