// The height profile of a lap, taken from the real circuit bend by bend.

import { roundExact } from '../../maths/numbers.ts';
import type { FittedLap } from './fit.ts';
import { STORED } from './targets.ts';

/**
 * Sample k stands k/128 of the way round the lap; the circuit check expects exactly this count.
 */
const SAMPLES = 128;

/** Metres that the road may climb in a metre. */
const STEEPEST = 0.2;

/** @param real heights of the real circuit, evenly spread; without them two gentle waves serve */
export function heights(id: string, lap: FittedLap, real = twoWaves()): number[] {
  const { design, length, source } = lap.plan;
  const [low, high] = design.elev;
  const realPlace = placesOnSource(lap);
  let profile = Array.from({ length: SAMPLES }, (_, k) => {
    // The place may lie before the source line's beginning or beyond its end; the double remainder
    // brings it into one lap, so -0.1 becomes 0.9.
    const place = (((realPlace((k * length) / SAMPLES) / source.length) % 1) + 1) % 1;
    return sample(real, place * real.length);
  });

  const fromLine = (): number[] => stretch(profile.map((v) => v - profile[0]!), low, high);
  const slope = (v: number, k: number, all: number[]): number => Math.abs(all[(k + 1) % SAMPLES]! - v) / (length / SAMPLES);
  // Smooths at least 50 times, then up to 400 while too steep. The slope is taken from the
  // stretched heights, because stretching to low and high changes it.
  for (let pass = 0; pass < 50 || (pass < 400 && Math.max(...fromLine().map(slope)) > STEEPEST); pass++) {
    profile = profile.map((v, k) => (profile[(k + SAMPLES - 1) % SAMPLES]! + 2 * v + profile[(k + 1) % SAMPLES]!) / 4);
  }
  profile = fromLine();

  // Later entries win: the layout's own heights override the stored ones, and both override the
  // zero at the line.
  const told: Record<number, number> = { 0: 0, ...STORED[id]?.elev, ...design.heights };
  // Stretching shifts the neighbours of told samples and drawing shifts the extremes, so the two
  // alternate. Stretching comes last, which leaves told samples exact.
  for (let pass = 0; pass < 4; pass++) profile = stretch(drawTowards(profile, told), low, high, told);
  return profile.map((v) => roundExact(v, 2) + 0);
}

/**
 * One full wave and a weaker one of half its length, so the profile closes without a step.
 */
const twoWaves = (): number[] =>
  Array.from({ length: 256 }, (_, k) => Math.sin((k / 128) * Math.PI) + 0.4 * Math.sin((k / 64) * Math.PI));

function sample(values: number[], place: number): number {
  const i = Math.floor(place);
  const from = values[i % values.length]!;
  return from + (values[(i + 1) % values.length]! - from) * (place - i);
}

/** Metres along the lap to metres along the source line; bends lie on bends. */
function placesOnSource({ plan: { bends, length, source }, bendsAt }: FittedLap): (metres: number) => number {
  const knots: [lap: number, source: number][] = [];
  bends.forEach(({ from, arc }, i) => {
    const [start, end] = bendsAt[i]!;
    for (const [own, real] of [[start, from], [end, from + arc]] as const) {
      const last = knots.at(-1)?.[1] ?? real;
      // Adds whole laps so that source places keep rising. With a source of 5000 m, a last knot at
      // 4900 and a bend at 100, 0.96 + 0.499 rounds to 1 and gives 5100. Tiny steps back, below
      // about a thousandth of a lap, stay.
      const laps = Math.round((last - real) / source.length + (last > real ? 0.499 : 0));
      knots.push([own, real + source.length * laps]);
    }
  });
  const [first, last] = [knots[0]!, knots[knots.length - 1]!];
  // Copies of the outer knots, one lap away, enclose the stretches before the first bend and after
  // the last.
  knots.unshift([last[0] - length, last[1] - source.length]);
  knots.push([first[0] + length, first[1] + source.length]);
  return (metres) => {
    let i = 0;
    while (i < knots.length - 2 && knots[i + 1]![0] < metres) i++;
    const [a, b] = [knots[i]!, knots[i + 1]!];
    return a[1] + ((b[1] - a[1]) * (metres - a[0])) / Math.max(1e-9, b[0] - a[0]);
  };
}

/** Bends the profile softly around told samples. */
function drawTowards(profile: number[], told: Record<number, number>): number[] {
  const offsets = Object.entries(told).map(([k, v]) => [Number(k), v - profile[Number(k)]!] as const);
  return profile.map((v, k) => {
    let [weights, sum, strongest] = [0, 0, 0];
    for (const [i, offset] of offsets) {
      const apart = Math.min((i - k + SAMPLES) % SAMPLES, (k - i + SAMPLES) % SAMPLES);
      // Nearest offsets dominate; on a told sample its own weight is a million.
      const weight = 1 / (1e-6 + apart ** 4);
      weights += weight;
      sum += weight * offset;
      // The pull fades with distance: full at a told sample, about 0.37 seven samples away, 0.02
      // at fourteen.
      strongest = Math.max(strongest, Math.exp(-((apart / 7) ** 2)));
    }
    return v + (sum / weights) * strongest;
  });
}

/** Moves the extremes to low and high; 0 and told samples stay. */
function stretch(profile: number[], low: number, high: number, told: Record<number, number> = {}): number[] {
  const [least, most] = [Math.min(...profile), Math.max(...profile)];
  return profile.map((v, k) => {
    if (k in told) return told[k]!;
    // Each side of zero has its own scale: with -2 to 5 stretched to -10 and 30, 2.5 becomes 15
    // and -1 becomes -5.
    if (v > 0) return (v * high) / most;
    return least < 0 ? (v * low) / least : v;
  });
}
