// Where a fire is on the screen, how large it is, and how far it has burnt.

import { clamp } from '../../../../maths/numbers.ts';
import type { Picture } from '../../../baked.ts';
import { BLAST_FRAMES, blastImage } from '../../../effects/fx-images.ts';
import { EXPLO_T, type Explosion } from '../../../effects/stage.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';
import { cam, paraCamera, tela } from '../camera.ts';

/** Metres that a picture of it is wide, and the share by which it grows and rises. */
const WIDE = 12;
const GROWS = 0.3;
/** Beside the player's car, and less so up to some metres farther off, a fire is smaller and burns out sooner: who is hit must still see to drive. */
const BESIDE = { metres: 7, over: 14, smaller: 0.28, flames: 0.5, smoke: 2 };
/** Its share of time after which only smoke is left. */
export const FLAMES = 0.42;
/** Metres before a driver's eyes: nearer fire looks as if it stood there, from so far on it parts, and is gone. Meanwhile it burns down by that share, for one drives through smoke and not through a picture of fire. */
const NEAR = { stands: 19, parts: 5, gone: 1, burns: 0.7 };

interface Burning {
  /** The picture's clock when it was last looked at. */
  at: number;
  burnt: number;
  wide: number;
  flipped: boolean;
}

/** Every fire is seen several times in a frame: in mirrors, before and behind cars. */
const burning = new WeakMap<Explosion, Burning>();
let flipped = false;

/** How near it is to the player's car, from 0 to 1. */
function besideHero({ x, z }: Explosion): number {
  const { heroi } = cam;
  return heroi ? clamp(1 - (Math.hypot(x - heroi.x, z - heroi.z) - BESIDE.metres) / BESIDE.over, 0, 1) : 0;
}

function burn(blast: Explosion, now: number): Burning {
  let fire = burning.get(blast);
  if (!fire) {
    // Two that burn side by side must not be one picture twice.
    flipped = !flipped;
    burning.set(blast, (fire = { at: blast.t0, burnt: 0, wide: WIDE * (1 - BESIDE.smaller * besideHero(blast)), flipped }));
  }
  if (now > fire.at) {
    const haste = 1 + besideHero(blast) * (fire.burnt < FLAMES ? BESIDE.flames : BESIDE.smoke);
    fire.burnt += ((now - fire.at) / EXPLO_T) * haste;
    fire.at = now;
  }
  return fire;
}

export interface Fire {
  px: number;
  py: number;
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
  const { burnt, wide, flipped } = burn(blast, now);
  const [aside, depth, up] = paraCamera(blast.x, 1.2 + 1.8 * burnt, blast.z);
  if (burnt >= 1 || depth < NEAR.gone) return null;
  const stands = cam.above ? depth : Math.max(depth, NEAR.stands);
  const [px, py] = tela([(aside * stands) / depth, stands, up]);
  const parted = cam.above ? 0 : clamp(1 - (depth - NEAR.gone) / (NEAR.parts - NEAR.gone), 0, 1);
  const over = Math.min(0.99, burnt + NEAR.burns * parted);
  const clear = Math.min(1, 2 * (1 - parted));
  return { px, py, side: (cam.F * wide * (0.9 + GROWS * burnt)) / stands, clear, burnt: over, heat: Math.max(0, 1 - over / FLAMES), flipped };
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

/** Metres by which a fire counts as nearer than its middle, and of its depth in which a car is half in it. */
export const FORWARD = 1.5;
const DEEP = 6;
/** What fire may lay over the player's own car. */
const OVER_HERO = 0.2;

/** The share of a fire that burns before something, by their metres ahead. Without a graphics card it is painted but once. */
export function burnsBefore(thing: number, fire: number, hero = false): number {
  const share = drawsInSoftware() ? Number(thing > fire) : clamp(0.5 + (thing - fire) / DEEP, 0, 1);
  return hero ? (drawsInSoftware() ? 0 : OVER_HERO * share) : share;
}
