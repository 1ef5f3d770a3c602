// Short messages over everything, the race included. They take no input away from the game.
import { h } from './h.ts';

/** Milliseconds that one stays, and how many there are at once. A page may set its own. */
export const toasts = { duration: 3200, most: 3 };

let stack: HTMLElement | null = null;

export type ToastKind = 'go' | 'harm' | 'you';

export function toast(text: string, kind?: ToastKind): void {
  setTimeout(lasting(text, kind), toasts.duration);
}

/** Stays until the answer is called. */
export function lasting(text: string, kind?: ToastKind): () => void {
  if (!stack?.isConnected) {
    stack = h('div', { class: 'ui-toasts', role: 'status', 'aria-live': 'polite' });
    document.body.append(stack);
  }
  const line = h('div', { class: `ui-toast ${kind ?? ''}` }, text);
  stack.append(line);
  while (stack.childElementCount > toasts.most) stack.firstElementChild!.remove();
  return () => line.remove();
}
