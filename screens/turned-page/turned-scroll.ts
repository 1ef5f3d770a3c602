// While the page is turned by software the browser scrolls along the device's axes: whatever is longer or wider than it looks
// scrolls by hand.
import { girado } from '../../ui/page.ts';

/** These have hands of their own. */
const OWN = '#modo, input[type="range"]';
/** Pixels before a touch counts as a drag. */
const THRESHOLD = 8;

interface Drag {
  from: Element;
  x: number;
  y: number;
  /** Goes as far as the finger has gone; null until it is known what scrolls. */
  scroll: ((dx: number, dy: number) => void) | null;
}

export function setUpTurnedScroll(): void {
  let drag: Drag | null = null;
  addEventListener(
    'touchstart',
    ({ touches, target }) => {
      const [touch] = touches;
      const free = girado() && touch && touches.length === 1 && target instanceof Element && !target.closest(OWN);
      drag = free ? { from: target, x: touch.clientX, y: touch.clientY, scroll: null } : null;
    },
    { passive: true },
  );
  addEventListener(
    'touchmove',
    (event) => {
      const [touch] = event.touches;
      if (!drag || !touch) return;
      const dx = touch.clientX - drag.x;
      const dy = touch.clientY - drag.y;
      if (Math.hypot(dx, dy) >= THRESHOLD) drag.scroll ??= Math.abs(dx) >= Math.abs(dy) ? down(drag.from) : aside(drag.from);
      if (!drag.scroll) return;
      drag.scroll(dx, dy);
      if (event.cancelable) event.preventDefault();
    },
    { passive: false },
  );
  addEventListener('touchend', () => (drag = null), { passive: true });
}

/** What is below on the page lies to the left on the device. */
function down(from: Element): Drag['scroll'] {
  const body = nearest(from, (at, { overflowY }) => SCROLLS.test(overflowY) && at.scrollHeight > at.clientHeight);
  const top = body?.scrollTop ?? 0;
  return body && ((dx) => void (body.scrollTop = top + dx));
}

/** What is to the right lies below. */
function aside(from: Element): Drag['scroll'] {
  const body = nearest(from, (at, { overflowX }) => SCROLLS.test(overflowX) && at.scrollWidth > at.clientWidth);
  const left = body?.scrollLeft ?? 0;
  return body && ((_, dy) => void (body.scrollLeft = left - dy));
}

const SCROLLS = /auto|scroll/;

function nearest(from: Element, scrolls: (at: Element, style: CSSStyleDeclaration) => boolean): Element | null {
  for (let at: Element | null = from; at; at = at.parentElement) if (scrolls(at, getComputedStyle(at))) return at;
  return null;
}
