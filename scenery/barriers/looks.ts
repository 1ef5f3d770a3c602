// How barriers look: guard-rail, catch fence, tyre stack. Heights in metres, widths in metres with their least pixels.

import { baked } from '../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { oval } from '../../render/shapes.ts';
import type { Context, GroundPoint, View } from '../../render/view.ts';
import { padrao } from '../ground/pattern.ts';
import { addPolygon, SOMBRA } from '../plane.ts';

/** A piece of a barrier as its painter needs it. */
export interface Piece {
  a: GroundPoint;
  b: GroundPoint;
  d0: number;
  d1: number;
}

/** The beam of a guard-rail has two ridges and a groove between them. */
const RAIL = { post: 4, foot: 0.36, top: 0.87, ridges: [0.45, 0.78] } as const;
const FENCE_POST = 5;
export const FENCE_TOP = 5;

/** Guard-rails. Far ones turn their face to the camera, near ones their back with the posts. */
export function paintRails(view: View, g: Context, pieces: readonly Piece[], near: boolean): void {
  if (pieces.length === 0) return;
  const posts = (): void => {
    g.strokeStyle = near ? '#71787E' : '#4A4F54';
    g.lineWidth = Math.max(1, 0.11 * view.ppm);
    g.beginPath();
    for (const piece of pieces) tracePosts(view, g, piece, RAIL.post, 0, near ? 0.82 : 0.5);
    g.stroke();
  };
  if (!near) posts();
  g.fillStyle = near ? '#7C848A' : '#969EA5';
  g.beginPath();
  for (const { a, b } of pieces) traceMesh(view, g, a, b, RAIL.foot, RAIL.top);
  g.fill();
  strokeWires(view, g, pieces, RAIL.ridges, near ? '#959DA3' : '#C6CDD2', Math.max(1.2, 0.13 * view.ppm));
  if (near) posts();
  strokeWires(view, g, pieces, [RAIL.top], '#7A8288', Math.max(2, 0.2 * view.ppm));
  strokeWires(view, g, pieces, [RAIL.top], '#E4E9EC', Math.max(1, 0.11 * view.ppm));
  // Where two beams are bolted together.
  g.strokeStyle = '#737B81';
  g.lineWidth = 0.2 * view.ppm;
  g.beginPath();
  for (const piece of pieces) tracePosts(view, g, piece, RAIL.post, RAIL.top - 0.06, RAIL.top + 0.06);
  g.stroke();
}

function strokeWires(view: View, g: Context, pieces: readonly Piece[], heights: readonly number[], color: string, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  for (const height of heights) for (const piece of pieces) traceWire(view, g, piece, height);
  g.stroke();
}

/** What a barrier of this height leaves on the ground: the dark at its foot, and its shadow when the sun shines. */
export function paintGroundShade(view: View, g: Context, pieces: readonly Piece[], height: number, sun: number): void {
  if (pieces.length === 0) return;
  strokeWires(view, g, pieces, [0], 'rgba(12,18,8,0.22)', 0.34 * view.ppm);
  if (sun <= 0.01) return;
  const dx = SOMBRA.x * height;
  const dz = SOMBRA.z * height;
  g.fillStyle = `rgba(10,20,10,${sun})`;
  g.beginPath();
  for (const { a, b } of pieces) {
    addPolygon(view, g, [a, b, { x: b.x + dx, z: b.z + dz }, { x: a.x + dx, z: a.z + dz }]);
  }
  g.fill();
}

/** Catch fences: the meshes as one veil, then the wires and posts. */
export function paintFence(view: View, g: Context, pieces: readonly Piece[], foot = 0, top = FENCE_TOP): void {
  if (pieces.length === 0) return;
  g.beginPath();
  for (const { a, b } of pieces) traceMesh(view, g, a, b, foot, top);
  g.fillStyle = 'rgba(200,206,210,0.07)';
  g.fill();
  const mesh = padrao(view, g, baked('fence mesh', 32, 32, paintMesh));
  if (mesh) {
    g.fillStyle = mesh;
    g.fill();
  }
  g.strokeStyle = '#7E8388';
  g.lineWidth = Math.max(1, 0.09 * view.ppm);
  g.beginPath();
  for (const piece of pieces) {
    traceWire(view, g, piece, top);
    tracePosts(view, g, piece, FENCE_POST, foot, top);
  }
  g.stroke();
}

/** Wires that cross in diamonds; the picture joins itself on every side. */
function paintMesh(g: Context): void {
  g.strokeStyle = 'rgba(214,220,224,0.34)';
  g.lineWidth = 0.9;
  g.beginPath();
  for (let x = -32; x <= 64; x += 8) {
    g.moveTo(x, 0);
    g.lineTo(x + 32, 32);
    g.moveTo(x, 32);
    g.lineTo(x + 32, 0);
  }
  g.stroke();
}

/** Always the same way round on the screen: overlapping meshes of one path must not cut holes into each other. */
function traceMesh(view: View, g: Context, a: GroundPoint, b: GroundPoint, foot: number, top: number): void {
  const a0 = view.toScreen(a.x, foot, a.z);
  const b0 = view.toScreen(b.x, foot, b.z);
  const a1 = view.toScreen(a.x, top, a.z);
  const b1 = view.toScreen(b.x, top, b.z);
  const turn = (b0.x - a0.x) * (b1.y - a0.y) - (b0.y - a0.y) * (b1.x - a0.x);
  const corners = turn >= 0 ? [a0, b0, b1, a1] : [a1, b1, b0, a0];
  g.moveTo(corners[0]!.x, corners[0]!.y);
  for (const p of corners) g.lineTo(p.x, p.y);
  g.closePath();
}

function traceWire(view: View, g: Context, { a, b }: Piece, height: number): void {
  const from = view.toScreen(a.x, height, a.z);
  const to = view.toScreen(b.x, height, b.z);
  g.moveTo(from.x, from.y);
  g.lineTo(to.x, to.y);
}

/** Posts at even distances along the whole line, whatever its pieces. */
function tracePosts(view: View, g: Context, { a, b, d0, d1 }: Piece, every: number, foot: number, top: number): void {
  for (let d = Math.ceil(d0 / every) * every; d < d1; d += every) {
    const t = (d - d0) / (d1 - d0);
    const x = a.x + (b.x - a.x) * t;
    const z = a.z + (b.z - a.z) * t;
    const from = view.toScreen(x, foot, z);
    const to = view.toScreen(x, top, z);
    g.moveTo(from.x, from.y);
    g.lineTo(to.x, to.y);
  }
}

/** Metres. */
const TYRES = { r: 0.55, h: 0.9 } as const;
/** Pixels of a metre in the painted stack. */
const TYRES_PPM = 60;

/** A stack of tyres with its painted band. */
export function paintTyres(view: View, g: Context, { x, z }: GroundPoint, blue: boolean): void {
  const w = 2 * TYRES.r;
  const h = TYRES.h * ISO_H + w * ISO_Y;
  const picture = baked(`tyres ${blue}`, w * TYRES_PPM, Math.ceil(h * TYRES_PPM), (stack) => paintStack(stack, blue));
  const at = view.toScreen(x, 0, z);
  const { ppm } = view;
  g.drawImage(picture, at.x - (w / 2) * ppm, at.y - (h - (w / 2) * ISO_Y) * ppm, w * ppm, h * ppm);
}

/** Three tyres on top of each other, the middle one painted. */
function paintStack(g: Context, blue: boolean): void {
  const r = TYRES.r * TYRES_PPM;
  const ry = r * ISO_Y;
  const h = TYRES.h * ISO_H * TYRES_PPM;
  const disc = (y: number, share: number, fill: string | CanvasGradient): void => oval(g, r, y, share * r, share * ry, fill);
  /** Light from the upper left, around the tread. */
  const around = (dark: string, lit: string): CanvasGradient => {
    const fill = g.createLinearGradient(0, 0, 2 * r, 0);
    fill.addColorStop(0, dark);
    fill.addColorStop(0.3, lit);
    fill.addColorStop(1, dark);
    return fill;
  };
  const rubber = around('#0D0D10', '#34343B');
  const paint = blue ? around('#102E6A', '#2F66C6') : around('#9A9A98', '#F4F4F2');
  for (const [k, fill] of [rubber, paint, rubber].entries()) {
    const foot = ry + h - (k * h) / 3;
    disc(foot, 1, '#08080A');
    disc(foot - 0.05 * h, 0.97, fill);
    g.fillRect(0.03 * r, foot - 0.28 * h, 1.94 * r, 0.23 * h);
    disc(foot - 0.28 * h, 0.97, fill);
  }
  disc(ry, 0.97, '#2B2B32');
  disc(ry, 0.86, '#3A3A42');
  disc(ry, 0.5, '#0B0B0D');
}
