// Screens that are painted anew after every choice.
import { fill, type Child } from '../ui/h.ts';

const CONTROLS = 'button, input, select, [tabindex="0"]';

/**
 * Fills an element with what is written in English. The keyboard stays on the control that it was on, and fields that
 * have a name keep what was typed into them.
 */
export function refill(host: Element, ...children: Child[]): void {
  const controls = (): HTMLInputElement[] => [...host.querySelectorAll<HTMLInputElement>(CONTROLS)];
  const fields = (): Map<string, HTMLInputElement> =>
    new Map([...host.querySelectorAll<HTMLInputElement>('[name]')].map((field) => [field.name, field]));
  const typed = fields();
  const active = document.activeElement as HTMLInputElement;
  const at = controls().indexOf(active);
  fill(host, ...children);
  globalThis.ZNK_I18N?.aplicar(host);

  const now = fields();
  for (const [name, field] of now) field.value = typed.get(name)?.value ?? field.value;
  if (at < 0) return;
  const same = active.name ? now.get(active.name) : controls()[at];
  same?.focus({ preventScroll: true });
  if (active.name && active.selectionStart !== null) same?.setSelectionRange?.(active.selectionStart, active.selectionEnd);
}
