// The page's own elements, by the ids that other subsystems know too.

/** An element that stands in the page from the start. */
export function element<Kind extends HTMLElement = HTMLElement>(id: string): Kind {
  const found = document.getElementById(id);
  if (!found) throw new Error(`the page has no #${id}`);
  return found as Kind;
}

export function onClick(id: string, action: () => void): void {
  element(id).addEventListener('click', action);
}

/** Once, before a page is seen. A laptop with a touch screen has a mouse all the same: what is used first decides. */
export const noticeTouch = (): boolean => document.body.classList.toggle('is-touch', matchMedia('(pointer: coarse)').matches);
/** A device for thumbs, as seen at the start. */
export const isTouch = (): boolean => document.body.classList.contains('is-touch');

const calm = globalThis.matchMedia?.('(prefers-reduced-motion: reduce)');
/** For players whom a picture makes sick that shakes, leans or flashes. */
export const isCalm = (): boolean => calm?.matches ?? false;

/** The page is drawn turned on its side right now. */
export const girado = (): boolean => document.body.classList.contains('girado');

/** An element's box in the window's own pixels. Browsers without `currentCSSZoom` measure in those of the zoomed screen around it. */
export function boxInWindow(element: Element): DOMRect {
  const { x, y, width, height } = element.getBoundingClientRect();
  let zoom = 1;
  let around = 'currentCSSZoom' in Element.prototype ? null : element;
  for (; around; around = around.parentElement) zoom *= Number(getComputedStyle(around).zoom) || 1;
  return new DOMRect(x * zoom, y * zoom, width * zoom, height * zoom);
}
