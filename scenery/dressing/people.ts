// Cats on foot: how they stand about, stir when places change and shy away from explosions. A race that begins before the live
// sprites have come shows those of `people/trackside.ts`.

import type { Explosion } from '../../render/effects/stage.ts';
import { lightOf } from '../../render/effects/light.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { withState, type Context, type GroundPoint, type Point } from '../../render/view.ts';
import { SOMBRA, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import { copyKept, keeps, type Reach } from './kept.ts';
import type { EnvPerson } from './place-people.ts';
import { spriteScales } from './scales.ts';
import { pronto, reachOf, spr } from './sprites.ts';

/** Metres from the camera within which people react. */
const REACH = 90;
const MOST = 0.15;
/** Seconds in which an explosion frightens, metres around it, and metres that people jump back. */
const FRIGHT = { seconds: 0.35, reach: 18, jump: 0.5 };

type CrowdScene = Surface & Air;

export function desenhaPessoaAmb({ R, clima, t }: CrowdScene, g: Context, person: EnvPerson): void {
  const { ppm } = R;
  const at = R.toScreen(person.x + person.rx, 0, person.z + person.rz);
  if (at.x < -60 || at.x > R.W + 60 || at.y < -10 || at.y > R.H + 120) return;
  const hpx = person.alt * ISO_H * ppm * spriteScales.gente;
  const frame = person.anim[frameOf(person, t)]!;
  const sun = clima.sombra > 0.05 && R.lod < 2 ? clima.sombra : 0;
  if (keeps(R) && person.recua <= 0 && pronto(frame)) {
    const whole = Math.round(hpx);
    const scale = (ppm * whole) / hpx;
    copyKept(g, `person ${person.n}`, `${frame} ${person.flip} ${whole} ${sun}`, reachWithShadow(person, frame, whole, scale), at, (to, foot) => {
      paintShadows(to, foot, person, scale, sun);
      spr(to, frame, foot.x, foot.y, whole, person.flip);
    });
  } else {
    paintShadows(g, at, person, ppm, sun);
    const own = t * person.vel + person.fase;
    const lift = Math.max(0, Math.sin(4.2 * own)) * person.reage ** 2 * 0.05 + Math.sin(0.9 * own) * 0.004;
    spr(g, frame, at.x, at.y - hpx * lift, hpx * (1 - 0.04 * person.recua), person.flip);
  }

  const flash = person.ref?.flash ?? 0;
  if (flash <= 0) return;
  const light = lightOf('camera flash', [[0, '#fff'], [1, 'rgba(255,255,255,0)']]);
  withState(g, () => {
    g.globalAlpha *= Math.min(1, flash);
    g.drawImage(light, at.x - 1.4 * ppm, at.y - 0.85 * hpx - 1.4 * ppm, 2.8 * ppm, 2.8 * ppm);
  });
}

/** Half the size of the shadow around the feet, and length and width of the one that the sun casts: metres, the length for each metre of height. */
const SHADOW = { rx: 0.38, ry: 0.17, long: 0.8, wide: 0.3 };

function paintShadows(g: Context, { x, y }: Point, { alt }: EnvPerson, ppm: number, sun: number): void {
  const shadow = lightOf('under a person', [[0, 'rgba(0,0,0,0.4)'], [0.62, 'rgba(0,0,0,0.24)'], [1, 'rgba(0,0,0,0)']]);
  const [rx, ry] = [SHADOW.rx * ppm, SHADOW.ry * ppm];
  g.drawImage(shadow, x - rx, y - ry, 2 * rx, 2 * ry);
  const { x: dx, y: dy } = shadowEnd(alt, ppm);
  const long = Math.hypot(dx, dy);
  if (sun === 0 || long <= 1) return;
  // One slanted rectangle.
  withState(g, () => {
    g.translate(x, y);
    g.rotate(Math.atan2(dy, dx));
    g.fillStyle = `rgba(0,0,0,${(0.35 * sun).toFixed(3)})`;
    g.fillRect(0, -(SHADOW.wide * ppm) / 2, long, SHADOW.wide * ppm);
  });
}

/** Where the shadow of someone who stands upright ends, in pixels from the feet. */
function shadowEnd(alt: number, ppm: number): Point {
  const high = SHADOW.long * alt * ppm;
  return { x: (SOMBRA.z - SOMBRA.x) * high, y: (SOMBRA.z + SOMBRA.x) * high * ISO_Y };
}

function reachWithShadow({ alt, flip }: EnvPerson, frame: string, hpx: number, ppm: number): Reach {
  const { left, right, up, down } = reachOf(frame, hpx, flip);
  const { x, y } = shadowEnd(alt, ppm);
  const edge = SHADOW.wide * ppm;
  const [rx, ry] = [SHADOW.rx * ppm, SHADOW.ry * ppm];
  return { left: Math.max(left, rx, edge - x), right: Math.max(right, rx, edge + x), up: Math.max(up, ry, edge - y), down: Math.max(down, ry, edge + y) };
}

/** Most of the time they stand still, each in a pose of their own. */
function frameOf({ anim, vel, fase, reage }: EnvPerson, t: number): number {
  const cycle = (0.1 * t * vel + 0.37 * fase) % 1;
  const place = cycle < 0.6 * (1 - 0.8 * reage) ? 7 * fase : (t * vel + fase) * (0.7 + 1.5 * reage);
  return Math.floor(place) % anim.length;
}

export function reagirAmb(people: readonly EnvPerson[], cheer: number, cam: GroundPoint, blasts: readonly Explosion[], now: number, dt: number): void {
  const fresh = blasts.filter(({ t0 }) => now - t0 >= 0 && now - t0 < FRIGHT.seconds);
  for (const person of people) {
    if ((person.x - cam.x) ** 2 + (person.z - cam.z) ** 2 > REACH ** 2) continue;
    person.reage += (MOST * Math.min(1, cheer) - person.reage) * Math.min(1, 0.6 * dt);
    for (const blast of fresh) {
      const [dx, dz] = [person.x - blast.x, person.z - blast.z];
      const far = Math.hypot(dx, dz);
      if (far >= FRIGHT.reach) continue;
      Object.assign(person, { recua: 1, rx: (dx / (far || 1)) * FRIGHT.jump, rz: (dz / (far || 1)) * FRIGHT.jump });
    }
    if (person.recua <= 0) continue;
    person.recua = Math.max(0, person.recua - 0.8 * dt);
    person.rx *= 1 - 0.8 * dt;
    person.rz *= 1 - 0.8 * dt;
  }
}
