// Spectators on foot, in the colours of their circuit.

import { baked, type Picture } from '../../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../../render/projection.ts';
import { oval } from '../../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../../render/view.ts';
import { paintFan, seatFans } from '../../crowd/fan.ts';
import { DETAIL, POVO_H, POVO_PPM, REACH, SIDES, SINGLE_W, SINGLES } from '../../crowd/strip.ts';
import { hash } from '../../random.ts';
import type { Cenario } from '../../scenery.ts';
import { roadsideOf } from './circuits.ts';

export interface Spectator extends GroundPoint {
  /** Height of the ground they stand on. */
  y: number;
  /** Where they look: 0 towards the camera, 1 away from it, 2 to the right and -2 to the left of the screen. */
  look: 0 | 1 | 2 | -2;
  /** Fixed randomness. */
  n: number;
  d: number;
}

/** They stand, or cheer. */
const POSES = [2, 3] as const;
const CHEERS = 0.22;
/** Share of them with a flag, and its size in metres of the screen. */
const FLAGS = 0.03;
const FLAG = { high: 3.6, wide: 1.9 };
/** As much larger than life as the cars are. */
const LARGER = 1.45;
const ROW = POVO_H * DETAIL;

/** Which way someone at a place looks who watches another one. */
export function lookFrom(from: GroundPoint, to: GroundPoint): Spectator['look'] {
  const across = to.z - to.x - (from.z - from.x);
  const down = (to.x + to.z - from.x - from.z) * ISO_Y;
  if (Math.abs(across) > 1.4 * Math.abs(down)) return across > 0 ? 2 : -2;
  return down > 0 ? 0 : 1;
}

export function paintSpectator(scene: Cenario, g: Context, { x, z, y, look, n }: Spectator): void {
  const { R, def } = scene;
  const at = R.toScreen(x, y, z);
  const [left, right, tall] = REACH[3];
  const kx = (R.ppm * LARGER * 1.25) / POVO_PPM;
  const ky = (R.ppm * LARGER * ISO_H) / POVO_PPM;
  if (at.x + right * kx < 0 || at.x - left * kx > R.W || at.y < 0 || at.y - tall * ky > R.H) return;
  const who = Math.floor(hash(n) * SINGLES);
  const pose = hash(n + 1) < CHEERS ? 1 : 0;
  const sx = who * SINGLE_W * DETAIL;
  const sy = (Math.abs(look) * POSES.length + pose) * ROW;
  const w = SINGLE_W * kx;
  const h = POVO_H * ky;
  const picture = sheet(def.cena);
  if (hash(n + 4) < FLAGS) holdFlag(scene, g, at);
  if (look === -2) {
    g.save();
    g.translate(at.x, 0);
    g.scale(-1, 1);
    g.drawImage(picture, sx, sy, SINGLE_W * DETAIL, ROW, -left * kx, at.y - h + 3 * ky, w, h);
    g.restore();
  } else {
    g.drawImage(picture, sx, sy, SINGLE_W * DETAIL, ROW, at.x - left * kx, at.y - h + 3 * ky, w, h);
  }
}

/** The country's flag on a pole, blown to the right. */
function holdFlag({ R, bandeiraBR }: Cenario, g: Context, { x, y }: Point): void {
  const k = R.ppm;
  const top = y - FLAG.high * k;
  g.strokeStyle = '#E4E4DE';
  g.lineWidth = Math.max(1, 0.07 * k);
  g.beginPath();
  g.moveTo(x, y - k);
  g.lineTo(x, top);
  g.stroke();
  g.save();
  g.transform(1, 0.14, -0.06, 1, x, top);
  g.drawImage(bandeiraBR, 0, 0, FLAG.wide * k, FLAG.wide * 0.7 * k);
  g.restore();
}

/** Everybody from the front, from behind and from the side, in each pose. */
function sheet(circuit: string): Picture {
  return baked('roadside people', SINGLES * SINGLE_W * DETAIL, SIDES.length * POSES.length * ROW, (g) => {
    g.scale(DETAIL, DETAIL);
    const { shirts } = roadsideOf(circuit);
    const fans = seatFans(977, 2 * SINGLES * SINGLE_W).slice(0, SINGLES);
    SIDES.forEach((side, line) => {
      POSES.forEach((pose, row) => {
        const floor = (line * POSES.length + row + 1) * POVO_H - 2;
        fans.forEach((fan, k) => {
          const dressed = { ...fan, shirt: shirts[k % shirts.length], cap: fan.cap && shirts[(3 * k) % shirts.length] };
          oval(g, k * SINGLE_W + REACH[3][0] + 2, floor + 1, 7, 2.4, 'rgba(8,14,8,0.3)');
          paintFan(g, dressed, k * SINGLE_W + REACH[3][0], floor, pose, side);
        });
      });
    });
  }, circuit);
}
