// A driver's name, painted once: letters of ever other sizes would be cut anew in every frame.

import type { Vehicle } from '../../sim/vehicle.ts';
import { baked, type Picture } from '../baked.ts';
import { css, mix } from '../colors.ts';
import type { Context } from '../view.ts';

/** Pixels of the painted letters, and around them. */
const FINE = 34;
const RIM = 6;
const FONT = `700 ${FINE}px 'Chakra Petch',sans-serif`;

/** The name in a light tone of the car's colour with a dark rim, and how large it is with letters of that height. */
export function nameLabel(g: Context, { name, color, id }: Pick<Vehicle, 'name' | 'color' | 'id'>, height: number): { label: Picture; w: number; h: number } {
  g.font = FONT;
  const label = baked(`name ${id}`, Math.ceil(g.measureText(name).width) + 2 * RIM, FINE + 2 * RIM, (b) => {
    b.font = FONT;
    b.textBaseline = 'middle';
    b.lineJoin = 'round';
    b.lineWidth = RIM;
    b.strokeStyle = 'rgba(8,8,14,0.75)';
    b.strokeText(name, RIM, FINE / 2 + RIM);
    b.fillStyle = css(mix(color || '#fff', '#fff', 0.35));
    b.fillText(name, RIM, FINE / 2 + RIM);
  }, name + color);
  const scale = height / FINE;
  return { label, w: label.width * scale, h: label.height * scale };
}
