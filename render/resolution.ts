// How many pixels a frame has.
import { isTouch } from '../ui/page.ts';
import { local } from '../ui/store.ts';

/** Frame heights that a player can choose, in lines; the width follows the window. */
const RESOLUCOES = { hd: 720, fhd: 1080, '4k': 2160 } as const;
type Resolution = keyof typeof RESOLUCOES;

/** Names that older versions of the game stored. */
const OLD_NAMES: Record<string, Resolution | undefined> = { auto: 'fhd', alta: 'fhd', leve: 'hd' };
/** Pixels that a touch device may spend on a frame: one that runs out of graphics memory shows white. */
const TOUCH_BUDGET: Record<Resolution, number> = { hd: 1_100_000, fhd: 2_300_000, '4k': 4_200_000 };
/** Lines that are left from the governor's levels 3 and 4 up. */
const LOW_LINES = 720;
const LOWEST_LINES = 540;
/** A screen area with fewer lines than this says nothing about the screen. */
const LEAST_NATIVE = 360;

/** A touch device with little memory or few cores. */
export function isWeak(): boolean {
  const { deviceMemory, hardwareConcurrency } = navigator as Navigator & { deviceMemory?: number };
  return isTouch() && ((deviceMemory || Infinity) <= 4 || (hardwareConcurrency || Infinity) <= 4);
}

/** The device's own resolution: only a weak one starts below full HD. */
export const resolucaoPadrao = (): 'hd' | 'fhd' => (isWeak() ? 'hd' : 'fhd');

/** The resolution in force: the player's choice, else the device's own. */
function resolucaoEscolhida(): Resolution {
  const stored = local.get('znk2_qual') ?? '';
  const name = OLD_NAMES[stored] ?? stored;
  return Object.hasOwn(RESOLUCOES, name) ? (name as Resolution) : resolucaoPadrao();
}

/** Size in device pixels of a frame that is shown `cssWidth` × `cssHeight` large at governor level `lod`; `coarse` has no more lines than level 3. */
export function frameSize(cssWidth: number, cssHeight: number, lod: number, coarse = false): { W: number; H: number } {
  const width = cssWidth || 1280;
  const height = cssHeight || 720;
  const chosen = resolucaoEscolhida();
  let lines: number = RESOLUCOES[chosen];
  if (lod >= 3 || coarse) lines = Math.min(lines, LOW_LINES);
  if (lod >= 4) lines = Math.min(lines, LOWEST_LINES);
  const native = Math.round(height * (globalThis.devicePixelRatio || 1));
  if (native >= LEAST_NATIVE) lines = Math.min(lines, native);
  let scale = lines / height;
  if (isTouch()) {
    const pixels = width * height * scale * scale;
    if (pixels > TOUCH_BUDGET[chosen]) scale *= Math.sqrt(TOUCH_BUDGET[chosen] / pixels);
  }
  return { W: Math.round(width * scale), H: Math.round(height * scale) };
}
