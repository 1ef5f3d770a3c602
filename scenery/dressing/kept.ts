// Without a graphics card a copy by whole pixels costs a tenth of any other: what stands there is kept as large as it is shown.

import { baked } from '../../render/baked.ts';
import { drawsInSoftware } from '../../render/software.ts';
import type { Context, Point, View } from '../../render/view.ts';

/** Pixels from a foot to the edges of a picture. */
export interface Reach {
  left: number;
  right: number;
  up: number;
  down: number;
}

/** Whether to copy what is kept. From the car everything has another size in each frame. */
export const keeps = (view: View): boolean => !view.persp && drawsInSoftware();

/** Shows what `paint` puts around a foot. It paints again when `looks`, which tells what is to be seen, is another; one picture a key. */
export function copyKept(g: Context, key: string, looks: string, { left, right, up, down }: Reach, foot: Point, paint: (to: Context, foot: Point) => void): void {
  const [x, y] = [Math.ceil(left), Math.ceil(up)];
  const picture = baked(`beside the road: ${key}`, x + Math.ceil(right), y + Math.ceil(down), (to) => {
    to.imageSmoothingQuality = 'medium';
    paint(to, { x, y });
  }, looks);
  g.drawImage(picture, Math.round(foot.x) - x, Math.round(foot.y) - y);
}
