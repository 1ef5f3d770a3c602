// Styles of rooms that are loaded late.
import { h } from './h.ts';

/** Puts them on for good. */
export function wear(...styles: string[]): void {
  document.head.append(h('style', null, styles.join('\n')));
}
