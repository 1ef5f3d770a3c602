// A page without pixels, for painters: every picture has the same size, and every surface remembers what was drawn on it.
import { readFileSync } from 'node:fs';
import { vi } from 'vitest';
import type { Context } from '../render/view.ts';

type Corner = [x: number, y: number];
interface Surface {
  width: number;
  height: number;
  drawn: Drawing;
}

export interface Drawing {
  /** Filled shapes, the last on top, with all colours of a gradient. */
  fills: { color: string; shapes: Corner[][] }[];
  /** Pictures that were laid down, and where. */
  pictures: { source: object; x: number; y: number; w: number; h: number }[];
}

class Outline {
  shapes: Corner[][] = [];
  beginPath(): void {
    this.shapes = [];
  }
  moveTo(x: number, y: number): void {
    this.shapes.push([[x, y]]);
  }
  lineTo(x: number, y: number): void {
    if (this.shapes.length === 0) this.shapes.push([]);
    this.shapes.at(-1)!.push([x, y]);
  }
  arc(x: number, y: number, r: number): void {
    this.shapes.push([0, 1, 2, 3, 4, 5, 6, 7].map((i) => [x + r * Math.cos((i * Math.PI) / 4), y + r * Math.sin((i * Math.PI) / 4)]));
  }
  rect(x: number, y: number, w: number, h: number): void {
    this.shapes.push([[x, y], [x + w, y], [x + w, y + h], [x, y + h]]);
  }
  closePath(): void {}
}

/** Where nothing else is known of it, an operation does nothing. */
export function drawingContext(width = 1280, height = 720): { g: Context; drawn: Drawing } {
  const drawn: Drawing = { fills: [], pictures: [] };
  const gradient = (): object => {
    const colors: string[] = [];
    return { addColorStop: (_: number, color: string) => colors.push(color), toString: () => colors.join(' ') };
  };
  const outline = new Outline();
  const add = (path: Outline): void => void drawn.fills.push({ color: String(known.fillStyle), shapes: path.shapes });
  const known = Object.assign(outline, {
    canvas: { width, height, drawn }, globalAlpha: 1, lineDashOffset: 0, fillStyle: '' as unknown,
    fill: (path: Outline = outline) => add(path),
    fillRect(x: number, y: number, w: number, h: number) {
      const box = new Outline();
      box.rect(x, y, w, h);
      add(box);
    },
    clearRect: () => void (drawn.fills.length = drawn.pictures.length = 0),
    drawImage(source: object, ...at: number[]) {
      const [x = 0, y = 0, w = 0, h = 0] = at.slice(-4);
      drawn.pictures.push({ source, x, y, w, h });
    },
    createLinearGradient: gradient,
    createRadialGradient: gradient,
    measureText: () => ({ width: 1 }),
    getTransform: () => ({ a: 1, b: 0, isIdentity: true }),
  });
  const g = new Proxy(known, { get: (target, name) => (name in target ? target[name as keyof typeof target] : () => {}) });
  return { g: g as unknown as Context, drawn };
}

/** Lets painters run as in a page. Tables come from the site's own files. */
export function pageWithoutPixels(): void {
  const surface = (): object => {
    const context = drawingContext();
    return Object.assign(context.g.canvas, { getContext: (kind: string) => (kind === '2d' ? context.g : null) });
  };
  class Picture extends EventTarget {
    naturalWidth = 900;
    naturalHeight = 567;
    width = 900;
    height = 567;
    name = '';
    decode = async (): Promise<void> => {};
    set src(url: string) {
      this.name = url.match(/(\w[\w-]*)\.webp/)![1]!;
      queueMicrotask(() => this.dispatchEvent(new Event('load')));
    }
  }
  vi.stubGlobal('document', { createElement: surface });
  vi.stubGlobal('location', new URL('http://game/'));
  vi.stubGlobal('Image', Picture);
  vi.stubGlobal('Path2D', Outline);
  vi.stubGlobal('fetch', async (url: string) => new Response(readFileSync(`public/${url.split('?')[0]}`)));
}

/** The file that a picture was made from, whatever copies lie in between. */
export function fileOf(source: object): string {
  const { name, drawn } = source as Partial<Surface> & { name?: string };
  const first = drawn?.pictures[0];
  return name ?? (first ? fileOf(first.source) : '');
}

/** Every colour that a painted picture is made of. */
export const colorsOf = (source: object): string[] => (source as Surface).drawn?.fills.map(({ color }) => color) ?? [];

/** The colour of the topmost shape over a pixel. */
export function colorAt({ fills }: Drawing, x: number, y: number): string | undefined {
  return fills.findLast(({ shapes }) => shapes.some((shape) => covers(shape, x, y)))?.color;
}

function covers(shape: readonly Corner[], x: number, y: number): boolean {
  const crossed = shape.filter(([ax, ay], i) => {
    const [bx, by] = shape[(i + 1) % shape.length]!;
    return ay > y !== by > y && x < ax + ((y - ay) * (bx - ax)) / (by - ay);
  });
  return crossed.length % 2 === 1;
}
