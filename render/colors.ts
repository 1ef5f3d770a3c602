// Colours as the painters write them: hexadecimal texts in, CSS texts out.

export type Triple = readonly [number, number, number];
type Color = string | Triple;

/** The channels of "#RGB" or "#RRGGBB", with or without the hash. */
export function hex(text: string): [number, number, number] {
  let digits = text.startsWith('#') ? text.slice(1) : text;
  if (digits.length === 3) digits = digits.replace(/./gs, '$&$&');
  const n = Number.parseInt(digits, 16) || 0;
  return [(n >> 16) & 255, (n >> 8) & 255, n & 255];
}

function triple(color: Color): Triple {
  return typeof color === 'string' ? hex(color) : color;
}

function channel(v: number): number {
  return v > 255 ? 255 : v > 0 ? Math.trunc(v) : 0;
}

export function rgba(color: Color, alpha: number): string {
  const [r, g, b] = triple(color);
  return `rgba(${channel(r)},${channel(g)},${channel(b)},${alpha})`;
}

/** Every channel times `factor` plus `add`. */
export function shade(color: Color, factor: number, add = 0): string {
  const [r, g, b] = triple(color);
  return `rgb(${channel(r * factor + add)},${channel(g * factor + add)},${channel(b * factor + add)})`;
}

export function mix(from: Color, to: Color, t: number): [number, number, number] {
  const a = triple(from);
  const b = triple(to);
  return [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t];
}

export function css(color: Triple): string {
  return shade(color, 1);
}

/** A gradient with its colours, each at a place from 0 to 1. */
export function stops(gradient: CanvasGradient, ...colors: readonly (readonly [place: number, color: string])[]): CanvasGradient {
  for (const [place, color] of colors) gradient.addColorStop(place, color);
  return gradient;
}
