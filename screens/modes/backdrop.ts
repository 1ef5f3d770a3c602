// The city and the cars behind the doors. They are blurred once, in small canvases, and stretched: a blur over the whole
// screen would be paid for in every frame.
import { assetUrl } from '../../render/images.ts';

let wanted = '';

/** The middle of the city's painting. One that doesn't come leaves the dark. */
export function paintCity(canvas: HTMLCanvasElement, city: string): void {
  if (city === wanted) return;
  wanted = city;
  canvas.classList.remove('on');
  const painting = new Image();
  painting.addEventListener('load', () => {
    if (wanted !== city) return;
    const { naturalWidth: width, naturalHeight: height } = painting;
    const band = Math.min(height, (width * 9) / 16);
    blurred(canvas, (g) => g.drawImage(painting, 0, (height - band) / 2, width, band, -8, -6, canvas.width + 16, canvas.height + 12));
    canvas.classList.add('on');
  });
  painting.src = assetUrl(`cidade/${city}.webp`);
}

export function paintCar(canvas: HTMLCanvasElement, art: HTMLImageElement): void {
  if (canvas.classList.contains('ok')) return;
  blurred(canvas, (g) => g.drawImage(art, -10, -10, canvas.width + 20, canvas.height + 20));
  canvas.classList.add('ok');
}

/** Pixels between the copies that make a blur: Safari has no filters for a canvas. */
const SHIFTS = [4, -4, 2, -2, 1, -1];

function blurred(canvas: HTMLCanvasElement, draw: (g: CanvasRenderingContext2D) => void): void {
  const g = canvas.getContext('2d');
  if (!g) return;
  g.globalAlpha = 1;
  g.clearRect(0, 0, canvas.width, canvas.height);
  draw(g);
  g.globalAlpha = 0.5;
  for (const shift of SHIFTS) {
    g.drawImage(canvas, shift, 0);
    g.drawImage(canvas, 0, shift);
  }
}
