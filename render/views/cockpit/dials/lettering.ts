// Text on instruments.

import { baked, surface, type Picture } from '../../../baked.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';

export const DIGITS = "'Chakra Petch', sans-serif";
const FNT = "'Chakra Petch', 'Unbounded', sans-serif";
const FACES = ["700 12px 'Chakra Petch'", "italic 700 12px 'Chakra Petch'"];

let here: boolean | undefined;

/** Whether the page's own type has arrived. The first call asks for it. */
function typeArrived(): boolean {
  if (here === undefined) for (const face of FACES) void document.fonts?.load(face).catch(() => {});
  return (here ||= FACES.every((face) => document.fonts?.check(face) ?? true));
}

/** The part of an instrument that stands still: painted once a size, and again when the page's type has arrived. */
export function guardado(id: string, w: number, h: number, desenha: (g: Context, w: number, h: number) => void): Picture {
  return baked(`instrument ${id}`, Math.ceil(w), Math.ceil(h), (g) => desenha(g, Math.ceil(w), Math.ceil(h)), typeArrived());
}

/** A display, when it last changed, and when it was last looked at. */
interface Shown {
  g: Context;
  at: number;
  seen: number;
}

const screens = new Map<string, Shown>();
/** When one of them last changed. They take turns, who has waited longest first: a frame has time for one. */
let changed = -1;
/** Seconds after which nobody waits for a display that isn't shown. */
const GONE = 0.5;

/** What a display shows. Like a real one it changes its picture so many times a second, and frames in between only copy it. */
export function displayed(id: string, w: number, h: number, now: number, paint: (g: Context) => void): HTMLCanvasElement {
  const [W, H] = [Math.ceil(w), Math.ceil(h)];
  let screen = screens.get(id);
  if (!screen) screens.set(id, (screen = { g: surface(W, H).getContext('2d')!, at: Infinity, seen: now }));
  screen.seen = now;
  const { g, at } = screen;
  const { canvas } = g;
  const resized = canvas.width !== W || canvas.height !== H;
  if (resized) Object.assign(canvas, { width: W, height: H });
  const isNext = (): boolean => now !== changed && [...screens.values()].every((other) => other.at >= at || Math.abs(now - other.seen) > GONE);
  if (resized || now < at || (now - at >= (drawsInSoftware() ? REFRESH.slow : REFRESH.fast) && isNext())) {
    screen.at = changed = now;
    g.clearRect(0, 0, W, H);
    withState(g, () => paint(g));
  }
  return canvas;
}

/** Seconds between two pictures of a display, with a graphics card and without. */
const REFRESH = { fast: 0.045, slow: 0.125 };

export interface Lettering {
  /** Middle unless given. */
  al?: CanvasTextAlign;
  /** Pixels that it may take. */
  larg?: number;
  peso?: number;
  ital?: boolean;
}

/** Text with a dark rim, no wider than it may be. */
export function txtFt(g: Context, s: string, x: number, y: number, sz: number, cor: string, { al = 'center', larg, peso = 800, ital }: Lettering = {}): void {
  const size = Math.max(3, sz);
  const font = (px: number): string => `${ital ? 'italic ' : ''}${peso} ${px.toFixed(1)}px ${FNT}`;
  g.font = font(size);
  if (larg) {
    const { width } = g.measureText(s);
    if (width > larg) g.font = font(Math.max(3, (size * larg) / width));
  }
  g.textAlign = al;
  g.textBaseline = 'alphabetic';
  if (size >= 9) {
    g.lineJoin = 'round';
    g.lineWidth = Math.max(0.8, 0.06 * size);
    g.strokeStyle = 'rgba(0,0,0,.8)';
    g.strokeText(s, x, y);
  }
  g.fillStyle = cor;
  g.fillText(s, x, y);
}
