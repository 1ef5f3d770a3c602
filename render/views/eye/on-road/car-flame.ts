// The flame of a boosting car, painted as in the view from above, and its light on the road.

import type { DrawnCar } from '../../../cars/car-view.ts';
import { drawArtFlame } from '../../../cars/flames.ts';
import { FRAME0_YAW, type PoseSprite } from '../../../cars/pose.ts';
import { withState, type Context, type View } from '../../../view.ts';
import { cam } from '../camera.ts';
import { borrow, telaPersp } from '../projection.ts';
import { luzChao } from '../road/ground-light.ts';
import type { Fit, Seen } from './car-picture.ts';

export function fogoNitro(g: Context, car: DrawnCar, spr: PoseSprite, R: View, at: Seen, fit: Fit, outlets: boolean): void {
  const { esc, kv, contato } = fit;
  // The picture was chosen by the angle of the look: the flame's points turn with it.
  const sin = Math.sin(at.visto - FRAME0_YAW);
  const cos = Math.cos(at.visto - FRAME0_YAW);
  const lent: Partial<View> = {
    toScreen: (x, y, z) => {
      const [dx, dz] = [x - car.x, z - car.z];
      return telaPersp(car.x + dx * cos + dz * sin, y, car.z - dx * sin + dz * cos);
    },
    ppm: (cam.F / Math.max(1, at.depth)) * 0.5,
    quality: 0,
    placed: { x: at.x, y: at.y, sc: esc, contact: contato, rot: 0, shear: 0 },
  };
  borrow(R, lent, () =>
    withState(g, () => {
      g.translate(at.x, at.y);
      g.scale(1, kv);
      drawArtFlame(R, g, car, spr, esc, contato, outlets);
    }),
  );
  luzChao(g, car.x - 3.2 * Math.sin(car.yaw), car.z - 3.2 * Math.cos(car.yaw), 2.6, '255,150,60', 0.3);
}
