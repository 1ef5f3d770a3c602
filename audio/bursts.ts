// The two things that every short effect is made of: a burst of noise and a run of tones.
import { effectsGraph, type Graph, type Loud } from './graph.ts';
import { decay, filter, gain, noise, play, swell, sweep, tone } from './nodes.ts';

interface Burst {
  /** The filter's frequency at the start and at the end, in hertz. */
  f0: number;
  f1: number;
  /** Seconds. */
  dur: number;
  gain: number;
  filter?: BiquadFilterType;
  q?: number;
}

export function burst({ f0, f1, dur, gain: level, filter: type = 'lowpass', q = 1 }: Burst, loud?: Loud): void {
  const graph = effectsGraph();
  if (!graph) return;
  const { ctx } = graph;
  const now = ctx.currentTime;
  const colour = filter(ctx, type, f0, q);
  const envelope = gain(ctx, 0);
  sweep(colour.frequency, now, f0, Math.max(40, f1), dur);
  decay(envelope.gain, now, level, dur);
  play(noise(ctx), now, dur + 0.05, colour, envelope, way(graph, loud));
}

/** One tone for each frequency, each starting before the last has died away. */
export function blip(frequencies: number[], length: number, wave: OscillatorType = 'square', peak = 0.2, loud?: Loud): void {
  tones(frequencies.map((frequency, i) => [frequency, i * length * 0.7]), length, wave, peak, loud);
}

/** Tones that begin together, `after` so many seconds. */
export function chord(frequencies: number[], after: number, length: number, wave: OscillatorType, peak: number, loud?: Loud): void {
  tones(frequencies.map((frequency) => [frequency, after]), length, wave, peak, loud);
}

function tones(notes: [frequency: number, after: number][], length: number, wave: OscillatorType, peak: number, loud?: Loud): void {
  const graph = effectsGraph();
  if (!graph) return;
  const { ctx } = graph;
  const now = ctx.currentTime;
  for (const [frequency, after] of notes) {
    const at = now + after;
    const envelope = gain(ctx, 0);
    swell(envelope.gain, at, peak, 0.008, length);
    play(tone(ctx, wave, frequency), at, length + 0.03, envelope, way(graph, loud));
  }
}

const way = ({ ways: { shots, loud } }: Graph, name?: Loud): AudioNode => (name ? loud[name] : shots);
