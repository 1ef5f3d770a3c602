// Screens that are painted anew after every choice.
import { fill, h, type Child } from '../ui/h.ts';

const CONTROLS = 'button, input, select, [tabindex="0"]';
/** What only holds other things: handlers sit on the rest. */
const HOLDERS = 'div, section, header';

/**
 * Fills an element with what is written in English. The keyboard stays on the control that it was on, and fields that
 * have a name keep what was typed into them.
 */
export function refill(host: Element, ...children: Child[]): void {
  inPlace(host, () => fill(host, ...children));
}

/** The same page with its news: what has not changed stays, so that no picture loads and no row makes its entrance again. */
export function refresh(host: Element, ...children: Child[]): void {
  inPlace(host, () => settle(host, h('div', null, ...children)));
}

function settle(host: Element, fresh: Element): void {
  const before = [...host.childNodes];
  const now = [...fresh.childNodes];
  for (const [i, node] of now.entries()) {
    const old = before[i];
    if (!old) host.append(node);
    else if (old.isEqualNode(node)) continue;
    else if (holdsTheSame(old, node)) settle(old as Element, node as Element);
    else old.replaceWith(node);
  }
  for (const node of before.slice(now.length)) node.remove();
}

const holdsTheSame = (old: Node, node: Node): boolean =>
  node instanceof Element && node.matches(HOLDERS) && old.cloneNode().isEqualNode(node.cloneNode());

function inPlace(host: Element, paint: () => void): void {
  const controls = (): HTMLInputElement[] => [...host.querySelectorAll<HTMLInputElement>(CONTROLS)];
  const fields = (): Map<string, HTMLInputElement> =>
    new Map([...host.querySelectorAll<HTMLInputElement>('[name]')].map((field) => [field.name, field]));
  const typed = fields();
  const active = document.activeElement as HTMLInputElement;
  const at = controls().indexOf(active);
  paint();
  globalThis.ZNK_I18N?.aplicar(host);

  const now = fields();
  for (const [name, field] of now) field.value = typed.get(name)?.value ?? field.value;
  if (at < 0 || active.isConnected) return;
  const same = active.name ? now.get(active.name) : controls()[at];
  same?.focus({ preventScroll: true });
  if (active.name && active.selectionStart !== null) same?.setSelectionRange?.(active.selectionStart, active.selectionEnd);
}
