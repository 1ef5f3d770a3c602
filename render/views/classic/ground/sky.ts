// The background where no ground tile covers the screen: sky, stars, haze and the far ground.

import type { TrackPalette } from '../../../../content/tracks.ts';
import { Rng } from '../../../../maths/numbers.ts';
import { baked } from '../../../baked.ts';
import { rgba } from '../../../colors.ts';
import { HORIZON } from '../../../projection.ts';
import type { Context, View } from '../../../view.ts';

/**
 * Lays three baked pictures over each other: the sky, a strip of stars that slides with the
 * camera, and the haze with the far ground. The painters below run when a picture has to be baked,
 * while a frame only copies. The horizon comes last because its ground must cover what lies below.
 */
const STARS = { count: 130, seed: 7331, band: 0.42, reach: 0.55, size: 2 };
/** Share of the camera's way that the stars follow. */
const PARALLAX = 0.05;

export function drawSky(view: View, g: Context, W: number, H: number, pal: TrackPalette): void {
  g.drawImage(baked('sky', W, H, (b) => paintSky(b, W, H, pal), pal), 0, 0);
  // Just tall enough for the lowest star and its size: a frame 720 high needs 169 pixels.
  const height = Math.max(1, Math.ceil(STARS.band * STARS.reach * H) + 2);
  const stars = baked('stars', W, height, (b) => paintStars(b, W, H));
  // The remainder keeps the sign of the way, so W is added and taken out again: −30 in a width of
  // 800 becomes 770.
  const offset = Math.trunc((((-view.cam.x * view.ppm * PARALLAX) % W) + W) % W);
  g.drawImage(stars, offset, 0);
  // The second copy fills the gap left of the first.
  if (offset > 0) g.drawImage(stars, offset - W, 0);
  g.drawImage(baked('horizon', W, H, (b) => paintHorizon(b, W, H, pal), pal), 0, 0);
}

function paintSky(g: Context, W: number, H: number, pal: TrackPalette): void {
  const fill = g.createLinearGradient(0, 0, 0, 0.72 * H);
  fill.addColorStop(0, pal.sky[0]);
  fill.addColorStop(0.62, pal.sky[1]);
  fill.addColorStop(1, pal.ground);
  g.fillStyle = fill;
  g.fillRect(0, 0, W, H);
}

function paintStars(g: Context, W: number, H: number): void {
  // A fixed seed puts the stars in the same places whenever the picture is baked.
  const rng = new Rng(STARS.seed);
  for (let i = 0; i < STARS.count; i++) {
    const x = rng.next();
    const y = STARS.band * rng.next();
    g.fillStyle = `rgba(255,255,255,${rng.range(0.2, 1) * 0.42})`;
    g.fillRect(Math.trunc(x * W), Math.trunc(y * H * STARS.reach), STARS.size, STARS.size);
  }
}

function paintHorizon(g: Context, W: number, H: number, pal: TrackPalette): void {
  const haze = pal.haze || pal.neon;
  const fill = g.createLinearGradient(0, 0.28 * H, 0, 0.62 * H);
  fill.addColorStop(0, rgba(haze, 0));
  fill.addColorStop(0.62, rgba(haze, 0.22));
  fill.addColorStop(1, rgba(haze, 0));
  g.fillStyle = fill;
  g.fillRect(0, 0.28 * H, W, 0.34 * H);
  g.fillStyle = pal.ground;
  g.fillRect(0, HORIZON * H, W, H);
}
