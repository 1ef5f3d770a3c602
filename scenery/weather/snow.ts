// Snow before the lens, in three layers.

import type { Context } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import { slant } from './rain.ts';
import type { Air } from './weather.ts';

export interface SnowFlake {
  x: number;
  y: number;
  /** Layer, from far to near. */
  c: number;
  /** Phase of its sway. */
  f: number;
}

/** Size in pixels at 1080 rows, fall in screen heights a second. */
const LAYERS = [
  { size: 2.4, fall: 0.06, color: 'rgba(250,252,255,0.6)' },
  { size: 4, fall: 0.1, color: 'rgba(250,252,255,0.8)' },
  { size: 6.5, fall: 0.17, color: 'rgba(250,252,255,0.95)' },
];
/** Pixels beyond the rim where flakes leave and enter. */
const RIM = 6;

interface Snow extends Pick<Surface, 'R'>, Air {
  flocos?: SnowFlake[];
  /** Seconds that it has snowed. */
  tNeve?: number;
}

export function nevar(scene: Snow, g: Context, frameTime: number): void {
  const { W, H, quality } = scene.R;
  const dt = Math.min(0.1, Math.max(0, frameTime));
  const scale = H / 1080;
  const flakes = (scene.flocos ??= []);
  const most = (quality > 0 ? 420 : 180) * (scene.clima.neve ?? 1) + 40;
  const count = Math.round((most * W * H) / (1920 * 1080) + 60);
  while (flakes.length < count) {
    flakes.push({ x: Math.random() * W, y: Math.random() * H, c: Math.floor(3 * Math.random()), f: 6.283 * Math.random() });
  }
  flakes.length = count;

  const time = (scene.tNeve = (scene.tNeve ?? 0) + dt);
  const drift = slant(scene) * 1.2;
  LAYERS.forEach(({ size, fall, color }, layer) => {
    const r = (size / 2) * Math.max(0.6, scale);
    const down = fall * H * dt;
    g.fillStyle = color;
    g.beginPath();
    for (const flake of flakes) {
      if (flake.c !== layer) continue;
      flake.y += down;
      flake.x += down * drift + Math.sin(1.3 * time + flake.f) * 0.35 * scale;
      if (flake.y > H + RIM) {
        flake.y = -RIM;
        flake.x = Math.random() * W;
      }
      if (flake.x > W + RIM) flake.x -= W + 2 * RIM;
      else if (flake.x < -RIM) flake.x += W + 2 * RIM;
      g.moveTo(flake.x + r, flake.y);
      g.arc(flake.x, flake.y, r, 0, 2 * Math.PI);
    }
    g.fill();
  });
}
