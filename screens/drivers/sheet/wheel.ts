// The steering wheel of the driver's car, as if it were being driven. The view from the seat paints it, where it can.
import { SPRITE_KEY } from '../../../render/cars/art.ts';
import type { WheelScreenData } from '../../../render/views/cockpit/wheel-data.ts';

/** Gears a second; a wheel on a screen that is not in front is looked after this often, in milliseconds. */
const PACE = 0.55;
const LOOK = 500;

/** Five gears, again and again. */
export function demoDrive(t: number): WheelScreenData {
  const gear = Math.floor((PACE * t) % 5);
  const cycle = (PACE * t) % 1;
  return {
    kmh: Math.round(40 + 52 * gear + 48 * cycle), marcha: gear, rpm: 0.25 + 0.75 * cycle, nitro: 0.5 + 0.5 * Math.sin(0.4 * t),
    pos: 1, n: 6, volta: 1, voltas: 3, nitroOn: cycle > 0.8, re: false, t, mina: true, missil: true, trava: Math.sin(1.3 * t) > 0.2,
  };
}

export interface Wheel {
  /** Runs on when it does already. */
  turn(car: string, driver: string): void;
  stop(): void;
}

export function wheel(canvas: HTMLCanvasElement): Wheel {
  let key = '';
  let stopNext: (() => void) | null = null;
  const frame = (): void => {
    const id = requestAnimationFrame(volQuadro);
    stopNext = () => cancelAnimationFrame(id);
  };
  const later = (): void => {
    const id = setTimeout(() => volQuadro(performance.now()), LOOK);
    stopNext = () => clearTimeout(id);
  };
  const volQuadro = (now: number): void => {
    stopNext = null;
    const views = globalThis.ZNK_VISAO;
    if (!canvas.isConnected || !views) return;
    const [w, h] = [canvas.offsetWidth, canvas.offsetHeight];
    if (!w || !h || document.hidden) return later();
    const density = Math.max(2, Math.min(3, devicePixelRatio * 2));
    const [wide, high] = [Math.round(w * density), Math.round(h * density)];
    if (canvas.width !== wide) canvas.width = wide;
    if (canvas.height !== high) canvas.height = high;
    const g = canvas.getContext('2d')!;
    g.setTransform(wide / w, 0, 0, high / h, 0, 0);
    g.clearRect(0, 0, w, h);
    g.imageSmoothingQuality = 'high';
    const t = now / 1000;
    views.volante(g, key, w, h, 0.18 * Math.sin(0.8 * t), demoDrive(t), null, w / 2, h / 2, Math.min(0.96 * w, 1.62 * h));
    frame();
  };
  return {
    turn(car, driver) {
      key = SPRITE_KEY[car] ?? driver;
      if (!stopNext) frame();
    },
    stop() {
      stopNext?.();
      stopNext = null;
    },
  };
}
