// The workshop around the turntable, in the driver's light.
import { assetUrl } from '../../../render/images.ts';
import { h } from '../../../ui/h.ts';
import { inTurn } from '../../../ui/load-order.ts';
import { hang } from '../../hang.ts';
import { parkMiller } from '../../motes.ts';

const MOTES = 16;

/** Places and drift in hundredths of the view, size in pixels, times in seconds. */
export function poeira(): { x: number; size: string; duration: string; delay: string; drift: number }[] {
  const draw = parkMiller(5);
  return Array.from({ length: MOTES }, () => ({
    x: Math.round(90 * draw() + 3),
    size: (2 + 3 * draw()).toFixed(1),
    duration: (11 + 10 * draw()).toFixed(1),
    delay: (-18 * draw()).toFixed(1),
    drift: Math.round(10 * (draw() - 0.5)),
  }));
}

/** The picture fades in when it has come. */
export function room(): HTMLImageElement {
  const image = h('img', { class: 'room', alt: '', draggable: 'false' });
  const arrived = (): void => image.classList.add('on');
  image.addEventListener('load', arrived);
  // Its turn may come when the garage has been left.
  let left = false;
  image.addEventListener('abort', () => (left = true), { once: true });
  void inTurn('s-shop', async () => left || hang(image, assetUrl('garagem/base.webp')));
  return image;
}

export function haze(): HTMLElement[] {
  const motes = poeira().map(({ x, size, duration, delay, drift }) =>
    h('i', { style: { left: `${x}%`, width: `${size}px`, height: `${size}px`, '--drift': `${drift}cqw`, 'animation-duration': `${duration}s`, 'animation-delay': `${delay}s` } }),
  );
  return [h('div', { class: 'light', 'aria-hidden': 'true' }), h('div', { class: 'dust', 'aria-hidden': 'true' }, motes)];
}
