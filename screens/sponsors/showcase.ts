// Boards on the track for whoever reads this: a large one to open with, and one of each kind over its price.
import type { Category } from '../../protocol/board-catalogue.ts';
import { h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { pintarFoto } from './photo.ts';

/** Its photo is there in a larger size, too. */
const OPENING = { board: 'los-angeles-09', file: 'assets/ui/patrocinio.webp' };
const KINDS: Record<Category, string> = { premium: 'ibiza-09', pro: 'new-york-17', starter: 'tokyo-16' };
const FACE = "800 120px 'Unbounded'";

export const showcase = (): Promise<void> => show(element<HTMLCanvasElement>('vitrine'), OPENING.board, T('YOUR BRAND HERE'), OPENING.file);

const painted = new Map<string, HTMLCanvasElement>();

/** `words` stand on the board. */
export function photoOfKind(category: Category, words: string): HTMLCanvasElement {
  const known = painted.get(words);
  if (known) return known;
  const canvas = h('canvas', { 'aria-hidden': 'true' });
  painted.set(words, canvas);
  void show(canvas, KINDS[category], words);
  return canvas;
}

async function show(canvas: HTMLCanvasElement, board: string, words: string, file?: string): Promise<void> {
  await document.fonts.load(FACE).catch(() => {});
  canvas.hidden = (await pintarFoto(canvas, board, poster(words), { file })) === false;
}

function poster(words: string): HTMLCanvasElement {
  const canvas = h('canvas', { width: 1248, height: 320 });
  const g = canvas.getContext('2d')!;
  const colour = (name: string): string => getComputedStyle(document.documentElement).getPropertyValue(name);
  g.fillStyle = colour('--you');
  g.fillRect(0, 0, canvas.width, canvas.height);
  g.fillStyle = colour('--ink');
  g.font = `${FACE}, ${colour('--font-display')}`;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.letterSpacing = '-4px';
  g.fillText(words, canvas.width / 2, canvas.height * 0.53, canvas.width * 0.9);
  return canvas;
}
