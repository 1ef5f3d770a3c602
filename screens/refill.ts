// Screens that are painted anew after every choice.
import { fill, type Child } from '../ui/h.ts';

/** Fills an element with what is written in English; the keyboard stays on the control that it was on. */
export function refill(host: Element, ...children: Child[]): void {
  const controls = (): HTMLElement[] => [...host.querySelectorAll<HTMLElement>('button')];
  const at = controls().indexOf(document.activeElement as HTMLElement);
  fill(host, ...children);
  globalThis.ZNK_I18N?.aplicar(host);
  if (at >= 0) controls()[at]?.focus({ preventScroll: true });
}
