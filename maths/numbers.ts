// Small numeric pieces that races, tables and logs share. Bit-exact: a rewrite of a sum changes races.
import { PI } from './dmath.ts';

/** The fixed step of a race, in seconds. */
export const DT = 1 / 60;

const TAU = PI * 2;

/** The seeded generator (mulberry32). Each call draws exactly one value. */
export class Rng {
  s: number;

  constructor(seed: number) {
    this.s = toU32(seed);
  }

  /** A real in 0..1, 1 excluded. */
  next(): number {
    this.s = (this.s + 0x6d2b79f5) >>> 0;
    let t = this.s;
    t = Math.imul(t ^ (t >>> 15), t | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  }

  range(a: number, b: number): number {
    return a + (b - a) * this.next();
  }

  /** A whole number in 0..n − 1. */
  int(n: number): number {
    return Math.floor(this.next() * n) % n;
  }
}

export function clamp(v: number, a: number, b: number): number {
  return v < a ? a : v > b ? b : v;
}

/** From 0 to 1 without a kink at either end. */
export function smoothstep(t: number): number {
  return t * t * (3 - 2 * t);
}

export function lerp(a: number, b: number, t: number): number {
  return a + (b - a) * t;
}

/** Brings a finite angle into −π..π; by steps, since a remainder rounds differently. */
export function wrapAngle(a: number): number {
  while (a > PI) a -= TAU;
  while (a < -PI) a += TAU;
  return a;
}

export function moveTowards(cur: number, target: number, maxDelta: number): number {
  const d = target - cur;
  return Math.abs(d) <= maxDelta ? target : cur + Math.sign(d) * maxDelta;
}

/** Any value as an unsigned 32-bit whole number: truncated, wrapped, 0 when it is no number. */
export function toU32(value: unknown): number {
  return numeric(value) >>> 0;
}

/** Any value as a signed 32-bit whole number: truncated, wrapped, 0 when it is no number. */
export function toI32(value: unknown): number {
  return numeric(value) | 0;
}

/** Objects from outside may refuse to become a number. */
function numeric(value: unknown): number {
  if (typeof value === 'number') return value;
  try {
    return Number(value);
  } catch {
    return NaN;
  }
}

/** The nearest whole number, halves towards +∞ (−2.5 gives −2). */
export function roundHalfUp(x: number): number {
  return Math.round(x);
}

/** Rounds the exact value to a number of decimals, ties away from zero. */
export function roundExact(x: number, decimals: number): number {
  return Number(x.toFixed(decimals));
}

/**
 * A lap distance brought into 0..length: ((s % length) + length) % length, bit for bit.
 * Within two laps the remainders are exact differences, which cost far less.
 */
export function wrapLap(s: number, length: number): number {
  const double = length * 2;
  const left = s >= 0 && s < double ? (s < length ? s : s - length) : s % length;
  const sum = left + length;
  return sum >= length && sum < double ? sum - length : sum % length;
}

/** Index of the last of the rising values that is at or below `value`, searched in 0..end − 1; 0 when none is. */
export function lastAtOrBelow(rising: ArrayLike<number>, value: number, end: number = rising.length): number {
  let lo = 0;
  let hi = end;
  while (lo < hi - 1) {
    const mid = (lo + hi) >> 1;
    if (rising[mid]! <= value) lo = mid;
    else hi = mid;
  }
  return lo;
}
