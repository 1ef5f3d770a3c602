// Vehicles, gear and lamps as they stand there.

import { ISO_H } from '../../render/projection.ts';
import { disc } from '../../render/shapes.ts';
import { withState, type Context, type Point } from '../../render/view.ts';
import { cobreHeroi, type Surface } from '../plane.ts';
import { copyKept, keeps } from './kept.ts';
import type { EnvProp } from './place-props.ts';
import { spriteScales } from './scales.ts';
import { sheets } from './sheets.ts';
import { pronto, reachOf, spr } from './sprites.ts';

/** Opacity of what would hide the player's car. */
const FADED = 0.45;
/** Metres from the post to its lamp, out over the road. */
const ARM = 0.77;
/** Metres up, and the colours of its two phases. */
const BEACONS: Partial<Record<EnvProp['t'], readonly [height: number, on: string, off: string]>> = {
  ambulancia: [2.6, 'rgba(255,40,40,0.7)', 'rgba(255,40,40,0.25)'],
};

/**
 * Draws the sprite first, then its lamp and beacon glows into `R.gg`. An early return for an
 * unknown sprite or one outside the frame drops the glows too.
 */
export function desenhaProp({ R }: Surface, g: Context, prop: EnvProp, lampsOn: boolean): void {
  const { x, z, P, flip } = prop;
  const sprite = sheets.info(P.s);
  if (!sprite) return;
  const scale = spriteScales.props;
  // `W` is already measured on the screen, so it only takes the picture's proportions: 6 wide with
  // a sprite 300 across and 200 down to its foot gives 4. `H` is upright metres and needs ISO_H.
  const high = P.W === undefined ? (P.H ?? 0) * ISO_H : (P.W * sprite[5]) / sprite[2];
  const hpx = high * R.ppm * scale;
  const foot = R.persp?.(x, z, 0.45 * P.r) ?? R.toScreen(x, 0, z);
  // The foot may lie far below the frame as long as the top still reaches into it.
  if (foot.x < -2 * hpx || foot.x > R.W + 2 * hpx || foot.y < -40 || foot.y - hpx > R.H + 40) return;

  const hides = cobreHeroi(R, prop.d, foot.x - 0.5 * hpx, foot.x + 0.5 * hpx, foot.y - hpx, foot.y);
  withState(g, () => {
    // Multiplied, so that an opacity set by the caller still counts.
    if (hides) g.globalAlpha *= FADED;
    if (!keeps(R) || !pronto(P.s)) {
      spr(g, P.s, foot.x, foot.y, hpx, flip, R.persp ? 0.02 : P.pe);
      return;
    }
    // One rounded height serves as key and as drawn size: 87.6 and 88.3 both give 88.
    const whole = Math.round(hpx);
    copyKept(g, `${P.s} ${flip}`, `${whole}`, reachOf(P.s, whole, flip, P.pe), foot, (to, { x, y }) => spr(to, P.s, x, y, whole, flip, P.pe));
  });

  if (R.quality === 0) return;
  const glow = (at: Point, r: number, color: string): void => disc(R.gg, at.x, at.y, r * R.ppm, color);
  if (P.luz && lampsOn) {
    // The lamp hangs where the enlarged picture shows it.
    const arm = prop.t === 'poste' ? ARM * scale * (flip ? 1 : -1) : 0;
    // What `arm` adds to x it takes from z, so the lamp moves sideways on the screen.
    const lamp = R.toScreen(x + arm, P.luz * scale, z - arm);
    if (prop.t === 'poste') glow(lamp, 0.9, 'rgba(255,200,140,0.55)');
    else glow(lamp, 1.6, 'rgba(230,240,255,0.6)');
  }
  const beacon = BEACONS[prop.t];
  // Blinks by day as well, since `lampsOn` plays no part; `fase` shifts the rhythm of each prop.
  if (beacon) glow(R.toScreen(x, beacon[0] * scale, z), 0.9, Math.sin(9 * R.time + prop.fase) > 0 ? beacon[1] : beacon[2]);
}
