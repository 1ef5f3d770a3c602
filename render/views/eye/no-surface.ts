// A drawing surface on which nothing is drawn.

import { surface } from '../../baked.ts';
import type { GlowContext } from '../../glow.ts';

const nothing = (): void => {};

/** Takes every setting and every operation of a real one. */
export const NULO = makeNothing();

function makeNothing(): GlowContext {
  const real = surface(1, 1).getContext('2d')!;
  const gradient = { addColorStop: nothing };
  const answers = {
    __sujo: false,
    canvas: real.canvas,
    createLinearGradient: () => gradient,
    createRadialGradient: () => gradient,
    createConicGradient: () => gradient,
    createPattern: () => null,
    measureText: () => ({ width: 0 }),
    getLineDash: () => [],
    getTransform: () => new DOMMatrix(),
  };
  const none: Record<string, unknown> = {};
  for (const name of Object.getOwnPropertyNames(CanvasRenderingContext2D.prototype)) {
    const value = real[name as keyof typeof real];
    none[name] = typeof value === 'function' ? nothing : value;
  }
  return Object.assign(none, answers) as unknown as GlowContext;
}
