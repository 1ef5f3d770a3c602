// The rocket and the explosion as files.

import { inTurn } from '../../ui/load-order.ts';
import { assetUrl, imageSettled, lazyImage } from '../images.ts';
import type { Context, Point } from '../view.ts';

/** The rocket is painted from 16 sides; headings count in 32nds of a turn from +z towards +x. */
export const M3D_N = 32;
/** Its pictures: pixels a metre, and their size. */
const M3D_S = 100;
const M3D_W = 440;
const M3D_H = 300;
/** Metres from its tail to its nose. */
export const MISSIL_M = 2.5;
/** Frames of an explosion. */
export const BLAST_FRAMES = 16;

/** An effect picture, or null until it has loaded. */
export function fxImg(id: string): HTMLImageElement | null {
  return lazyImage(assetUrl(`fx/${id}.webp`));
}

/** The picture of the rocket at a heading. */
export function m3dNome(q: number): string {
  const even = (2 * Math.round(q / 2)) % M3D_N;
  return `missil3d/p_${String(even).padStart(2, '0')}`;
}

/** The rocket as it looks on a heading in radians, or null until it has loaded. */
export function rocketImage(yaw: number): HTMLImageElement | null {
  const q = Math.round((yaw / (2 * Math.PI)) * M3D_N) % M3D_N;
  return fxImg(m3dNome((q + M3D_N) % M3D_N));
}

/** Draws such a picture around the rocket's middle. */
export function stampRocket(g: Context, image: HTMLImageElement, { x, y }: Point, ppm: number): void {
  const scale = ppm / M3D_S;
  g.drawImage(image, x - (M3D_W * scale) / 2, y - (M3D_H * scale) / 2, M3D_W * scale, M3D_H * scale);
}

/** Asks for every effect picture, so that the first shot already has them. */
export function fxPreload(): void {
  const names = ['missil'];
  for (let q = 0; q < M3D_N; q += 2) names.push(m3dNome(q));
  for (let k = 0; k < BLAST_FRAMES; k++) names.push(`explosao_${k}`);
  for (const name of names) void inTurn('road', () => imageSettled(assetUrl(`fx/${name}.webp`)));
}
