// The last picture of a race is the one that players post: it comes closer, and the player's car moves out of the middle, where
// the share card has its words.
import { HORIZON, ISO_X, ISO_Y } from '../render/projection.ts';
import { looksAhead } from '../render/views/views.ts';
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { renderer } from './picture.ts';

/** The car's place as shares of the card, and how much closer it is: no further ground comes into sight. */
const POSE = { x: 0.85, y: 0.42, closer: 1.7 };
/** The card's width for its height: wider frames lose their sides, higher ones their edges. */
const SHAPE = 16 / 9;

/** Draws it on the game's canvas. Seen along the road the last frame stays as it was. */
export function paintPhotoFinish(race: Race, hero: Vehicle): void {
  if (looksAhead()) return;
  const { W, H, ppmBase, zoom } = renderer;
  const ppm = ppmBase * zoom * POSE.closer;
  const across = ((POSE.x - 0.5) * Math.min(W, H * SHAPE)) / ppm / ISO_X;
  const down = ((POSE.y - 0.5) * Math.min(H, W / SHAPE) + (0.5 - HORIZON) * H) / ppm / ISO_Y;
  renderer.zoom *= POSE.closer;
  renderer.foco = { x: hero.x - (down - across) / 2, z: hero.z - (down + across) / 2 };
  renderer.draw(race, hero, 0);
  renderer.foco = null;
  renderer.zoom = zoom;
}
