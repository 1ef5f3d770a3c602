// The faces of the ad boards: a picture where there is one, else band, emblem and lettering.

import { poly } from '../../render/shapes.ts';
import { withState, type Context, type Point } from '../../render/view.ts';
import type { SceneView } from '../view.ts';
import { artePatro, logoMarca } from './art.ts';
import type { AdBrand } from './brands.ts';
import { emblema } from './emblems.ts';
import type { AdBoard } from './place.ts';

/** Screen pixels below which a board shows nothing but its colour. */
export const SMALLEST = 8;

/** Draws in a frame around a face's centre: across along its lower edge, down along the screen's vertical. `draw` gets the face's width and height. */
export function onFace(g: Context, z0: Point, z1: Point, z2: Point, z3: Point, draw: (w: number, h: number) => void): void {
  const w = Math.hypot(z1.x - z0.x, z1.y - z0.y);
  if (w < SMALLEST) return;
  withState(g, () => {
    g.setTransform((z1.x - z0.x) / w, (z1.y - z0.y) / w, 0, 1, (z0.x + z2.x) / 2, (z0.y + z2.y) / 2);
    g.textBaseline = 'middle';
    draw(w, z0.y - z3.y);
  });
}

/** An ad board's face between four screen points, from the lower left one on; `ppm` sizes its frame. */
export function pintaFace(
  view: SceneView,
  g: Context,
  board: AdBoard,
  z0: Point,
  z1: Point,
  z2: Point,
  z3: Point,
  ppm: number,
): void {
  const { m } = board;
  const rim = 0.15 * ppm;
  const moved = ({ x, y }: Point, by: number): Point => ({ x, y: y + by });
  g.fillStyle = '#26282C';
  poly(g, [moved(z0, rim), moved(z1, rim), moved(z2, -rim), moved(z3, -rim)]);
  g.fillStyle = m.bg;
  poly(g, [z0, z1, z2, z3]);
  if (board.previa) {
    g.strokeStyle = `rgba(40,233,255,${(0.55 + 0.45 * Math.abs(Math.sin(Date.now() / 420))).toFixed(3)})`;
    g.lineWidth = Math.max(2, 0.12 * ppm);
    g.stroke();
  }
  onFace(g, z0, z1, z2, z3, (w, h) => {
    const picture = (board.patro && artePatro(view, board.patro)) || logoMarca(view, m.k);
    if (picture) g.drawImage(picture, -w / 2, -h / 2, w, h);
    else paintBrand(g, m, w, h);
  });
}

function paintBrand(g: Context, m: AdBrand, w: number, h: number): void {
  paintLayout(g, m, w, h);
  const emblem = 0.7 * h;
  const gap = 0.35 * emblem;
  const size = Math.max(6, 0.46 * h);
  g.font = m.fonte.replace('1px', `${Math.round(size)}px`);
  g.letterSpacing = `${(size * m.esp).toFixed(1)}px`;
  g.textAlign = 'left';
  const block = emblem + gap + g.measureText(m.t).width;
  g.scale(Math.min(1, (0.88 * w) / block), 1);
  const line = -0.04 * h;
  emblema(g, m.emb, (emblem - block) / 2, line, emblem / 2, m);
  g.fillStyle = m.fg;
  g.fillText(m.t, emblem + gap - block / 2, line);
}

function paintLayout(g: Context, { ac, lay }: AdBrand, w: number, h: number): void {
  const at = (x: number, y: number): Point => ({ x: (x - 0.5) * w, y: (y - 0.5) * h });
  g.fillStyle = ac;
  if (lay === 'diag') {
    g.globalAlpha = 0.9;
    poly(g, [at(0.8, 0), at(1, 0), at(1, 1), at(0.72, 1)]);
    g.globalAlpha = 1;
    return;
  }
  for (const [from, to] of lay === 'topo' ? ([[0, 0.14], [0.93, 1]] as const) : ([[0.04, 0.08], [0.92, 0.96]] as const)) {
    poly(g, [at(0, from), at(1, from), at(1, to), at(0, to)]);
  }
}
