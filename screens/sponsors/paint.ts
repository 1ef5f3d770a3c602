// Builds a part of the page from what it shows, and only when that has changed.
import { i18n } from '../../i18n/i18n.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { S } from './state.ts';

const CONTROLS = 'button, a, [tabindex]';
const shown = new WeakMap<Element, string>();

/** Counts the times that the page's words changed: they come later than the choice of their language. */
let spoken = 0;
i18n.aoTrocar(() => void spoken++);

/** `what` is all that `build` looks at, but for the words and the circuits' names. The keyboard stays where it was. */
export function paint(host: HTMLElement, what: unknown, build: () => Child): void {
  const key = JSON.stringify([spoken, S.pistas !== null, what]);
  if (shown.get(host) === key) return;
  shown.set(host, key);
  const at = [...host.querySelectorAll(CONTROLS)].indexOf(document.activeElement!);
  fill(host, build());
  if (at >= 0) host.querySelectorAll<HTMLElement>(CONTROLS)[at]?.focus({ preventScroll: true });
}

/** A row of a summary. */
export const linha = (label: string, value: string): HTMLElement => h('div', { class: 'linha' }, h('span', null, label), h('b', null, value));
