// Drivers' names over their cars, each painted once: letters of ever other sizes would be cut anew in every frame.

import type { Vehicle } from '../../../sim/vehicle.ts';
import { baked } from '../../baked.ts';
import type { Context } from '../../view.ts';
import { cam, paraCamera, prof, tela } from './camera.ts';

/** Metres from the camera at which a name shows, and from the road to it. */
const SEEN = { from: 12, to: 70 };
const OVER = 3.1;
/** Pixels of the page, at a distance of a metre, at least and at most. */
const SIZE = { metre: 380, least: 12, most: 17 };
/** Pixels of the painted letters, and around them. */
const FINE = 34;
const RIM = 6;
const FONT = `700 ${FINE}px 'Chakra Petch',sans-serif`;

/** `dot` is how many pixels of the frame one of the page has: on a phone they are small. */
export function paintName(g: Context, car: Vehicle, depth: number, dot: number): void {
  const { name, color, id } = car;
  if (!name || depth < SEEN.from || depth > SEEN.to) return;
  g.font = FONT;
  const label = baked(`name ${id}`, Math.ceil(g.measureText(name).width) + 2 * RIM, FINE + 2 * RIM, (b) => {
    b.font = FONT;
    b.textBaseline = 'middle';
    b.lineJoin = 'round';
    b.lineWidth = RIM;
    b.strokeStyle = 'rgba(8,8,14,0.75)';
    b.strokeText(name, RIM, FINE / 2 + RIM);
    b.fillStyle = color || '#fff';
    b.fillText(name, RIM, FINE / 2 + RIM);
  }, name + color);
  const scale = (Math.max(SIZE.least, Math.min(SIZE.most, SIZE.metre / depth)) * dot) / FINE;
  const [px, py] = placeOf(car);
  const [w, h] = [label.width * scale, label.height * scale];
  if (px + w / 2 < 0 || px - w / 2 > cam.W) return;
  // Of names over each other only the nearest can be read.
  const covered = cam.race?.cars.some((other) => {
    const near = prof(other.x, other.z);
    if (other === car || other === cam.heroi || near >= depth || near < SEEN.from) return false;
    const [ox, oy] = placeOf(other);
    return Math.abs(ox - px) < 0.9 * w && Math.abs(oy - py) < h;
  });
  if (!covered) g.drawImage(label, px - w / 2, py - h, w, h);
}

const placeOf = ({ x, y, z }: Vehicle): [number, number] => tela(paraCamera(x, (y || 0) + OVER, z));
