// The race's own maths: the same bits on every engine, built from operations that IEEE 754 fixes.
// Polynomials are those of fdlibm; the evaluation order is part of every race's outcome.

export const PI = Math.PI;
const PI_2 = PI / 2;
const TWO_PI = PI * 2;
const SQRT2 = Math.SQRT2;

const TWO_OVER_PI = 0.6366197723675814;
const PIO2_1 = 1.5707963267341256;
const PIO2_1T = 6.077100506506192e-11;

const S1 = -1.66666666666666324348e-01;
const S2 = 8.33333333332248946124e-03;
const S3 = -1.98412698298579493134e-04;
const S4 = 2.75573137070700676789e-06;
const S5 = -2.50507602534068634195e-08;
const S6 = 1.58969099521155010221e-10;

const C1 = 4.16666666666666019037e-02;
const C2 = -1.38888888888741095749e-03;
const C3 = 2.48015872894767294178e-05;
const C4 = -2.75573143513906633035e-07;
const C5 = 2.08757232129817482790e-09;
const C6 = -1.13596475577881948265e-11;

const ATAN_HI = [
  4.63647609000806093515e-01, 7.85398163397448278999e-01,
  9.82793723247329054082e-01, 1.57079632679489655800e+00,
] as const;
const ATAN_LO = [
  2.26987774529616870924e-17, 3.06161699786838301793e-17,
  1.39033110312309984516e-17, 6.12323399573676603587e-17,
] as const;
const AT0 = 3.33333333333329318027e-01;
const AT1 = -1.99999999998764832476e-01;
const AT2 = 1.42857142725034663711e-01;
const AT3 = -1.11111104054623557880e-01;
const AT4 = 9.09088713343650656196e-02;
const AT5 = -7.69187620504482999495e-02;
const AT6 = 6.66107313738753120669e-02;
const AT7 = -5.83357013379057348645e-02;
const AT8 = 4.97687799461593236017e-02;
const AT9 = -3.65315727442169155270e-02;
const AT10 = 1.62858201153657823623e-02;

const LN2_HI = 6.93147180369123816490e-01;
const LN2_LO = 1.90821492927058770002e-10;
const INV_LN2 = Math.LOG2E;
const EXP_OVERFLOW = 709.782712893384;
const EXP_UNDERFLOW = -745.1332191019411;
const P1 = 1.66666666666666019037e-01;
const P2 = -2.77777777770155933842e-03;
const P3 = 6.61375632143793436117e-05;
const P4 = -1.65339022054652515390e-06;
const P5 = 4.13813679705723846039e-08;

const LG1 = 6.666666666666735130e-01;
const LG2 = 3.999999999940941908e-01;
const LG3 = 2.857142874366239149e-01;
const LG4 = 2.222219843214978396e-01;
const LG5 = 1.818357216161805012e-01;
const LG6 = 1.531383769920937332e-01;
const LG7 = 1.479819860511658591e-01;

const MIN_NORMAL = 2.2250738585072014e-308;
const TWO_54 = 18014398509481984;

/** Reads and writes the bit pattern of one real. */
const bits = new DataView(new ArrayBuffer(8));

/** Nearest whole number, halves away from zero; the platform's rounding sends them towards +∞. */
function roundAway(v: number): number {
  return v >= 0 ? Math.floor(v + 0.5) : -Math.floor(-v + 0.5);
}

/** Exactly 2^k for a whole number k. */
export function pow2(k: number): number {
  if (k > 1023) return Infinity;
  if (k < -1074) return 0;
  if (k >= -1022) {
    bits.setUint32(0, (k + 1023) << 20);
    bits.setUint32(4, 0);
  } else {
    const place = k + 1074;
    bits.setUint32(0, place >= 32 ? 1 << (place - 32) : 0);
    bits.setUint32(4, place < 32 ? 1 << place : 0);
  }
  return bits.getFloat64(0);
}

function kernelSin(y: number): number {
  const z = y * y;
  return y + (y * z) * (S1 + z * (S2 + z * (S3 + z * (S4 + z * (S5 + z * S6)))));
}

function kernelCos(y: number): number {
  const z = y * y;
  return (1 - 0.5 * z) + (z * z) * (C1 + z * (C2 + z * (C3 + z * (C4 + z * (C5 + z * C6)))));
}

// An infinite or missing angle needs no case of its own: the reduction turns it into NaN.
export function sin(x: number): number {
  const n = roundAway(x * TWO_OVER_PI);
  const y = (x - n * PIO2_1) - n * PIO2_1T;
  const quarter = n & 3;
  const value = (quarter & 1) === 0 ? kernelSin(y) : kernelCos(y);
  return quarter < 2 ? value : -value;
}

export function cos(x: number): number {
  const n = roundAway(x * TWO_OVER_PI);
  const y = (x - n * PIO2_1) - n * PIO2_1T;
  const quarter = n & 3;
  const value = (quarter & 1) === 0 ? kernelCos(y) : kernelSin(y);
  return quarter === 0 || quarter === 3 ? value : -value;
}

export function tan(x: number): number {
  const c = cos(x);
  if (c === 0) return x > 0 ? Infinity : -Infinity;
  return sin(x) / c;
}

export function atan(x: number): number {
  if (x !== x) return NaN;
  let a = x < 0 ? -x : x;
  if (a >= 1.0e11) {
    const right = ATAN_HI[3] + ATAN_LO[3];
    return x < 0 ? -right : right;
  }
  let hi = 0;
  let lo = 0;
  const banded = a >= 0.4375;
  if (banded) {
    if (a < 0.6875) {
      a = (2 * a - 1) / (2 + a);
      hi = ATAN_HI[0];
      lo = ATAN_LO[0];
    } else if (a < 1.1875) {
      a = (a - 1) / (a + 1);
      hi = ATAN_HI[1];
      lo = ATAN_LO[1];
    } else if (a < 2.4375) {
      a = (a - 1.5) / (1 + 1.5 * a);
      hi = ATAN_HI[2];
      lo = ATAN_LO[2];
    } else {
      a = -1 / a;
      hi = ATAN_HI[3];
      lo = ATAN_LO[3];
    }
  }
  const z = a * a;
  const w = z * z;
  const s1 = z * (AT0 + w * (AT2 + w * (AT4 + w * (AT6 + w * (AT8 + w * AT10)))));
  const s2 = w * (AT1 + w * (AT3 + w * (AT5 + w * (AT7 + w * AT9))));
  const r = banded ? hi - ((a * (s1 + s2) - lo) - a) : a - a * (s1 + s2);
  return x < 0 ? -r : r;
}

/** The direction of the point (x, y); straight up the x axis is 0. */
export function atan2(y: number, x: number): number {
  if (y !== y || x !== x) return NaN;
  if (x === 0) {
    if (y === 0) return 0;
    return y > 0 ? PI_2 : -PI_2;
  }
  if (y === 0) return x > 0 ? 0 : PI;
  const a = atan(y / x);
  if (x > 0) return a;
  return y > 0 ? a + PI : a - PI;
}

export function exp(x: number): number {
  if (x !== x) return NaN;
  if (x > EXP_OVERFLOW) return Infinity;
  if (x < EXP_UNDERFLOW) return 0;
  const k = roundAway(x * INV_LN2);
  const hi = x - k * LN2_HI;
  const lo = k * LN2_LO;
  const y = hi - lo;
  const t = y * y;
  const c = y - t * (P1 + t * (P2 + t * (P3 + t * (P4 + t * P5))));
  const r = 1 - ((lo - (y * c) / (2 - c)) - hi);
  return r * pow2(k);
}

export function log(x: number): number {
  if (x !== x || x < 0) return NaN;
  if (x === 0) return -Infinity;
  if (x === Infinity) return Infinity;
  let k = 0;
  if (x < MIN_NORMAL) {
    x *= TWO_54;
    k = -54;
  }
  bits.setFloat64(0, x);
  const high = bits.getUint32(0);
  k += (high >>> 20) - 1023;
  bits.setUint32(0, (high & 0xfffff) | 0x3ff00000);
  let m = bits.getFloat64(0);
  if (m > SQRT2) {
    m *= 0.5;
    k += 1;
  }
  const f = m - 1;
  const s = f / (2 + f);
  const z = s * s;
  const w = z * z;
  const t1 = w * (LG2 + w * (LG4 + w * LG6));
  const t2 = z * (LG1 + w * (LG3 + w * (LG5 + w * LG7)));
  const r = t1 + t2;
  const hfsq = 0.5 * f * f;
  return k * LN2_HI - ((hfsq - (s * (hfsq + r) + k * LN2_LO)) - f);
}

export function pow(x: number, y: number): number {
  if (y === 0) return 1;
  if (x !== x || y !== y) return NaN;
  if (x === 0) return y > 0 ? 0 : Infinity;
  if (y === 1) return x;
  if (y === 2) return x * x;
  if (y === 0.5 && x > 0) return Math.sqrt(x);
  if (x < 0) {
    const n = roundAway(y);
    if (n !== y) return NaN;
    const r = exp(y * log(-x));
    return Math.abs(n) < 2 ** 53 && n % 2 !== 0 ? -r : r;
  }
  return exp(y * log(x));
}

export function hypot(a: number, b: number): number {
  const x = a < 0 ? -a : a;
  const y = b < 0 ? -b : b;
  if (x === 0) return y;
  if (y === 0) return x;
  const big = x > y ? x : y;
  if (big > 1e150) {
    const r = (x > y ? y : x) / big;
    return big * Math.sqrt(1 + r * r);
  }
  return Math.sqrt(x * x + y * y);
}

export const abs = Math.abs;

export const dmath = {
  PI, PI_2, TWO_PI,
  sin, cos, tan, atan, atan2, exp, log, pow, hypot,
  sqrt: Math.sqrt, abs, floor: Math.floor,
  pow2,
};

export type DeterministicMath = typeof dmath;
