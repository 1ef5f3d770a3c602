// The sheet's layouts: wide, narrow, short, low as a phone on its side, upright.
import { boxInWindow } from '../../../ui/page.ts';
import { squeeze } from '../../fit.ts';

interface Parts {
  /** What the screen is called, and the driver's number. */
  head: HTMLElement;
  host: HTMLElement;
  section: HTMLElement | null;
  root: HTMLElement;
  panel: HTMLElement;
}

const SQUEEZE = ['aperta1', 'aperta2', 'aperta3', 'aperta4'];

/** Which layouts a sheet of this size has. */
export function layoutOf(w: number, h: number): Record<'retrato' | 'curto' | 'baixo' | 'estreito', boolean> {
  const retrato = h > 1.1 * w;
  const baixo = !retrato && h < 480;
  return { retrato, curto: !retrato && h < 560, baixo, estreito: !retrato && !baixo && w < 1000 };
}

export function medir({ host, section, root, panel, head }: Parts): void {
  const [w, h] = [host.clientWidth, host.clientHeight];
  if (!w || !h) return;
  const layout = layoutOf(w, h);
  for (const [name, on] of Object.entries(layout)) root.classList.toggle(name, on);
  const { retrato, baixo, estreito } = layout;
  const bar = baixo ? 44 : retrato ? 62 : 64;
  section?.style.setProperty('--zv-bar', `${bar}px`);
  section?.style.setProperty('--zv-up', `${retrato || baixo || estreito ? bar + 4 : 0}px`);
  squeeze(root, panel, retrato ? [] : SQUEEZE);
  // Long words in the row of buttons take their place.
  const buttons = document.getElementById('fsbtn');
  const words = [...head.children] as HTMLElement[];
  for (const word of words) word.hidden = false;
  for (const word of words) word.hidden = buttons !== null && boxInWindow(buttons).right > boxInWindow(word).left;
}
