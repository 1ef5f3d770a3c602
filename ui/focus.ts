// The keyboard is always on something that leads on, and nobody takes it from a dialog.

/** The dialog over all others. */
export const dialogOnTop = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('[aria-modal="true"]')].findLast((dialog) => dialog.getClientRects().length > 0);

/** What had it is gone, hidden or switched off. A dialog's frame leads nowhere: a screen that changes behind it puts it there. */
export function isFocusLost(): boolean {
  const held = document.activeElement;
  return !held || held === document.body || held.matches(':disabled, [aria-modal="true"]') || held.getClientRects().length === 0;
}

/** Puts the keyboard on the screen's way on, or on the results themselves, where a key still held must not start a race. */
export function focusOnward(): void {
  const dialog = dialogOnTop();
  if (dialog?.contains(document.activeElement)) return;
  const screen = document.querySelector<HTMLElement>('.screen.on');
  const wayOn = screen?.id === 's-results' ? null : screen?.querySelector<HTMLElement>('nav [data-main]:not(:disabled)');
  (dialog ?? wayOn ?? screen)?.focus({ preventScroll: true });
}

/** Switches buttons off while something runs. The keyboard comes back to the one that it was on, ready to try again. */
export async function whileOff(buttons: Iterable<HTMLButtonElement>, work: () => Promise<unknown>): Promise<void> {
  const all = [...buttons];
  const held = document.activeElement as HTMLElement | null;
  for (const button of all) button.disabled = true;
  try {
    await work();
  } finally {
    for (const button of all) button.disabled = false;
    if (isFocusLost()) held?.focus();
  }
}
