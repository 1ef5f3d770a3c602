// Puts a text on the clipboard, by the old way where the browser refuses the new one.
import { h } from './h.ts';

/** False when nothing was copied. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    const field = h('textarea', { readonly: true, style: { position: 'fixed', opacity: 0 } }, text);
    const active = document.activeElement;
    (active?.closest('[role="dialog"]') ?? document.body).append(field);
    field.select();
    const copied = document.execCommand('copy');
    field.remove();
    if (active instanceof HTMLElement) active.focus({ preventScroll: true });
    return copied;
  }
}
