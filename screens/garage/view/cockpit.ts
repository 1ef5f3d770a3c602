// The car from the driver's seat, as if it were being driven. It costs nothing while nobody sees it.
import { SPRITE_KEY } from '../../../render/cars/art.ts';
import { h } from '../../../ui/h.ts';
import { demoDrive } from '../../drivers/sheet/wheel.ts';
import type { Garage } from './actions.ts';

/** Milliseconds between two looks at whether somebody sees it. */
const LOOK = 500;
/** Where the windscreen ends when the cabin's picture stands alone, and what it is enlarged by so that it covers all. */
const SILL = 0.58;
const OVER = 1.02;

export interface Cockpit {
  canvas: HTMLCanvasElement;
  mark(): void;
  stop(): void;
}

export function cockpit(secao: HTMLElement, garage: Garage): Cockpit {
  const canvas = h('canvas', { class: 'cockpit', hidden: true, 'aria-hidden': 'true' });
  let stopNext: (() => void) | null = null;
  const next = (): void => {
    const id = requestAnimationFrame(cockpitQuadro);
    stopNext = () => cancelAnimationFrame(id);
  };
  const cockpitQuadro = (now: number): void => {
    stopNext = null;
    const { ckOn, ctx } = garage.state;
    if (!ckOn || !canvas.isConnected) return;
    const [w, high] = [canvas.offsetWidth, canvas.offsetHeight];
    if (!w || !high || document.hidden || !secao.classList.contains('on')) {
      const id = setTimeout(() => cockpitQuadro(performance.now()), LOOK);
      stopNext = () => clearTimeout(id);
      return;
    }
    paint(canvas, w, high, SPRITE_KEY[ctx.base.id] ?? 'muzzo', now / 1000);
    next();
  };
  return {
    canvas,
    mark() {
      const { ckOn } = garage.state;
      canvas.hidden = !ckOn;
      if (ckOn && !stopNext) next();
    },
    stop: () => stopNext?.(),
  };
}

/** Shares of the height that are darkened, so that words can be read there: above, and below. */
const SHADES = [
  [0.16, 0],
  [0.72, 0.9],
] as const;

function paint(canvas: HTMLCanvasElement, w: number, high: number, key: string, t: number): void {
  const density = Math.min(2, devicePixelRatio);
  const [across, down] = [Math.round(w * density), Math.round(high * density)];
  if (canvas.width !== across) canvas.width = across;
  if (canvas.height !== down) canvas.height = down;
  const g = canvas.getContext('2d')!;
  g.setTransform(across / w, 0, 0, down / high, 0, 0);
  g.clearRect(0, 0, w, high);
  const views = globalThis.ZNK_VISAO!;
  try {
    views.cabineGaragem(g, w, high, key, t);
  } catch (error) {
    console.warn('cabineGaragem', error);
    const cabin = views.arteCarro('cabine', key);
    if (cabin) {
      const { im, linha = SILL } = cabin;
      const scale = Math.max(w / im.width, high / im.height) * OVER;
      const [wide, tall] = [im.width * scale, im.height * scale];
      g.drawImage(im, (w - wide) / 2, Math.min(0, Math.max(high - tall, SILL * high - linha * tall)), wide, tall);
    }
    const wheel = Math.min(0.34 * w, 0.6 * high);
    views.volante(g, key, w, high, 0.28 * Math.sin(0.8 * t), demoDrive(t), null, w / 2, 0.64 * high + 0.3 * wheel, wheel);
  }
  for (const [clear, dark] of SHADES) {
    const shade = g.createLinearGradient(0, clear * high, 0, dark * high);
    shade.addColorStop(0, 'rgba(5, 6, 10, 0)');
    shade.addColorStop(1, 'rgba(5, 6, 10, 0.86)');
    g.fillStyle = shade;
    g.fillRect(0, clear < dark ? clear * high : 0, w, clear < dark ? high : clear * high);
  }
}
