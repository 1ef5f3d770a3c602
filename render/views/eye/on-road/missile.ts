// A rocket in flight, as one sees it from the road.

import type { Projectile } from '../../../../sim/weapons.ts';
import { fxImg, MISSIL_M } from '../../../effects/fx-images.ts';
import { placeOf } from '../../../items/projectile.ts';
import { ROAD_FIRE } from '../../../items/rocket-fire.ts';
import { withState, type Context } from '../../../view.ts';
import type { ViewMode } from '../../modes.ts';
import { cam, dobra, paraCamera, tela } from '../camera.ts';
import { clarao, luzChao } from '../road/ground-light.ts';

/** Where it leaves the car, high enough to be seen over the hood. */
const BAY = { h: 2, frente: 0.4 };
/** Seconds for which the bay in the cockpit shows the player's own shot. */
const FROM_BAY = 0.34;
type Pixel = readonly [x: number, y: number];

/** The rocket from the front, from the side and from behind, its nose to the left; null until all have arrived. */
export function vistasMissil(): HTMLImageElement[] | null {
  // All five are asked for before any is tested, so one that is still null doesn't hold back the
  // request for the others.
  const views = [0, 1, 2, 3, 4].map((view) => fxImg(`missil_v${view}`));
  return views.every((view) => view !== null) ? views : null;
}

/**
 * Projects the middle and both ends of the rocket, then paints in order: light on the road, then
 * flame and body, whichever is farther off first.
 */
export function missil(g: Context, shot: Readonly<Projectile>, m: ViewMode, tempo: number): void {
  const { owner, def, life } = shot;
  // `def.life - life` is the age of the shot. An owner within 4 m of the camera counts as the car
  // one sits in.
  if (m.painel && def.life - life < FROM_BAY && Math.hypot(owner.x - cam.x, owner.z - cam.z) < 4) return;
  const { x, z, h, yaw } = placeOf(shot, BAY);
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const along = (metres: number) => paraCamera(x + sin * metres, h, z + cos * metres);
  const half = MISSIL_M / 2;
  const [middle, back, front] = [along(0), along(-half), along(half)];
  // All that follows divides by these depths. From here on a metre is at most `cam.F` pixels.
  if (middle[1] < 1 || back[1] < 0.7 || front[1] < 0.7) return;
  const s = cam.F / middle[1];
  const thick = 0.4 * s;
  const [tail, nose] = [tela(back), tela(front)];
  // Between the rocket's heading and the line from the camera to it: 0 flies straight away, π
  // comes straight on.
  const apart = Math.abs(dobra(yaw - Math.atan2(x - cam.x, z - cam.z)));
  const away = apart < Math.PI / 2;
  // Runs from 0.64 to 1. The place is part of the phase, so two rockets don't flicker in step.
  const flicker = 0.82 + 0.18 * Math.sin(61 * tempo + x) * Math.sin(37 * tempo + z);

  luzChao(g, x - sin * 1.4 * half, z - cos * 1.4 * half, 3.4, ROAD_FIRE.ground, 0.5 * flicker);
  const burn = (): void => {
    const end = along(-1.25 - 3.4 * flicker);
    // The flame ends 3.4 to 4.7 m behind the middle, which may be behind the camera. Then it is
    // made one body length long on the screen instead.
    const tip: Pixel = end[1] > 0.45 ? tela(end) : [2 * tail[0] - nose[0], 2 * tail[1] - nose[1]];
    fogo(g, tail, tip, thick, flicker, away);
  };
  // Coming on, the body hides the root of its flame; flying away, the flame lies over the body.
  if (!away) burn();
  paintBody(g, tela(middle), tail, nose, thick, s, apart, sin * cam.rx + cos * cam.rz > 0);
  if (away) burn();
}

function fogo(g: Context, tail: Pixel, tip: Pixel, thick: number, flicker: number, away: boolean): void {
  const [dx, dy] = [tip[0] - tail[0], tip[1] - tail[1]];
  const length = Math.hypot(dx, dy);
  // Seen end on, the flame shrinks to a point: `at` would divide by almost nothing, and the two
  // glows below suffice.
  if (length > 0.4 * thick) {
    const heat = g.createLinearGradient(...tail, ...tip);
    for (const [place, color] of ROAD_FIRE.flame) heat.addColorStop(place, color);
    const at = (t: number, wide: number): [number, number] => [
      tail[0] + dx * t - (dy / length) * wide * thick,
      tail[1] + dy * t + (dx / length) * wide * thick,
    ];
    withState(g, () => {
      g.globalCompositeOperation = 'lighter';
      g.fillStyle = heat;
      g.beginPath();
      g.moveTo(...at(0, 0.45));
      g.quadraticCurveTo(...at(0.45, 0.8), ...tip);
      g.quadraticCurveTo(...at(0.45, -0.8), ...at(0, -0.45));
      g.fill();
    });
  }
  clarao(g, ROAD_FIRE.glow, ...tail, (away ? 3.4 : 2.3) * thick * flicker, 1);
  clarao(g, ROAD_FIRE.heart, ...tail, 0.9 * thick, 1);
}

function paintBody(g: Context, middle: Pixel, tail: Pixel, nose: Pixel, thick: number, s: number, apart: number, right: boolean): void {
  const slope = Math.atan2(nose[1] - tail[1], nose[0] - tail[0]);
  const views = vistasMissil();
  withState(g, () => {
    g.translate(...middle);
    if (views) {
      // From the front (0) to behind (4). At `apart` = π/2 the first share passed is 0.375, which
      // gives 2, the side.
      const view = [0.875, 0.625, 0.375, 0.125].findIndex((share) => apart > share * Math.PI);
      const image = views[view < 0 ? 4 : view]!;
      // One scale for all, taken from the side view: by its own width, the narrow front view would
      // be blown up to the rocket's full length.
      const scale = (MISSIL_M * s) / views[2]!.naturalWidth;
      // The picture's nose points left, where `slope` is near π; half a turn more leaves only the
      // tilt.
      if (view === 2) g.rotate(Math.min(0.6, Math.max(-0.6, right ? slope : dobra(slope + Math.PI))));
      if (view > 0 && right) g.scale(-1, 1);
      const [w, h] = [image.naturalWidth * scale, image.naturalHeight * scale];
      g.drawImage(image, -w / 2, -h / 2, w, h);
      return;
    }
    const profile = fxImg('missil');
    if (!profile) return;
    // Until the views are there, one profile is stretched from tail to nose, but never thinner
    // than the body.
    const w = Math.max(1.5 * thick, Math.hypot(nose[0] - tail[0], nose[1] - tail[1]));
    const h = Math.max(thick, (w * profile.naturalHeight) / profile.naturalWidth);
    g.rotate(slope);
    // Turned by more than a quarter, it would lie on its back.
    if (!right) g.scale(1, -1);
    g.drawImage(profile, -w / 2, -h / 2, w, h);
  });
}
