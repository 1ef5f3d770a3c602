// The painted crowd from which every row of a stand is cut: the same people in five poses, from the front and from the back.

import { baked, type Picture } from '../../render/baked.ts';
import type { Context } from '../../render/view.ts';
import { paintFan, seatFans, type Fan, type FanSide } from './fan.ts';

/** Strip pixels for each metre, height of a row, length of the strip, poses. */
export const POVO_PPM = 26;
export const POVO_H = 46;
export const POVO_W = 1560;
export const POVO_Q = 5;
/** Real pixels for each strip pixel: near stands are drawn larger than the strip's scale. */
export const DETAIL = 2;
/** Strip pixels of a row below the line on which its people stand. */
export const SOLES = 3;
/** What a pose needs of its row, in strip pixels around a person: left, right and up from the row's lower edge. */
export const REACH = [[8, 9, 30], [8, 9, 31], [9, 11, 40], [10, 10, 46], [10, 19, 46]] as const;

export function pintaPovo(): Picture {
  people();
  return baked('crowd strip', POVO_W * DETAIL, POVO_H * POVO_Q * 2 * DETAIL, (g) => {
    g.scale(DETAIL, DETAIL);
    for (const side of ['front', 'back'] as const) {
      const fans = seatFans(side === 'back' ? 4249 : 4242, POVO_W - 12);
      for (let frame = 0; frame < POVO_Q; frame++) {
        const floor = ((side === 'back' ? POVO_Q : 0) + frame + 1) * POVO_H - 2;
        for (const fan of fans) paintFan(g, fan, fan.x, floor, frame, side);
      }
    }
  });
}

/** People one by one, for rows that run up the screen: as many in each line, and the lines of each side. */
export const SINGLES = 20;
export const SINGLE_W = 30;
export const SIDES: readonly FanSide[] = ['front', 'back', 'profile'];
/** Strip pixels from the left edge of someone's field to the middle: room for every pose. */
export const MIDDLE = 10;

export function people(): Picture {
  return baked('crowd', SINGLES * SINGLE_W * DETAIL, SIDES.length * POVO_Q * POVO_H * DETAIL, (g) => {
    g.scale(DETAIL, DETAIL);
    paintSingles(g, seatFans(4242, POVO_W).slice(0, SINGLES), Array.from({ length: POVO_Q }, (_, pose) => pose));
  });
}

/** A line of people for each pose of each side. */
export function paintSingles(g: Context, fans: readonly Fan[], poses: readonly number[]): void {
  SIDES.forEach((side, line) => {
    poses.forEach((pose, row) => {
      const floor = (line * poses.length + row + 1) * POVO_H - 2;
      fans.forEach((fan, k) => paintFan(g, fan, k * SINGLE_W + MIDDLE, floor, pose, side));
    });
  });
}
