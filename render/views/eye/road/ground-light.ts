// Lights and rings that lie on the road.

import { baked, imutavel, whenLost, type Picture } from '../../../baked.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { projeta, type Place } from '../batch.ts';
import { cam } from '../camera.ts';

/** Red, green and blue as "255,138,26". */
export type Channels = string;

/** Of a light, whose edge nobody sees, and of a ring. */
const CORNERS = 28;
const ROUND = 72;

/** The largest pictures of soft balls, as powers of two in pixels a side, and how much larger than that one is drawn: smoothed, a small one looks the same. */
const BALL = { smooth: { largest: 8, enlarged: 6 }, plain: { largest: 9, enlarged: 3 } };
/** By colour and size: a frame draws hundreds of them. */
const balls = new Map<Channels, Picture[]>();
whenLost(() => balls.clear());

function paintBall(cor: Channels, side: number): Picture {
  return imutavel(side, side, (b) => {
    const r = side / 2;
    const soft = b.createRadialGradient(r, r, 0, r, r, r);
    soft.addColorStop(0, `rgb(${cor})`);
    soft.addColorStop(0.45, `rgba(${cor},0.5)`);
    soft.addColorStop(1, `rgba(${cor},0)`);
    b.fillStyle = soft;
    b.fillRect(0, 0, side, side);
  });
}

/** A soft ball of a colour, laid into a box. */
export function bolha(g: Context, cor: Channels, x: number, y: number, w: number, h: number, alpha: number, how?: GlobalCompositeOperation): void {
  const { largest, enlarged } = drawsInSoftware() ? BALL.plain : BALL.smooth;
  const size = Math.min(largest, Math.max(4, Math.ceil(Math.log2(Math.max(w, h) / enlarged))));
  let sizes = balls.get(cor);
  if (!sizes) balls.set(cor, (sizes = []));
  const ball = (sizes[size] ??= paintBall(cor, 2 ** size));
  // In so soft a picture nobody sees pixels, and without a graphics card they are much faster.
  g.imageSmoothingEnabled = !drawsInSoftware();
  blend(g, ball, x, y, w, h, alpha, how);
  g.imageSmoothingEnabled = true;
}

export function circulo(x: number, z: number, r: number, y = 0.02, corners = CORNERS): Place[] {
  return Array.from({ length: corners }, (_, i) => {
    const angle = (i / corners) * 2 * Math.PI;
    return [x + r * Math.cos(angle), y, z + r * Math.sin(angle)];
  });
}

/** Strokes a circle, `larg` pixels wide. */
export function anelChao(g: Context, x: number, z: number, r: number, cor: string, larg: number, y = 0.03): void {
  const ring = projeta(circulo(x, z, r, y, ROUND));
  if (!ring) return;
  g.strokeStyle = cor;
  g.lineWidth = larg;
  g.beginPath();
  for (const p of ring) g.lineTo(...p);
  g.closePath();
  g.stroke();
}

/** The box on the screen around a circle on the ground; null where it isn't seen. */
function boxOf(x: number, z: number, r: number): [x: number, y: number, w: number, h: number] | null {
  const ring = projeta(circulo(x, z, r));
  if (!ring) return null;
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [px, py] of ring) {
    left = Math.min(left, px);
    right = Math.max(right, px);
    top = Math.min(top, py);
    bottom = Math.max(bottom, py);
  }
  // Right under the camera it would cover everything.
  return right - left > 8 * cam.F ? null : [left, top, right - left, bottom - top];
}

export function luzChao(
  g: Context,
  x: number,
  z: number,
  r: number,
  cor: Channels,
  a: number,
  how: GlobalCompositeOperation = 'lighter',
): void {
  const box = a > 0.003 && boxOf(x, z, r);
  if (box) bolha(g, cor, ...box, Math.min(1, a), how);
}

/** Pixels a side of the picture of whirled-up dust, of how many balls it is made, and where they lie between its middle and its rim. */
const DUST = { side: 256, balls: 90, from: 0.62, to: 0.84, cor: '226,214,194' };

/** A ring of dust on the ground, without edges. */
export function dustRing(g: Context, x: number, z: number, r: number, a: number): void {
  const box = a > 0.003 && boxOf(x, z, r);
  if (!box) return;
  const { side, balls, from, to, cor } = DUST;
  const picture = baked('dust ring', side, side, (b) => {
    for (let i = 0; i < balls; i++) {
      const [turn, far, size] = [(2 * Math.PI * i) / balls, (side / 2) * (from + (to - from) * ((i * 0.618034) % 1)), side * (0.05 + 0.03 * ((i * 0.414214) % 1))];
      bolha(b, cor, side / 2 + Math.cos(turn) * far - size, side / 2 + Math.sin(turn) * far - size, 2 * size, 2 * size, 0.3);
    }
  });
  g.imageSmoothingEnabled = !drawsInSoftware();
  blend(g, picture, ...box, a);
  g.imageSmoothingEnabled = true;
}

/** Lays a picture over the frame in one way of mixing. */
export function blend(
  g: Context,
  picture: CanvasImageSource,
  x: number,
  y: number,
  w: number,
  h: number,
  alpha: number,
  how: GlobalCompositeOperation = 'source-over',
): void {
  const before = [g.globalAlpha, g.globalCompositeOperation] as const;
  g.globalAlpha = before[0] * alpha;
  g.globalCompositeOperation = how;
  g.drawImage(picture, x, y, w, h);
  [g.globalAlpha, g.globalCompositeOperation] = before;
}

/** A ball of light around a pixel. */
export function clarao(g: Context, cor: Channels, x: number, y: number, r: number, alpha: number): void {
  bolha(g, cor, x - r, y - r, 2 * r, 2 * r, alpha, 'lighter');
}
