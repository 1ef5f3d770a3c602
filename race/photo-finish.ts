// The last picture of a race is the one that players post: it comes closer, and the player's car moves out of the middle, where
// the share card has its words.
import { HORIZON, ISO_X, ISO_Y } from '../render/projection.ts';
import { withView } from '../render/view.ts';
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
  const { W, H, ppm, cam } = renderer;
  const wanted = { x: W / 2 + (POSE.x - 0.5) * Math.min(W, H * SHAPE), y: H / 2 + (POSE.y - 0.5) * Math.min(H, W / SHAPE) };
  // From the camera's place in the frame, in metres of the projection: where the car is, and where it will be.
  const now = renderer.toScreen(hero.x, hero.y, hero.z);
  const across = ((now.x - W / 2) / ppm - (wanted.x - W / 2) / ppm / POSE.closer) / ISO_X;
  const down = ((now.y - H * HORIZON) / ppm - (wanted.y - H * HORIZON) / ppm / POSE.closer) / ISO_Y;
  const foco = { x: cam.x + (down - across) / 2, z: cam.z + (down + across) / 2 };
  withView(renderer, { foco, zoom: renderer.zoom * POSE.closer }, () => renderer.draw(race, hero, 0));
}
