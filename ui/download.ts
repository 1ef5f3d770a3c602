// Hands the player a file that the page has made.
import { h } from './h.ts';

/** Milliseconds for the browser to take it. */
const TAKEN = 4000;

export function download(file: Blob | null, name: string): void {
  if (!file) return;
  const href = URL.createObjectURL(file);
  const link = h('a', { href, download: name, hidden: true });
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(href), TAKEN);
}
