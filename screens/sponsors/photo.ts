// Boards as drivers see them: photos of our own scenery, each with the corners of its board, for any art to lie on.
import { semErro } from '../../ui/attempt.ts';

type Point = readonly [x: number, y: number];
/** Lower left, lower right, upper right, upper left. The sides are upright. */
export type Corners = readonly [Point, Point, Point, Point];

const GOLD = '#FFD56B';

let table: Promise<Record<string, { w: number; q: Corners } | undefined>> | undefined;

/** The corners by board; none at all when they can't be had. */
const carregarMeta = (): NonNullable<typeof table> =>
  (table ??= fetch('assets/placas/placas.json').then((reply) => (reply.ok ? reply.json() : {})).catch(() => ({})));

/** `foreign` pictures need their server's leave, or what they are painted on could not be read again. */
export async function carregarImg(src: string, foreign = false): Promise<HTMLImageElement> {
  const image = new Image();
  if (foreign) image.crossOrigin = 'anonymous';
  image.src = src;
  await image.decode().catch(() => {
    throw new Error('img');
  });
  return image;
}

const newest = new WeakMap<HTMLCanvasElement, object>();

const photoOf = (id: string): string => `assets/placas/${id}.webp`;

/**
 * Paints a board's photo with art on the board, and a golden frame around it when asked; `file` is a larger copy of the photo. False when there is no photo;
 * null when the canvas was asked for something else meanwhile.
 */
export async function pintarFoto(canvas: HTMLCanvasElement, id: string, art: Picture | null, { frame = false, file = photoOf(id) } = {}): Promise<boolean | null> {
  const mine = {};
  newest.set(canvas, mine);
  const [meta, photo] = await Promise.all([carregarMeta(), carregarImg(file).catch(() => null)]);
  if (newest.get(canvas) !== mine) return null;
  if (!photo) return false;
  canvas.width = photo.naturalWidth;
  canvas.height = photo.naturalHeight;
  const g = canvas.getContext('2d')!;
  g.drawImage(photo, 0, 0);
  const scale = canvas.width / (meta[id]?.w ?? canvas.width);
  const corners = meta[id]?.q.map((corner) => corner.map((value) => value * scale)) as unknown as Corners | undefined;
  if (corners) {
    // Whoever cuts the photo keeps the board.
    canvas.style.objectPosition = `${((corners[0][0] + corners[1][0]) / 2 / canvas.width) * 100}% ${(corners[3][1] / canvas.height) * 100}%`;
    if (art) semErro(() => layArt(g, corners, art));
    if (frame) markBoard(g, corners);
  }
  return true;
}

export type Picture = HTMLImageElement | HTMLCanvasElement;

/** Pixels of the picture for each one of the photo: more would only flicker. */
const FINE = 2;
/** Share of the photo's width by which it covers the photo's own edge. */
const BLEED = 1 / 1024;

/** In upright stripes, so that it grows towards whoever looks, as the board does. */
function layArt(g: CanvasRenderingContext2D, corners: Corners, art: Picture): void {
  const [q0, q1, q2, q3] = corners;
  const wide = q1[0] - q0[0];
  const [left, right] = [q0[1] - q3[1], q1[1] - q2[1]];
  if (wide <= 1 || Math.min(left, right) <= 0) return;
  const small = document.createElement('canvas');
  Object.assign(small, { width: Math.ceil(wide * FINE), height: Math.ceil(Math.max(left, right) * FINE) });
  const bleed = BLEED * g.canvas.width;
  const s = small.getContext('2d')!;
  s.imageSmoothingQuality = 'high';
  s.drawImage(art, 0, 0, small.width, small.height);
  /** What share of the board ends at this share of its picture. */
  const along = (t: number): number => (t * right) / ((1 - t) * left + t * right);
  g.save();
  g.beginPath();
  corners.forEach(([x, y], index) => g.lineTo(x, index < 2 ? y + bleed : y - bleed));
  g.clip();
  for (let x = 0; x < wide; x++) {
    const [t, end] = [x / wide, Math.min(1, (x + 1.5) / wide)];
    const [from, to] = [along(t) * small.width, along(end) * small.width];
    const [top, foot] = [q3[1] + (q2[1] - q3[1]) * t - 2 * bleed, q0[1] + (q1[1] - q0[1]) * t + 2 * bleed];
    g.drawImage(small, from, 0, to - from, small.height, q0[0] + x, top, (end - t) * wide, foot - top);
  }
  g.restore();
}

function markBoard(g: CanvasRenderingContext2D, corners: Corners): void {
  const [q0, q1] = corners;
  const c = Math.max(8, 0.12 * Math.min(Math.hypot(q1[0] - q0[0], q1[1] - q0[1]), 160));
  g.save();
  Object.assign(g, { lineWidth: 3, lineJoin: 'round', lineCap: 'round', strokeStyle: GOLD, shadowColor: GOLD, shadowBlur: 18, globalAlpha: 0.9 });
  g.beginPath();
  for (const [x, y] of corners) g.lineTo(x, y);
  g.closePath();
  g.stroke();
  Object.assign(g, { strokeStyle: '#fff', shadowBlur: 0, globalAlpha: 1 });
  const inwards = [[1, -1], [-1, -1], [-1, 1], [1, 1]] as const;
  g.beginPath();
  corners.forEach(([x, y], index) => {
    const [right, down] = inwards[index]!;
    g.moveTo(x + right * c, y);
    g.lineTo(x, y);
    g.lineTo(x, y + down * c);
  });
  g.stroke();
  g.restore();
}
