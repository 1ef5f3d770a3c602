// What several panels of the ceremony are made of.
import { fmtTime } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { Racer } from '../../race/identity.ts';
import type { ResultScreenData } from '../results/face.ts';
import { line, type Line } from './icons.ts';

/** A class and style with which an element comes in so many milliseconds after the flag. */
export const enters = (look: string, at: number, style?: Record<string, string>): { class: string; style: Record<string, string> } => ({
  class: `ra-in ${look}`,
  style: { '--at': `${at}ms`, ...style },
});

export const panel = (look: string, at: number, heading: string, icon: Line, ...children: Child[]): HTMLElement =>
  h('article', enters(`ui-panel ${look}`, at), h('h2', { class: 'ui-head' }, line(icon), T(heading)), children);

export type FacePainter = Pick<ResultScreenData, 'pintaRosto'>;

/** A racer's face in a ring, with whatever hangs on it. */
export function face({ pintaRosto }: FacePainter, car: Racer, ...around: Child[]): HTMLElement {
  const canvas = h('canvas');
  try {
    pintaRosto(canvas, car);
  } catch (error) {
    console.error('face', error);
  }
  // A portrait fills its card; here it fills a ring.
  canvas.removeAttribute('style');
  return h('span', { class: 'ui-face' }, around, canvas);
}

export const sparkles = (): Child => [0, 600, 1150].map((delay) => h('i', { class: 'ra-spark', style: { '--late': `${delay}ms` } }));

export const you = (): HTMLElement => h('i', { class: 'ra-you' }, T('YOU'));

/** Seconds as a time, or a dash for none. */
export const clock = (seconds: number): string => (seconds > 0 && Number.isFinite(seconds) ? fmtTime(seconds) : '—');

export const finishTime = ({ finished, time }: { finished: boolean; time: number }): string => (finished ? clock(time) : 'DNF');

/** Pictures of the first three places. */
export const medal = (place: number): string | undefined => ['crown', 'crown2', 'crown3'][place - 1];
