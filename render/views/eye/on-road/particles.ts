// Smoke, sparks and dust as they pass the camera.

import { clamp } from '../../../../maths/numbers.ts';
import { baked } from '../../../baked.ts';
import { hex } from '../../../colors.ts';
import type { Particle } from '../../../effects/particles.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';
import { cam, paraCamera, PERTO, tela } from '../camera.ts';
import { blend, bolha, type Channels } from '../road/ground-light.ts';
import { smokePuff } from './smoke.ts';

/** Metres over which all of it clears before the camera. */
const CLEAR = 9;
/** One looks through all puffs of a cloud at once: the densest, and the darkest channel of its colour before the sky and over the road. It rises out of what burns, and is whole after this part of its life. */
const SMOKE = { densest: 1.6, sky: 74, road: 26, rises: 7 };
/** What smoke leaves to be seen of the player's car behind it, and the metres around it that it keeps free. */
const HERO = { covered: 0.2, around: 2.4 };

/** Of the colours that particles have: there are few, and hundreds of particles. */
const channels = new Map<string, Channels>();

function channelsOf(color: string, darkest = 0): Channels {
  const key = `${color} ${darkest}`;
  let known = channels.get(key);
  if (!known) channels.set(key, (known = hex(color).map((channel) => Math.max(darkest, channel)).join()));
  return known;
}

export function particula(g: Context, p: Readonly<Particle>): void {
  const { x, y, z, life, max, size, color, smoke, glow, dens } = p;
  const seen = paraCamera(x, y, z);
  const depth = seen[1];
  if (depth < 0.8) return;
  const a = Math.max(0, life / max);
  // One drives through a cloud, not against a wall.
  const near = Math.min(1, (depth - 0.8) / CLEAR);
  const s = cam.F / depth;
  const [px, py] = tela(seen);
  const cloud = (r: number, alpha: number): void => {
    const left = alpha * near * (cam.above ? clearOfHero(px, py, depth, r) : 1);
    if (left < 0.004 || r > 3 * cam.F) return;
    smokePuff(g, channelsOf(color, smoke ? (cam.above ? SMOKE.road : SMOKE.sky) : 0), px, py, r, left, p.max);
  };
  if (smoke) cloud(Math.max(1.5, size * s * 0.3 * (0.5 + 1.7 * (1 - a))), Math.min(0.85, 0.32 * a * Math.min(SMOKE.densest, dens)) * Math.min(1, SMOKE.rises * (1 - a)));
  else if (glow) spark(g, p, [px, py], s, a * near);
  else if (size >= 1.5) cloud(Math.max(2, size * s * 0.42 * (0.55 + 1.6 * (1 - a))), Math.min(0.6, 0.5 * a));
  else debris(g, p, px, py, s, a * near);
}

/** The share of a puff that is left where it lies before the player's own car. */
function clearOfHero(px: number, py: number, depth: number, r: number): number {
  const { heroi } = cam;
  if (!heroi) return 1;
  const own = paraCamera(heroi.x, 1 + (heroi.y || 0), heroi.z);
  if (depth > own[1] + 1) return 1;
  const [x, y] = tela(own);
  const free = (HERO.around * cam.F) / own[1];
  return clamp((Math.hypot(px - x, py - y) - free) / r, HERO.covered, 1);
}

/** Seconds of its way that one sees of a spark, and m/s below which it only glows where it is. */
const EXPOSURE = 0.022;
const SLOW = 3;
/** Shares of the frame's height: how thick and how long a spark may look. It is a grain, not a lamp. */
const LARGEST = { thick: 0.0042, long: 0.11 };
/** Pixels of its picture. */
const STREAK = { long: 64, high: 16 };

/** A white-hot grain, drawn out along its way past the camera. */
function spark(g: Context, { x, y, z, vx, vy, vz, size, color }: Readonly<Particle>, [px, py]: readonly [number, number], s: number, alpha: number): void {
  const thick = clamp(0.055 * size * s, 0.8, LARGEST.thick * cam.H);
  const cor = channelsOf(color);
  if (Math.hypot(vx, vy, vz) < SLOW) {
    const r = Math.min(0.17 * size * s, 9 * thick);
    bolha(g, cor, px - r, py - r, 2 * r, 2 * r, alpha, 'lighter');
    return;
  }
  const { heroi } = cam;
  const before = paraCamera(x - (vx - (heroi?.vx ?? 0)) * EXPOSURE, y - vy * EXPOSURE, z - (vz - (heroi?.vz ?? 0)) * EXPOSURE);
  if (before[1] < PERTO) return;
  const [bx, by] = tela(before);
  const long = clamp(Math.hypot(px - bx, py - by), 7 * thick, LARGEST.long * cam.H);
  const { long: w, high: h } = STREAK;
  const picture = baked(`streak ${cor}`, w, h, (b) => {
    for (let i = 0; i < 24; i++) {
      const r = (h / 2) * (0.35 + (0.65 * i) / 23);
      bolha(b, cor, h / 2 + ((w - h) * i) / 23 - r, h / 2 - r, 2 * r, 2 * r, 0.02 + (0.3 * i) / 23, 'lighter');
    }
    bolha(b, '255,246,220', 0.45 * w, 0.3 * h, 0.5 * w, 0.4 * h, 1, 'lighter');
  });
  withState(g, () => {
    // So small a thing has no pixels to be seen.
    g.imageSmoothingEnabled = !drawsInSoftware();
    g.translate(px, py);
    g.rotate(Math.atan2(py - by, px - bx));
    blend(g, picture, -long, -1.8 * thick, long + thick, 3.6 * thick, alpha, 'lighter');
  });
}

/** A torn piece that tumbles as it flies. */
function debris(g: Context, { size, color, life, max }: Readonly<Particle>, px: number, py: number, s: number, alpha: number): void {
  const r = Math.min(0.16 * size * s, 0.009 * cam.H);
  const turn = 40 * max + 11 * life;
  const [along, across] = [Math.cos(turn) * r, Math.sin(turn) * r];
  const flat = 0.25 + 0.5 * Math.abs(Math.sin(1.7 * turn));
  g.fillStyle = `rgba(${channelsOf(color)},${(0.9 * alpha).toFixed(2)})`;
  g.beginPath();
  g.moveTo(px + along, py + across);
  g.lineTo(px - across * flat, py + along * flat);
  g.lineTo(px - 0.7 * along, py - 0.7 * across);
  g.lineTo(px + across * 0.6 * flat, py - along * 0.6 * flat);
  g.fill();
}
