// Styles of rooms that are loaded late.
import { h } from './h.ts';

/** Puts them on for good. */
export function wear(...styles: string[]): HTMLElement {
  const sheet = h('style', null, styles.join('\n'));
  document.head.append(sheet);
  return sheet;
}
