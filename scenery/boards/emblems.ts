// Emblems of the brands, each in units of its radius around its centre.

import { disc, poly } from '../../render/shapes.ts';
import { withState, type Context } from '../../render/view.ts';
import type { AdBrand } from './brands.ts';

/**
 * Corners in order around the outline, with y growing downwards as on the canvas.
 */
type Shape = readonly (readonly [number, number])[];

const DIAMOND: Shape = [[0, -1], [0.9, 0], [0, 1], [-0.9, 0]];
const DIAMOND_HEART: Shape = [[0, -0.55], [0.5, 0], [0, 0.55], [-0.5, 0]];
const SHIELD: Shape = [[-0.8, -0.9], [0.8, -0.9], [0.8, 0.2], [0, 1], [-0.8, 0.2]];
const CHEVRON: Shape = [[-0.5, -0.1], [0, -0.55], [0.5, -0.1], [0.5, 0.15], [0, -0.3], [-0.5, 0.15]];
const LONG_SHIELD: Shape = [[-0.8, -0.9], [0.8, -0.9], [0.8, 0.3], [0, 1], [-0.8, 0.3]];
/**
 * Upper and lower edge of each bar. The lowest is wider than the tapering shield, but its ends
 * have the background colour that `pintaFace` gives the whole face.
 */
const BARS = [[-0.55, -0.4], [-0.1, 0.05], [0.35, 0.5]] as const;
const BOLT: Shape = [[0.15, -0.8], [-0.5, 0.1], [-0.05, 0.1], [-0.2, 0.8], [0.5, -0.15], [0.05, -0.15]];

/**
 * Corners on the unit circle, with `turn` in degrees. The octagon's 22.5 gives it flat edges at
 * the top and the sides.
 */
const ring = (corners: number, turn: number): Shape =>
  Array.from({ length: corners }, (_, j) => {
    const angle = ((turn + (j * 360) / corners) * Math.PI) / 180;
    return [Math.cos(angle), Math.sin(angle)];
  });
const OCTAGON = ring(8, 22.5);
const HEXAGON = ring(6, 0);

export function emblema(g: Context, shape: AdBrand['emb'], x: number, y: number, r: number, brand: AdBrand): void {
  const { bg, fg, ac, ac2 } = brand;
  withState(g, () => {
    const fill = (color: string, points: Shape): void => {
      g.fillStyle = color;
      poly(g, points.map(([px, py]) => ({ x: x + px * r, y: y + py * r })));
    };
    // Starting at the centre makes wedges: three neighbouring corners span two of them.
    const fan = (color: string, corners: Shape): void => fill(color, [[0, 0], ...corners]);
    switch (shape) {
      case 'coroa':
        fill(ac, DIAMOND);
        fill(bg, DIAMOND_HEART);
        break;
      case 'escudo':
        fill(ac, SHIELD);
        fill(bg, CHEVRON);
        break;
      case 'sol':
        // A second accent takes over the disc and leaves the first to the bolt; without one the
        // bolt is cut out in the background colour.
        disc(g, x, y, 0.92 * r, ac2 ?? ac);
        fill(ac2 ? ac : bg, BOLT);
        break;
      case 'faixas':
        fill(ac, LONG_SHIELD);
        for (const [from, to] of BARS) fill(bg, [[-0.8, from], [0.8, from], [0.8, to], [-0.8, to]]);
        break;
      case 'octogono':
        fill(fg, OCTAGON);
        // Corners 0 to 2 and 4 to 6 make two opposite quarters; the rest keeps the lettering's
        // colour.
        for (const first of [0, 4]) fan(ac, OCTAGON.slice(first, first + 3));
        break;
      case 'hexa':
        fill(ac, HEXAGON);
        // Corners 0 to 2 and 3 to 5 each span 120 degrees, which leaves two opposite wedges of 60
        // in the accent colour.
        for (const first of [0, 3]) fan(ac2 ?? fg, HEXAGON.slice(first, first + 3));
        break;
    }
  });
}
