// Lakes and harbours: ripples near the camera, and more and more of the sky towards the horizon.

import { css, hex, mix, stops, type Triple } from '../../../colors.ts';
import { withState, type Context } from '../../../view.ts';
import { groundPath } from '../batch.ts';
import { cam, horizonRow, LONGE, perto } from '../camera.ts';
import { mundo } from '../world.ts';
import { texturaChao } from './textures.ts';

const BLUE: Triple = [42, 93, 134];
/** Shares of the sky in the water by the metres to it. */
const SKY = [[LONGE, 0.72], [120, 0.46], [50, 0.24], [20, 0.1], [8, 0]] as const;
/** Two sizes of ripples, so that they don't repeat. */
const RIPPLES = [{ metres: 15, alpha: 0.5 }, { metres: 41, alpha: 0.2 }];

/** `around` are triangles around the camera, where there are textures for them. */
export function paintWater(g: Context, around: number[] | null): void {
  const water = groundPath(mundo.agua.filter(({ cx, cz, r }) => perto(cx, cz, LONGE + r, r)).map(({ o }) => o.p));
  if (!water) return;
  g.fillStyle = surfaceColor(g);
  g.fill(water);
  if (!around) return;
  withState(g, () => {
    g.clip(water);
    texturaChao(g, RIPPLES.map((size) => ({ name: 'agua', at: around, ...size })));
  });
}

function surfaceColor(g: Context): CanvasGradient {
  const [top, bottom] = [horizonRow(), cam.H];
  const sky = hex(mundo.ceu[1]);
  const rows = SKY.map(([metres, share]): [number, string] => {
    const row = top + (cam.F * cam.y) / metres;
    return [Math.min(1, Math.max(0, (row - top) / Math.max(1, bottom - top))), css(mix(BLUE, sky, share))];
  });
  return stops(g.createLinearGradient(0, top, 0, Math.max(bottom, top + 1)), ...rows);
}
