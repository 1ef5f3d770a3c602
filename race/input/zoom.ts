// A zoom made in the menus would leave the race's buttons outside the window, and thumbs that drive can't undo it: while a
// race is on, the page is drawn as much smaller as the browser enlarges it. The menus find their zoom again.

/** What can't be seen. */
const SLIGHT = 1.01;

let racing = false;

/** How many times smaller the page is drawn. */
export function shrunk(): number {
  const scale = globalThis.visualViewport?.scale ?? 1;
  return racing && scale > SLIGHT ? scale : 1;
}

export function setUpZoom(): void {
  for (const change of ['resize', 'scroll']) globalThis.visualViewport?.addEventListener(change, fit);
}

export function showWhole(on: boolean): void {
  racing = on;
  fit();
}

function fit(): void {
  const by = shrunk();
  const { offsetLeft = 0, offsetTop = 0 } = globalThis.visualViewport ?? {};
  document.documentElement.style.transform = by === 1 ? '' : `translate(${offsetLeft}px, ${offsetTop}px) scale(${1 / by})`;
}
