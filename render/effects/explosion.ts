// An explosion: sixteen painted frames and a flash.

import type { Context, View } from '../view.ts';
import { BLAST_FRAMES, blastImage } from './fx-images.ts';
import { lightOf, stamp } from './light.ts';
import { EXPLO_T, type Explosion } from './stage.ts';

/** Metres that a frame is wide before it grows. */
const EXPLO_M = 12;
/** Seconds of the flash. */
const FLASH = 0.35;

export function drawExplosao(view: View, g: Context, blast: Readonly<Explosion>): void {
  const age = view.time - blast.t0;
  if (age < 0 || age >= EXPLO_T) return;
  const { ppm } = view;
  const at = view.toScreen(blast.x, 1.2 + 1.6 * age, blast.z);
  const side = ppm * EXPLO_M * (0.9 + (0.25 * age) / EXPLO_T);
  const frame = blastImage(Math.min(BLAST_FRAMES - 1, Math.floor((BLAST_FRAMES * age) / EXPLO_T)), side);
  if (frame) g.drawImage(frame, at.x - side / 2, at.y - 0.62 * side, side, side);
  if (age >= FLASH) return;
  const part = age / FLASH;
  const r = ppm * (3 + 7 * part);
  const light = lightOf('blast', [
    [0, 'rgb(255,240,200)'],
    [1, 'rgba(255,120,30,0)'],
  ]);
  stamp(view.gg, light, at.x - r, at.y - 0.12 * side - r, 2 * r, 2 * r, 1 - part);
}
