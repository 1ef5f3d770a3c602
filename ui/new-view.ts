// What happens when a screen or dialog has just come: the press that asked for it is answered, and the second half of a
// double click, which was meant for what was there before, does nothing.
import { h } from './h.ts';

/** Milliseconds. */
const CALM = 300;

let asked: Element | null = null;

/** Shows on a button that its press was heard, until something comes of it. */
export function heard(button: Element): void {
  asked = button;
  button.setAttribute('aria-busy', 'true');
}

export function newView(): void {
  asked?.removeAttribute('aria-busy');
  // The keyboard stays where it is, too.
  const pane = h('div', { class: 'ui-calm', on: { mousedown: (event) => event.preventDefault() } });
  document.body.append(pane);
  pane.animate([], CALM).onfinish = () => pane.remove();
}
