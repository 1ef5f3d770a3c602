// Spectators on foot, in the colours of their circuit.

import { dressOf } from '../../../content/circuits/drawn.ts';
import { baked, type Picture } from '../../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../../render/projection.ts';
import { oval } from '../../../render/shapes.ts';
import { withState, type Context, type GroundPoint, type Point } from '../../../render/view.ts';
import { groundPicture } from '../../boards/art.ts';
import { BYSTANDERS, bystandersFile, cityOf, drawBystander, type Look } from '../../crowd/bystanders.ts';
import { seatFans } from '../../crowd/fan.ts';
import { DETAIL, MIDDLE, paintSingles, POVO_H, POVO_PPM, SIDES, SINGLE_W, SINGLES, SOLES } from '../../crowd/strip.ts';
import { nationalFlag } from '../../people/countries.ts';
import type { Surface } from '../../plane.ts';
import { hash } from '../../random.ts';
import type { Site } from '../../site.ts';

export interface Spectator extends GroundPoint {
  /** Height of the ground they stand on. */
  y: number;
  look: Look;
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
/** Metres of the screen around someone's feet that the picture with the flag stays within. */
const SPACE = 4;
/** As much larger than life as the cars are, and wider, to be seen. */
const LARGER = 1.6;
const WIDER = 1.25;
/** How much farther across the screen than up or down it a place must lie for someone to turn sideways. */
const SIDEWAYS = 1.4;

/** Which way someone at a place looks who watches another one. */
export function lookFrom(from: GroundPoint, to: GroundPoint): Spectator['look'] {
  const across = to.z - to.x - (from.z - from.x);
  const down = (to.x + to.z - from.x - from.z) * ISO_Y;
  if (Math.abs(across) > SIDEWAYS * Math.abs(down)) return across > 0 ? 2 : -2;
  return down > 0 ? 0 : 1;
}

export function paintSpectator(scene: Surface & Pick<Site, 'd' | 'def'>, g: Context, { x, z, y, look, n }: Spectator): void {
  const { R, def } = scene;
  const at = R.toScreen(x, y, z);
  const space = SPACE * R.ppm;
  if (at.x + space < 0 || at.x - space > R.W || at.y + space < 0 || at.y - space > R.H) return;
  if (hash(n + 4) < FLAGS) holdFlag(scene, g, at);
  const cheers = hash(n + 1) < CHEERS;
  const city = cityOf(def.cena);
  const rendered = city === undefined ? null : groundPicture(R, [bystandersFile(city)]);
  if (rendered) {
    oval(g, at.x + 0.1 * R.ppm, at.y, 0.42 * R.ppm, 0.16 * R.ppm, 'rgba(8,14,8,0.3)');
    drawBystander(g, rendered, at, Math.floor(hash(n) * BYSTANDERS), { look, cheers }, LARGER * R.ppm);
    return;
  }
  const who = Math.floor(hash(n) * SINGLES);
  const row = Math.abs(look) * POSES.length + (cheers ? 1 : 0);
  const kx = (R.ppm * LARGER * WIDER) / POVO_PPM;
  const ky = (R.ppm * LARGER * ISO_H) / POVO_PPM;
  const [w, h] = [SINGLE_W * DETAIL, POVO_H * DETAIL];
  withState(g, () => {
    g.translate(at.x, at.y);
    if (look === -2) g.scale(-1, 1);
    g.drawImage(sheet(def.cena), who * w, row * h, w, h, -MIDDLE * kx, (SOLES - POVO_H) * ky, SINGLE_W * kx, POVO_H * ky);
  });
}

/** The country's flag on a pole, blown to the right. */
function holdFlag({ R, d }: Surface & Pick<Site, 'd'>, g: Context, { x, y }: Point): void {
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
  g.drawImage(nationalFlag(d), 0, 0, FLAG.wide * k, FLAG.wide * 0.7 * k);
  g.restore();
}

/** Everybody in the circuit's colours, each with a shadow. */
function sheet(circuit: string): Picture {
  const rows = SIDES.length * POSES.length;
  return baked('roadside people', SINGLES * SINGLE_W * DETAIL, rows * POVO_H * DETAIL, (g) => {
    g.scale(DETAIL, DETAIL);
    const { shirts } = dressOf(circuit);
    const fans = seatFans(977, 2 * SINGLES * SINGLE_W).slice(0, SINGLES);
    for (let row = 1; row <= rows; row++) {
      for (let k = 0; k < SINGLES; k++) oval(g, k * SINGLE_W + MIDDLE + 2, row * POVO_H - 2, 7, 2, 'rgba(8,14,8,0.3)');
    }
    paintSingles(g, fans.map((fan, k) => ({ ...fan, shirt: shirts[k % shirts.length]!, cap: fan.cap && shirts[(3 * k) % shirts.length]! })), POSES);
  }, circuit);
}
