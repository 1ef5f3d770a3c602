// The rocket and the explosion as files.

import { assetUrl, lazyImage } from '../images.ts';

/** The rocket is painted from 16 sides; headings count in 32nds of a turn from +z towards +x. */
export const M3D_N = 32;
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

/** Asks for every effect picture, so that the first shot already has them. */
export function fxPreload(): void {
  fxImg('missil');
  for (let q = 0; q < M3D_N; q += 2) fxImg(m3dNome(q));
  for (let k = 0; k < BLAST_FRAMES; k++) fxImg(`explosao_${k}`);
}
