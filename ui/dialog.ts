// The frame of every dialog: veil, Escape, focus, and keys that never reach the game below.
import { h, type Child } from './h.ts';
import { focusOnward, isFocusLost } from './focus.ts';
import { onKeys } from './keys.ts';
import { newView } from './new-view.ts';

export interface Dialog {
  /** The element that screen styles may size. */
  readonly box: HTMLElement;
  readonly body: HTMLElement;
  readonly footer: HTMLElement;
  open(): void;
  close(): void;
  readonly isOpen: boolean;
}

export interface DialogOptions {
  title: Child;
  /** Name for screen readers where the title is no text. */
  label?: string;
  id?: string;
  /** Called after each closing, whatever caused it. */
  onClose?: () => void;
  /** False for what must be answered: neither Escape nor the veil closes it. A function is asked each time. */
  dismissable?: boolean | (() => boolean);
  /** Keys for what is inside, apart from Escape and Tab. */
  onKey?: (event: KeyboardEvent) => void;
}

const FOCUSABLE = 'button:not([disabled]), [href], input:not([disabled]), select, textarea, [tabindex="0"]';

/** Those on the page that need no answer. */
const open = new Set<() => void>();

/** For what begins by itself, and must be seen. */
export function closeDialogs(): void {
  for (const close of open) close();
}

export function dialog(options: DialogOptions): Dialog {
  const { title, label, id, onClose, dismissable = true } = options;
  const dismiss = (): void => {
    if (typeof dismissable === 'function' ? dismissable() : dismissable) close();
  };
  const body = h('div', { class: 'body' });
  const footer = h('footer');
  const box = h(
    'div',
    { class: 'ui-dialog', role: 'dialog', 'aria-modal': 'true', 'aria-label': label ?? (typeof title === 'string' ? title : null), tabindex: -1 },
    h('header', null, title),
    body,
    footer,
  );
  const veil = h('div', { class: 'ui-veil', id }, box);
  let before: Element | null = null;
  let stopKeys = (): void => {};

  const close = (): void => {
    if (!veil.classList.contains('on')) return;
    open.delete(close);
    stopKeys();
    veil.classList.remove('on');
    veil.remove();
    if (before instanceof HTMLElement) before.focus();
    // It may stand on a screen that the player has left meanwhile.
    if (isFocusLost()) focusOnward();
    onClose?.();
  };
  const onKey = (event: KeyboardEvent): boolean => {
    if (event.key === 'Escape') event.preventDefault();
    if (event.key === 'Escape' && !event.repeat) dismiss();
    else if (event.key === 'Tab') keepInside(box, event);
    else options.onKey?.(event);
    return true;
  };
  veil.addEventListener('pointerdown', (event) => {
    if (event.target !== veil) return;
    // The box keeps the keyboard.
    event.preventDefault();
    dismiss();
  });

  return {
    box,
    body,
    footer,
    close,
    get isOpen() {
      return veil.classList.contains('on');
    },
    open() {
      if (!veil.isConnected) {
        before = document.activeElement;
        document.body.append(veil);
        stopKeys = onKeys('dialog', onKey);
        newView();
        if (dismissable) open.add(close);
      }
      veil.classList.add('on');
      footer.hidden = footer.childElementCount === 0;
      (box.querySelector<HTMLElement>('[autofocus]') ?? body.querySelector<HTMLElement>(FOCUSABLE) ?? footer.querySelector<HTMLElement>(FOCUSABLE) ?? box).focus();
    },
  };
}

/** Tab goes round within the box. */
export function keepInside(box: HTMLElement, event: KeyboardEvent): void {
  const stops = [...box.querySelectorAll<HTMLElement>(FOCUSABLE)].filter((stop) => stop.offsetParent);
  const { activeElement: held } = document;
  // A control that was switched off has let go of the keyboard.
  const within = held !== box && box.contains(held);
  if (stops.length > 0 && within && held !== (event.shiftKey ? stops[0] : stops.at(-1))) return;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
}
