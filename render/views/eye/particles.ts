// Smoke, sparks and dust as they pass the camera.

import { hex } from '../../colors.ts';
import type { Particle } from '../../effects/particles.ts';
import { disc } from '../../shapes.ts';
import type { Context } from '../../view.ts';
import { cam, paraCamera, tela } from './camera.ts';
import { bolha, clarao, type Channels } from './ground-light.ts';

/** Metres over which all of it clears before the camera. */
const CLEAR = 9;
/** One looks through all puffs of a cloud at once: the densest, and the darkest channel of its colour before the sky and over the road. */
const SMOKE = { densest: 1.6, sky: 74, road: 26 };

/** Of the colours that particles have: there are few, and hundreds of particles. */
const channels = new Map<string, Channels>();

function channelsOf(color: string, darkest = 0): Channels {
  const key = `${color} ${darkest}`;
  let known = channels.get(key);
  if (!known) channels.set(key, (known = hex(color).map((channel) => Math.max(darkest, channel)).join()));
  return known;
}

export function particula(g: Context, { x, y, z, life, max, size, color, smoke, glow, dens }: Readonly<Particle>): void {
  const p = paraCamera(x, y, z);
  if (p[1] < 0.8) return;
  const a = Math.max(0, life / max);
  // One drives through a cloud, not against a wall.
  const near = Math.min(1, (p[1] - 0.8) / CLEAR);
  const s = cam.F / p[1];
  const [px, py] = tela(p);
  const cor = channelsOf(color, smoke ? (cam.above ? SMOKE.road : SMOKE.sky) : 0);
  const cloud = (r: number, alpha: number): void => {
    if (alpha * near >= 0.004 && r <= 3 * cam.F) bolha(g, cor, px - r, py - r, 2 * r, 2 * r, alpha * near);
  };
  if (smoke) {
    cloud(Math.max(1.5, size * s * 0.3 * (0.5 + 1.7 * (1 - a))), Math.min(0.85, 0.32 * a * Math.min(SMOKE.densest, dens)));
    return;
  }
  if (!glow && size >= 1.5) {
    cloud(Math.max(2, size * s * 0.42 * (0.55 + 1.6 * (1 - a))), Math.min(0.6, 0.5 * a));
    return;
  }
  const r = Math.max(0.9, size * s * 0.17 * (0.35 + 0.65 * a));
  if (glow) clarao(g, cor, px, py, 3.2 * r, a * near);
  disc(g, px, py, 0.75 * r, glow ? `rgba(255,248,225,${0.95 * a * near})` : `rgba(${cor},${0.9 * a * near})`);
}
