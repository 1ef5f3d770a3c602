// Roughness of the ground: a noise that lies still in the world, so that it runs on from tile to tile.

import { Rng, smoothstep } from '../maths/numbers.ts';
import { baked } from './baked.ts';
import { ISO_Y } from './projection.ts';
import { withState, type Context, type View } from './view.ts';

const SIDE = 256;
/** Metres of ground that the picture covers before it repeats. */
const COVERS = 10.5;
/** Octaves as cell size in pixels and share of the darkness. */
const OCTAVES = [
  [64, 0.14],
  [16, 0.14],
  [4, 0.16],
  [1, 0.7],
] as const;

/** Lays light and dark specks over what `fill` fills; a strength of 1 is gravel. */
export function roughen(view: View, g: Context, strength: number, fill: () => void): void {
  const pattern = g.createPattern(baked('grain', SIDE, SIDE, paintNoise), 'repeat');
  if (!pattern) return;
  const { x, y } = view.toScreen(0, 0, 0);
  const scale = (COVERS * view.ppm) / SIDE;
  pattern.setTransform(new DOMMatrix([scale, 0, 0, scale * ISO_Y, x, y]));
  withState(g, () => {
    g.globalAlpha *= strength;
    g.fillStyle = pattern;
    fill();
  });
}

function paintNoise(g: Context): void {
  const rng = new Rng(SIDE);
  const layers = OCTAVES.map(([cell, share]) => {
    const n = SIDE / cell;
    const values = Float32Array.from({ length: n * n }, () => (rng.next() - 0.5) * share);
    return { cell, n, values };
  });
  const pixels = g.createImageData(SIDE, SIDE);
  for (let y = 0; y < SIDE; y++) {
    for (let x = 0; x < SIDE; x++) {
      const value = layers.reduce((sum, layer) => sum + smooth(layer.values, layer.n, x / layer.cell, y / layer.cell), 0);
      const i = 4 * (y * SIDE + x);
      pixels.data.fill(value > 0 ? 255 : 0, i, i + 3);
      pixels.data[i + 3] = 255 * Math.abs(value);
    }
  }
  g.putImageData(pixels, 0, 0);
}

/** The value between four cells of a grid that joins itself at its edges. */
function smooth(values: Float32Array, n: number, x: number, y: number): number {
  const x0 = Math.floor(x);
  const y0 = Math.floor(y);
  const at = (i: number, j: number): number => values[(j % n) * n + (i % n)]!;
  const u = smoothstep(x - x0);
  const v = smoothstep(y - y0);
  const top = at(x0, y0) * (1 - u) + at(x0 + 1, y0) * u;
  return top * (1 - v) + (at(x0, y0 + 1) * (1 - u) + at(x0 + 1, y0 + 1) * u) * v;
}
