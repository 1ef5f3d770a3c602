// The picture behind the sheet: the driver and the car in their garage, with what drifts through it.
import type { DriverIdentity } from '../../../content/drivers.ts';
import { assetUrl, fetchAhead } from '../../../render/images.ts';
import { h } from '../../../ui/h.ts';
import { inTurn } from '../../../ui/load-order.ts';
import { parkMiller } from '../../motes.ts';
import { identityOf } from '../identity.ts';
import { targeting } from './targeting.ts';

const sceneUrl = (driver: string): string => assetUrl(`zinko/${driver}.webp`);

const asked = new Set<string>();

/** Has the garages there before they are looked at: the first at once, the others for who looks around. */
export function preloadScenes(drivers: readonly string[]): void {
  for (const [i, driver] of drivers.entries()) {
    if (asked.has(driver)) continue;
    asked.add(driver);
    void inTurn(i === 0 ? 's-garage' : 'rest', () => fetchAhead(sceneUrl(driver)));
  }
}

/** Milliseconds for which mev's instruments look around after the driver has come. */
const ANALYSIS = 3600;
/** Milliseconds after which the last picture steps back while the next one is on its way. */
const PATIENCE = 200;
/** The driver with instruments of her own. */
const ANALYST = 'mev';

export interface Scene {
  /** From back to front. */
  elements: HTMLElement[];
  /** `weapon` is what the car shoots; the `first` driver of a sheet comes without a flash. */
  show(driver: string, weapon: string, first: boolean): void;
  stop(): void;
}

/** `root` is the sheet that wears the driver's colours. */
export function scene(root: HTMLElement): Scene {
  const picture = (): HTMLImageElement => h('img', { alt: '', draggable: 'false' });
  let [shown, hidden] = [picture(), picture()];
  const art = h('div', { class: 'zv-art', 'aria-hidden': 'true' }, shown, hidden);
  const layer = (kind: string): HTMLElement => h('div', { class: kind, 'aria-hidden': 'true' });
  const dust = layer('zv-dust');
  const flash = layer('zv-flash');
  let choices = 0;
  let analysis = 0;

  /** The last choice counts, in whatever order the pictures come. The one on show stays until then. */
  const trocarCena = async (driver: string, first: boolean): Promise<void> => {
    const mine = ++choices;
    hidden.src = sceneUrl(driver);
    const asked = performance.now();
    art.classList.add('coming');
    const came = (hidden.complete && hidden.naturalWidth > 0) || (await hidden.decode().then(() => true, () => false));
    if (mine !== choices) return;
    art.classList.remove('coming');
    // Whoever has stepped back already doesn't leave once more.
    shown.className = first || performance.now() - asked > PATIENCE ? '' : 'off';
    void hidden.offsetWidth; // Starts its entrance anew.
    hidden.className = came ? 'on' : '';
    [shown, hidden] = [hidden, shown];
  };

  const ligarTec = (driver: string, weapon: string): void => {
    clearTimeout(analysis);
    art.querySelector('.zv-tec')?.remove();
    root.classList.remove('tec');
    if (driver !== ANALYST) return;
    art.append(targeting(weapon));
    void root.offsetWidth;
    root.classList.add('tec');
    analysis = window.setTimeout(() => root.classList.remove('tec'), ANALYSIS);
  };

  return {
    elements: [art, layer('zv-fog'), layer('zv-fog low'), layer('zv-scan'), dust, layer('zv-shade'), flash],
    show(driver, weapon, first) {
      void trocarCena(driver, first);
      ligarTec(driver, weapon);
      dust.replaceChildren(...particulas(identityOf(driver)).map(speck));
      flash.className = 'zv-flash';
      if (first) return;
      void flash.offsetWidth;
      flash.classList.add('on');
    },
    stop: () => clearTimeout(analysis),
  };
}

/** Place and drift in percent of the sheet, size in pixels, times in seconds. */
export interface Particle {
  x: number;
  y: number;
  size: string;
  duration: string;
  delay: string;
  drift: number;
}

/** The same driver always has the same ones. */
export function particulas({ fx, fx_n }: Pick<DriverIdentity, 'fx' | 'fx_n'>): Particle[] {
  const draw = parkMiller(7);
  return Array.from({ length: fx_n }, () => ({
    x: Math.round(draw() * 96 + 2),
    size: (fx === 'diamond' ? 10 + 14 * draw() : 3 + 5 * draw()).toFixed(1),
    duration: ((fx === 'ember' ? 6 : 9) + 9 * draw()).toFixed(1),
    delay: (-14 * draw()).toFixed(1),
    drift: Math.round((draw() - 0.5) * 18),
    y: Math.round(8 + 60 * draw()),
  }));
}

const speck = ({ x, y, size, duration, delay, drift }: Particle): HTMLElement =>
  h('i', { style: { left: `${x}%`, '--y': `${y}%`, '--size': `${size}px`, '--drift': `${drift}cqw`, 'animation-duration': `${duration}s`, 'animation-delay': `${delay}s` } });
