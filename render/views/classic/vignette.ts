// The darkening towards the edges of the frame.

import { baked } from '../../baked.ts';
import type { Context } from '../../view.ts';

export function drawVignette(g: Context, W: number, H: number): void {
  const picture = baked('vignette', W, H, (v) => {
    // Clear out to 0.3 of the shorter side. At 1600 by 900 the shade runs from 270 to 1152 pixels,
    // so a corner, 918 away, gets about 0.44.
    const dark = v.createRadialGradient(W / 2, H / 2, 0.3 * Math.min(W, H), W / 2, H / 2, 0.72 * Math.max(W, H));
    dark.addColorStop(0, 'rgba(0,0,0,0)');
    dark.addColorStop(1, 'rgba(0,0,0,0.6)');
    v.fillStyle = dark;
    v.fillRect(0, 0, W, H);
  });
  g.drawImage(picture, 0, 0);
}
