// Draws a text as a QR code.
import { encode } from 'uqr';

/** Modules of white around the code: scanners need some. */
const BORDER = 2;

/** `px`: about so many pixels wide; each module gets whole ones, so that its edges are sharp. */
export function desenhar(canvas: HTMLCanvasElement, text: string, { px = 220 } = {}): boolean {
  const { data, size } = encode(text, { ecc: 'M', border: BORDER });
  const module = Math.max(1, Math.round(px / size));
  canvas.width = canvas.height = size * module;
  const g = canvas.getContext('2d')!;
  g.fillStyle = '#fff';
  g.fillRect(0, 0, canvas.width, canvas.height);
  g.fillStyle = '#05060a';
  data.forEach((row, y) => row.forEach((dark, x) => dark && g.fillRect(x * module, y * module, module, module)));
  return true;
}
