// Where a fire is on the screen, how large it is, and how far it has burnt.

import { clamp } from '../../../../maths/numbers.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import type { Picture } from '../../../baked.ts';
import { burnsBefore as shareBefore } from '../../../effects/explosion.ts';
import { mayFlash } from '../../../effects/flashes.ts';
import { BLAST_FRAMES, blastImage } from '../../../effects/fx-images.ts';
import { EXPLO_T, type Explosion } from '../../../effects/stage.ts';
import { withState, type Context, type GroundPoint } from '../../../view.ts';
import { cam, paraCamera, prof, tela } from '../camera.ts';

/** Metres that a picture of it is wide, and the share by which it grows and rises. */
const WIDE = 12;
const GROWS = 0.3;
/** Beside the player's car, and less so up to some metres farther off, a fire is smaller and burns out sooner: who is hit must still see to drive. */
const BESIDE = { metres: 7, over: 14, smaller: 0.28, flames: 0.5, smoke: 1.4 };
/** Its share of time after which only smoke is left. */
const FLAMES = 0.42;
/** Metres before a driver's eyes: nearer fire looks as if it stood there, from so far on it parts, and is gone. Meanwhile it burns down by that share, for one drives through smoke and not through a picture of fire. */
const NEAR = { stands: 19, parts: 5, gone: 1, burns: 0.7 };

/** Metres within which a car is the one that was hit: its fire goes with it, and stays behind as smoke. */
const HIT = 5;
/** Where a fire begins that may not flash, because others just did: past its white heat. And metres from which on it is too small to count as a flash. */
const NO_FLASH = { burnt: 0.13, small: 70 };

interface Burning extends GroundPoint {
  /** The picture's clock when it was last looked at. */
  at: number;
  burnt: number;
  wide: number;
  flipped: boolean;
  /** Whether it may light up what is around it. */
  shines: boolean;
  car: Vehicle | undefined;
}

/** Every fire is seen several times in a frame: in mirrors, before and behind cars. */
const burning = new WeakMap<Explosion, Burning>();
/** Two that burn side by side must not be one picture twice. */
let flipped = false;
/** Those that begin together are one flash. */
let latest = { t0: NaN, shines: false };

/** How near a place is to the player's car, from 0 to 1. */
function besideHero({ x, z }: GroundPoint): number {
  const { heroi } = cam;
  return heroi ? clamp(1 - (Math.hypot(x - heroi.x, z - heroi.z) - BESIDE.metres) / BESIDE.over, 0, 1) : 0;
}

function light(blast: Explosion): Burning {
  const { x, z, t0 } = blast;
  const small = Math.hypot(x - cam.x, z - cam.z) > NO_FLASH.small;
  if (!small && latest.t0 !== t0) latest = { t0, shines: mayFlash(t0) };
  const shines = small || latest.shines;
  flipped = !flipped;
  const far = (car: Vehicle): number => Math.hypot(car.x - x, car.z - z);
  const car = cam.race?.cars.filter((one) => far(one) < HIT).sort((a, b) => far(a) - far(b))[0];
  return { x, z, at: t0, burnt: shines ? 0 : NO_FLASH.burnt, wide: WIDE * (1 - BESIDE.smaller * besideHero(blast)), flipped, shines, car };
}

/** What has become of an explosion by now. */
export function burn(blast: Explosion, now: number): Readonly<Burning> {
  let fire = burning.get(blast);
  if (!fire) burning.set(blast, (fire = light(blast)));
  const dt = now - fire.at;
  if (dt > 0) {
    fire.at = now;
    fire.burnt += (dt / EXPLO_T) * (1 + besideHero(fire) * (fire.burnt < FLAMES ? BESIDE.flames : BESIDE.smoke));
    const carried = dt * Math.max(0, 1 - fire.burnt);
    fire.x += carried * (fire.car?.vx ?? 0);
    fire.z += carried * (fire.car?.vz ?? 0);
  }
  return fire;
}

export interface Fire {
  px: number;
  py: number;
  /** Metres ahead, and pixels a side of its picture. */
  depth: number;
  side: number;
  /** How much of it is seen. */
  clear: number;
  /** The share of its time that is over, and how hot it still is. */
  burnt: number;
  heat: number;
  flipped: boolean;
}

/** A fire as the camera sees it; null when it has burnt out, or lies behind. */
export function fireOf(blast: Explosion, now: number): Fire | null {
  if (now < blast.t0) return null;
  const { x, z, burnt, wide, flipped } = burn(blast, now);
  // Farther than it is, and so higher on the screen, it would hover over the car that it burns on.
  const [aside, depth, up] = paraCamera(x, cam.above ? 0.8 + 2 * burnt : burnt, z);
  if (burnt >= 1 || depth < NEAR.gone) return null;
  const stands = cam.above ? depth : Math.max(depth, NEAR.stands);
  const [px, py] = tela([(aside * stands) / depth, stands, up]);
  const parted = cam.above ? 0 : clamp(1 - (depth - NEAR.gone) / (NEAR.parts - NEAR.gone), 0, 1);
  const over = Math.min(0.99, burnt + NEAR.burns * parted);
  const clear = Math.min(1, 2 * (1 - parted));
  return { px, py, depth, side: (cam.F * wide * (0.9 + GROWS * burnt)) / stands, clear, burnt: over, heat: Math.max(0, 1 - over / FLAMES), flipped };
}

/** The picture of a fire in this moment, or null until it has loaded. */
export const pictureOf = ({ burnt, side }: Fire): Picture | HTMLImageElement | null => blastImage(Math.floor(BLAST_FRAMES * burnt), side);

export function stampFire(g: Context, fire: Fire, alpha: number): void {
  const picture = pictureOf(fire);
  if (!picture) return;
  const { px, py, side } = fire;
  withState(g, () => {
    g.globalAlpha *= alpha;
    g.translate(px, py);
    if (fire.flipped) g.scale(-1, 1);
    g.drawImage(picture, -side / 2, -0.62 * side, side, side);
  });
}

/** Metres by which a fire counts as nearer than its middle. */
export const FORWARD = 1.5;

/** The share of a fire that burns before a car, by their metres ahead. */
export const burnsBefore = (car: number, fire: number): number => shareBefore(car - fire, Number(cam.above && cam.heroi !== null && car <= prof(cam.heroi.x, cam.heroi.z)));
