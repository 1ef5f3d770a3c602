// Smoke, sparks and dust as they pass the camera.

import { baked } from '../../../baked.ts';
import { hex } from '../../../colors.ts';
import type { Particle } from '../../../effects/particles.ts';
import { disc } from '../../../shapes.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { cam, paraCamera, tela } from '../camera.ts';
import { blend, bolha, clarao, type Channels } from '../road/ground-light.ts';

/** Metres over which all of it clears before the camera, and from which on a spark looks no larger: it is a grain, not a lamp. */
const CLEAR = 9;
const SPARK = 12;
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
  const r = Math.max(0.9, size * 0.17 * (0.35 + 0.65 * a) * (glow ? Math.min(s, cam.F / SPARK) : s));
  if (glow) ember(g, cor, px, py, r, a * near);
  else disc(g, px, py, 0.75 * r, `rgba(${cor},${0.9 * a * near})`);
}

/** Pixels a side of an ember's picture, and how far it shines and how large it is itself, against its radius. */
const EMBER = { side: 64, glow: 3.2, core: 1.1 };

/** A white-hot grain in its own light, as one picture: an explosion has sixty of them. */
function ember(g: Context, cor: Channels, x: number, y: number, r: number, alpha: number): void {
  const { side, glow, core } = EMBER;
  const picture = baked(`ember ${cor}`, side, side, (b) => {
    bolha(b, cor, 0, 0, side, side, 1);
    clarao(b, '255,248,225', side / 2, side / 2, ((core / glow) * side) / 2, 1);
  });
  const far = glow * r;
  // So small a thing has no pixels to be seen.
  g.imageSmoothingEnabled = !drawsInSoftware();
  blend(g, picture, x - far, y - far, 2 * far, 2 * far, alpha, 'lighter');
  g.imageSmoothingEnabled = true;
}
