// Figures over a race that tell whether the device or the line holds it up. While it is off a frame pays one test for it.
import { local } from '../../ui/store.ts';
import type * as Panel from './meter-panel.ts';

const STORED = 'znk2_perf';
/** Milliseconds. A gap as long as a PAUSE was no slow frame. */
const UPDATE = 500;
const PAUSE = 1000;
const STUTTER = 50;

/** Of the frames since the last update: when the last one began, the gaps between them, their number, the longest, the long ones. */
const sample = { ultimo: 0, soma: 0, n: 0, pior: 0, travadas: 0 };

let on = local.get(STORED) === '1' || /[?&]perf=1(?!\w)/.test(globalThis.location?.search ?? '');
/** Comes when the meter is first on. */
let panel: typeof Panel | null = null;

const restart = (ultimo: number): void => void Object.assign(sample, { ultimo, soma: 0, n: 0, pior: 0, travadas: 0 });

export const perf = {
  /** One frame, by its timestamp in milliseconds. */
  quadro(now: number): void {
    if (!on) return;
    const gap = now - sample.ultimo;
    if (sample.ultimo && gap < PAUSE) {
      sample.soma += gap;
      sample.n += 1;
      sample.pior = Math.max(sample.pior, gap);
      if (gap > STUTTER) sample.travadas += 1;
    }
    sample.ultimo = now;
  },
  ligar(wanted: boolean): void {
    on = Boolean(wanted);
    local.set(STORED, on ? '1' : '0');
    restart(0);
    panel?.forget();
    show();
  },
  ligado: (): boolean => on,
};
export type PerformanceMeter = typeof perf;

export function setUpMeter(): void {
  show();
  setInterval(update, UPDATE);
}

function show(): void {
  document.body.classList.toggle('perf-on', on);
  if (on && !panel) import('./meter-panel.ts').then((module) => (panel = module), console.error);
}

function update(): void {
  // What the menus took is no race's first frame.
  if (!on || !document.body.classList.contains('racing')) return restart(0);
  panel?.paint(sample);
  restart(sample.ultimo);
}
