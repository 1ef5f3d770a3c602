// Short messages over everything, the race included. They take no input away from the game.
import { h } from './h.ts';

const DURATION = 3200;
const MOST = 3;

let stack: HTMLElement | null = null;

export type ToastKind = 'go' | 'harm' | 'you';

export function toast(text: string, kind?: ToastKind): void {
  setTimeout(lasting(text, kind), DURATION);
}

/** Stays until the answer is called. */
export function lasting(text: string, kind?: ToastKind): () => void {
  if (!stack?.isConnected) {
    stack = h('div', { class: 'ui-toasts', role: 'status', 'aria-live': 'polite' });
    document.body.append(stack);
  }
  const line = h('div', { class: `ui-toast ${kind ?? ''}` }, text);
  stack.append(line);
  while (stack.childElementCount > MOST) stack.firstElementChild!.remove();
  return () => line.remove();
}
