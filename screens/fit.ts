// Menus that lay themselves out by their own size: a page may be scaled or turned.

/** Puts on one class after the other until what stands in the box no longer overflows it. Each leaves something out. */
export function squeeze(root: Element, box: Element, levels: readonly string[]): void {
  root.classList.remove(...levels);
  for (const level of levels) {
    if (box.scrollHeight <= box.clientHeight + 1) return;
    root.classList.add(level);
  }
}
