// Fits an advertiser's picture to a board, in the browser: only its pixels ever leave it.
import { T } from '../../ui/translate.ts';
import { carregarImg } from './photo.ts';
import type { Board } from './state.ts';

export const KINDS = ['image/png', 'image/jpeg', 'image/webp'];
/** Characters of a data URL that the server takes. */
const LONGEST = 6.5 * 1024 * 1024;
const THUMB = 480;
/** Of a board's height, on all sides. */
const SAFE = 0.12;

type Size = readonly [width: number, height: number];

export async function lerArquivo(file: File): Promise<HTMLImageElement> {
  if (!KINDS.includes(file.type)) throw new Error(T('PNG, JPG or WebP only.'));
  const address = URL.createObjectURL(file);
  try {
    return await carregarImg(address);
  } catch {
    throw new Error(T('Could not read that image.'));
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Where a picture covers a board: in its own proportions, in the middle. */
export function cover([w, h]: Size, [iw, ih]: Size): [x: number, y: number, width: number, height: number] {
  const scale = Math.max(w / iw, h / ih);
  return [(w - iw * scale) / 2, (h - ih * scale) / 2, iw * scale, ih * scale];
}

function surface(width: number, height: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const g = canvas.getContext('2d')!;
  g.imageSmoothingQuality = 'high';
  return [canvas, g];
}

/** Data URLs of the picture as the board takes it, and of a small one. */
export function reenquadrar(image: HTMLImageElement, px: Size): { dados: string; thumb: string } {
  const [canvas, g] = surface(...px);
  g.fillStyle = '#000';
  g.fillRect(0, 0, ...px);
  g.drawImage(image, ...cover(px, [image.naturalWidth, image.naturalHeight]));
  const webp = canvas.toDataURL('image/webp', 0.92);
  // Browsers that can't write WebP answer with a PNG, which the server doesn't take.
  const fits = webp.startsWith('data:image/webp') && webp.length <= LONGEST;
  const [small, s] = surface(THUMB, Math.round((THUMB * px[1]) / px[0]));
  s.drawImage(canvas, 0, 0, small.width, small.height);
  return { dados: fits ? webp : canvas.toDataURL('image/jpeg', 0.88), thumb: small.toDataURL('image/webp', 0.7) };
}

/** A picture of the board's size that shows what is safe from the edge. */
export function gabarito({ pista, indice, px: [w, h] }: Board): void {
  const [canvas, g] = surface(w, h);
  g.fillStyle = '#101018';
  g.fillRect(0, 0, w, h);
  g.strokeStyle = '#E7B847';
  g.lineWidth = Math.max(2, w / 340);
  g.strokeRect(0, 0, w, h);
  const margin = Math.round(SAFE * h);
  g.strokeStyle = '#00E8FF';
  g.lineWidth = Math.max(1, w / 680);
  g.setLineDash([12, 10]);
  g.strokeRect(margin, margin, w - 2 * margin, h - 2 * margin);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  const write = (text: string, weight: number, size: number, colour: string, y: number): void => {
    g.font = `${weight} ${Math.round(size * h)}px 'Chakra Petch', monospace`;
    g.fillStyle = colour;
    g.fillText(text, w / 2, h / 2 + y * h);
  };
  write(`${w} × ${h}`, 700, 0.11, '#F5F7FF', -0.06);
  write(`${T('SAFE AREA')} · ${pista} #${indice}`, 600, 0.07, '#8D90A6', 0.09);
  const link = document.createElement('a');
  link.download = `gabarito-${pista}-${indice}-${w}x${h}.png`;
  link.href = canvas.toDataURL('image/png');
  link.click();
}
