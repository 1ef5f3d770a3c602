// Rain before the lens: streaks that fall with the wind, rings where drops burst on the ground. With a graphics card and live
// sprites `dressing/rain.ts` paints it instead.

import type { Context } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { Air } from './weather.ts';

export interface RainDrop {
  x: number;
  y: number;
  /** Factors of speed and length. */
  v: number;
  l: number;
}

export interface Splash {
  x: number;
  y: number;
  /** Age, 0 to 1. */
  t: number;
}

const MOST_SPLASHES = 60;

interface Rain extends Pick<Surface, 'R'>, Air {
  gotas: RainDrop[];
  respingos: Splash[];
}

/** Pixels to the right for each pixel of fall. */
export function slant({ vento }: Pick<Air, 'vento'>): number {
  return (vento.z - vento.x) * 0.25;
}

/** Drops burst below the pixel row of the horizon, if one is in the frame. */
export function chover(scene: Rain, g: Context, dt: number, horizon = 0): void {
  const { H } = scene.R;
  g.lineWidth = Math.max(1, H / 900);
  drawStreaks(scene, g, dt);
  drawSplashes(scene, g, dt, horizon);
}

function drawStreaks(scene: Rain, g: Context, dt: number): void {
  const { R, clima, gotas } = scene;
  const { W, H, quality } = R;
  const count = Math.round((quality > 0 ? 200 : 90) * clima.chuva + 40);
  while (gotas.length < count) {
    gotas.push({ x: Math.random() * W, y: Math.random() * H, v: 0.8 + 0.6 * Math.random(), l: 0.5 + 0.8 * Math.random() });
  }
  gotas.length = count;

  const lean = slant(scene);
  g.strokeStyle = `rgba(200,215,230,${(0.18 + 0.14 * clima.chuva).toFixed(3)})`;
  g.beginPath();
  for (const drop of gotas) {
    const fall = H * 1.6 * dt * drop.v;
    drop.y += fall;
    drop.x += fall * lean;
    if (drop.y > H) {
      drop.y -= H + 20;
      drop.x = Math.random() * W;
    }
    if (drop.x > W) drop.x -= W;
    else if (drop.x < 0) drop.x += W;
    const length = H * 0.035 * drop.l;
    g.moveTo(drop.x, drop.y);
    g.lineTo(drop.x - length * lean, drop.y - length);
  }
  g.stroke();
}

function drawSplashes({ R, clima, respingos }: Rain, g: Context, dt: number, horizon: number): void {
  const { W, H, quality } = R;
  const top = Math.max(0.15 * H, horizon + 0.04 * H);
  const fresh = Math.ceil(clima.chuva * (quality > 0 ? 30 : 8) * dt * 10);
  for (let i = 0; i < fresh && respingos.length < MOST_SPLASHES; i++) {
    respingos.push({ x: Math.random() * W, y: top + (H - top) * Math.random(), t: 0 });
  }

  g.strokeStyle = 'rgba(210,225,240,0.35)';
  g.beginPath();
  let alive = 0;
  for (const splash of respingos) {
    splash.t += 3.5 * dt;
    if (splash.t >= 1) continue;
    respingos[alive++] = splash;
    const r = Math.max(0.1, ((2 + 7 * Math.max(0, splash.t)) * H) / 1080);
    g.moveTo(splash.x + r, splash.y);
    g.ellipse(splash.x, splash.y, r, 0.45 * r, 0, 0, 2 * Math.PI);
  }
  respingos.length = alive;
  g.stroke();
}
