// An explosion: sixteen painted frames and a flash.

import { clamp } from '../../maths/numbers.ts';
import { drawsInSoftware } from '../software.ts';
import type { Context, Point, View } from '../view.ts';
import { BLAST_FRAMES, blastImage } from './fx-images.ts';
import { lightOf, stamp } from './light.ts';
import { EXPLO_T, type Explosion } from './stage.ts';

/** Metres that a frame is wide before it grows. */
const EXPLO_M = 12;
/** Seconds of the flash. */
const FLASH = 0.35;
/** Metres of depth in which a car is half in a fire. */
const DEEP = 6;
/** What fire may lay over a car that it is to spare. */
const SPARED = 0.2;

/**
 * The share of a fire that burns before a car so many metres behind it. It spares the player's own car as far as the two
 * touch, and those before it: it would cover both. Without a graphics card it is all or nothing.
 */
export function burnsBefore(metres: number, spares: number): number {
  if (drawsInSoftware()) return Number(metres > 0 && spares < 0.5);
  return clamp(0.5 + metres / DEEP, 0, 1) * (1 - spares * (1 - SPARED));
}

export function drawExplosao(view: View, g: Context, blast: Readonly<Explosion>): void {
  const age = view.time - blast.t0;
  if (age < 0 || age >= EXPLO_T) return;
  const { at, side } = paintBlast(view, g, blast);
  if (age >= FLASH) return;
  const { ppm } = view;
  const part = age / FLASH;
  const r = ppm * (3 + 7 * part);
  const light = lightOf('blast', [
    [0, 'rgb(255,240,200)'],
    [1, 'rgba(255,120,30,0)'],
  ]);
  stamp(view.gg, light, at.x - r, at.y - 0.12 * side - r, 2 * r, 2 * r, 1 - part);
}

/** What burns, without its light. */
export function paintBlast(view: View, g: Context, { x, z, t0 }: Readonly<Explosion>): { at: Point; side: number } {
  const age = view.time - t0;
  const at = view.toScreen(x, 1.2 + 1.6 * age, z);
  const side = view.ppm * EXPLO_M * (0.9 + (0.25 * age) / EXPLO_T);
  const frame = blastImage(Math.min(BLAST_FRAMES - 1, Math.floor((BLAST_FRAMES * age) / EXPLO_T)), side);
  if (frame) g.drawImage(frame, at.x - side / 2, at.y - 0.62 * side, side, side);
  return { at, side };
}
