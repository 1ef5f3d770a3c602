// While the page is turned by software the browser scrolls along the device's axes: long menus and dialogs scroll by hand.
import { girado } from '../../ui/page.ts';

const LONG = '#s-stage .body, #s-stake .body, #s-results, .ui-dialog > .body';
/** Pixels before a touch counts as a drag. */
const THRESHOLD = 8;

interface Drag {
  body: HTMLElement;
  x: number;
  y: number;
  from: number;
  scrolls: boolean;
}

export function setUpTurnedScroll(): void {
  let drag: Drag | null = null;
  addEventListener(
    'touchstart',
    ({ touches, target }) => {
      drag = null;
      const body = target instanceof Element ? target.closest<HTMLElement>(LONG) : null;
      const [touch] = touches;
      if (!girado() || !body || !touch || touches.length !== 1) return;
      drag = { body, x: touch.clientX, y: touch.clientY, from: body.scrollTop, scrolls: false };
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
      drag.scrolls ||= Math.abs(dx) >= THRESHOLD && Math.abs(dx) >= Math.abs(dy);
      if (!drag.scrolls) return;
      drag.body.scrollTop = drag.from + dx;
      if (event.cancelable) event.preventDefault();
    },
    { passive: false },
  );
  addEventListener('touchend', () => (drag = null), { passive: true });
}
