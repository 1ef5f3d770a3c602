// The mirrors: the road behind, laid into the holes that the cabin's picture has for their glass.

import { surface } from '../../baked.ts';
import { stops } from '../../colors.ts';
import { assetUrl, lazyImage } from '../../images.ts';
import { withState, type Context } from '../../view.ts';
import { CABINS, type Placing } from './cabins.ts';
import { mascaraVidro } from './glass-mask.ts';
import { ESP, ESPL, renderEspelho, type MirrorSurface } from './rear-view.ts';

interface Glass {
  name: 'int' | 'esq';
  behind: MirrorSurface;
  /** Pixels from which on it shows the road. */
  least: number;
  /** The size of its picture, from that of the glass. */
  size(w: number, h: number): [w: number, h: number];
  /** How wide the picture lies behind the glass, in widths of it, and the share of the rest that lies to its right. */
  escW: number;
  deslocX: number;
}

const GLASSES: readonly Glass[] = [
  { name: 'int', behind: ESP, least: 40, size: (w, h) => [Math.max(64, 0.8 * w), Math.max(16, 0.8 * h)], escW: 1, deslocX: 0.5 },
  { name: 'esq', behind: ESPL, least: 12, size: (w) => [Math.max(80, 1.6 * w), 0.7 * Math.max(80, 1.6 * w)], escW: 1.7, deslocX: 0.2 },
];

/** Draws both. `fonte` stands in for the road behind; where it is null the glass is dark. */
export function retrovisores(g: Context, key: string, at: Placing, fonte?: CanvasImageSource | null): void {
  const boxes = CABINS[key]?.mirrors;
  if (!boxes) return;
  for (const glass of GLASSES) {
    const [x0, y0, x1, y1] = boxes[glass.name];
    const [x, y, w, h] = [at.x + x0 * at.k, at.y + y0 * at.k, (x1 - x0) * at.k, (y1 - y0) * at.k];
    if (y + h <= 0) continue;
    const seen = fonte !== undefined ? fonte : w < glass.least ? null : renderEspelho(...glass.size(w, h), glass.behind);
    const mask = mascaraVidro(key, boxes[glass.name], glass.name);
    if (!mask) {
      vidro(g, seen, x, y, w, h, glass);
      continue;
    }
    g.drawImage(telaVidro(glass, Math.ceil(w), Math.ceil(h), seen, mask), x, y, w, h);
  }
}

interface Layer {
  g: Context;
  /** What lies in it. */
  seen: CanvasImageSource | null;
  mask: CanvasImageSource;
  drawn: number;
}

const layers: Partial<Record<Glass['name'], Layer>> = {};

/** A reflection in the shape of its glass; made again when there is another one. */
function telaVidro(glass: Glass, w: number, h: number, seen: CanvasImageSource | null, mask: CanvasImageSource): HTMLCanvasElement {
  const { drawn } = glass.behind;
  const layer = (layers[glass.name] ??= { g: surface(0, 0).getContext('2d')!, seen, mask, drawn });
  const { canvas } = layer.g;
  if (canvas.width === w && canvas.height === h && layer.seen === seen && layer.mask === mask && layer.drawn === drawn) return canvas;
  Object.assign(layer, { seen, mask, drawn });
  Object.assign(canvas, { width: w, height: h });
  withState(layer.g, () => {
    vidro(layer.g, seen, 0, 0, w, h, glass);
    layer.g.globalCompositeOperation = 'destination-in';
    layer.g.drawImage(mask, 0, 0, w, h);
  });
  return canvas;
}

function vidro(g: Context, c: CanvasImageSource | null, x: number, y: number, w: number, h: number, { escW, deslocX }: Glass): void {
  withState(g, () => {
    g.beginPath();
    g.rect(x, y, w, h);
    g.clip();
    if (!c) {
      g.fillStyle = '#1a2029';
      g.fillRect(x, y, w, h);
      return;
    }
    const { width, height } = c as HTMLCanvasElement;
    const scale = Math.max((escW * w) / width, h / height);
    const [dw, dh] = [width * scale, height * scale];
    withState(g, () => {
      // As a mirror shows it: right and left change places.
      g.translate(x + w + deslocX * (dw - w), y + (h - dh) / 2);
      g.scale(-1, 1);
      g.drawImage(c, 0, 0, dw, dh);
    });
    const shade = g.createLinearGradient(0, y, 0, y + h);
    g.fillStyle = stops(shade, [0, 'rgba(0,0,0,.28)'], [0.25, 'rgba(0,0,0,0)'], [0.8, 'rgba(0,0,0,0)'], [1, 'rgba(0,0,0,.32)']);
    g.fillRect(x, y, w, h);
    const sheen = g.createLinearGradient(x, y, x + 0.8 * w, y + h);
    g.fillStyle = stops(sheen, [0.3, 'rgba(255,255,255,0)'], [0.45, 'rgba(255,255,255,.08)'], [0.6, 'rgba(255,255,255,0)']);
    g.fillRect(x, y, w, h);
  });
}

/** What the mirrors of a parked car show. */
export const fundoGaragem = (): HTMLImageElement | null => lazyImage(assetUrl('garagem/base.webp'));
