// The bodywork around each wheel with the painted wheels cut out, to be laid over the turning ones.

import { baked, isBaked, type Picture } from '../baked.ts';
import { withState, type Context } from '../view.ts';
import { BETWEEN, pictureAt, SPRITES, type PoseImage } from './art.ts';
import type { PoseSprite } from './pose.ts';
import { wheelImages, type Box, type Wheel2dPose } from './wheel-data.ts';

/** Pixels between the two pieces of a pose. */
const GAP = 2;

const nameOf = ({ key }: PoseImage, pose: number): string => `wheels ${key} ${pose}`;

/** Lays it over the picture of a pose that is drawn at a scale. */
export function coverWheels(g: Context, { im, idx }: PoseSprite, wheels: Wheel2dPose, sc: number): void {
  const [rear, front] = [wheels.r.b, wheels.f.b];
  // On a car that is seen from the side the painted tyres stay.
  if (!rear || !front) return;
  const picture = pictureAt(im, sc);
  const cut = cutOut(im, idx, wheels, picture);
  const k = picture.width / im.naturalWidth;
  g.drawImage(cut, 0, 0, rear[2] * k, rear[3] * k, ...rear);
  g.drawImage(cut, (rear[2] + GAP) * k, 0, front[2] * k, front[3] * k, ...front);
}

/** Cuts one more of the poses that were loaded together, before a frame has to. False when none is left. */
export function cutAhead(key: string): boolean {
  const set = key.replace(BETWEEN, '');
  const measured = wheelImages(key)?.table.carros[set];
  return (SPRITES.img[set] ?? []).some((image, pose) => {
    const wheels = measured?.[pose];
    if (image?.key !== key || !image._ok || !wheels?.r.b || isBaked(nameOf(image, pose))) return false;
    cutOut(image, pose, wheels, pictureAt(image, 0));
    return true;
  });
}

/** Both pieces side by side, no larger than the picture that they lie on. */
function cutOut(image: PoseImage, pose: number, wheels: Wheel2dPose, picture: ReturnType<typeof pictureAt>): Picture {
  const [rear, front] = [wheels.r.b!, wheels.f.b!];
  const k = picture.width / image.naturalWidth;
  const [w, h] = [rear[2] + GAP + front[2], Math.max(rear[3], front[3])];
  return baked(nameOf(image, pose), Math.ceil(w * k), Math.ceil(h * k), (g) => {
    const { furo } = wheelImages(image.key)!;
    const cut = (x: number, [left, top, width, height]: Box): void =>
      withState(g, () => {
        g.beginPath();
        g.rect(x, 0, width, height);
        g.clip();
        g.translate(x - left, -top);
        g.drawImage(picture, 0, 0, image.naturalWidth, image.naturalHeight);
        g.globalCompositeOperation = 'destination-out';
        for (const { m, o } of [wheels.r, wheels.f]) if (m && o) g.drawImage(furo, ...m, ...o, m[2], m[3]);
      });
    g.scale(k, k);
    cut(0, rear);
    cut(rear[2] + GAP, front);
  });
}
