// The synthesised band. Each note is a fresh set of nodes that the browser lets go of when it has stopped.
import type { Graph } from './graph.ts';
import { chain, decay, filter, gain, noise, play, shaper, swell, sweep, tone } from './nodes.ts';

/** How hard the guitar's amplifier is driven. */
const DRIVE = 28;
/**
 * Filled by the first guitar note and shared by every later one.
 */
let distCurve: Float32Array<ArrayBuffer> | undefined;

function distortion(): Float32Array<ArrayBuffer> {
  // Runs x from -1 to just under 1. Quiet input is lifted steeply while the ends stay put: 0.1
  // becomes 2.9 / 3.8, about 0.76, and -1 stays -1.
  distCurve ??= Float32Array.from({ length: 1024 }, (_, i) => {
    const x = (2 * i) / 1024 - 1;
    return ((1 + DRIVE) * x) / (1 + DRIVE * Math.abs(x));
  });
  return distCurve;
}

/**
 * `peak` must be above 0, since the ramp to it is exponential, and `length` longer than the 0.008
 * s attack.
 */
export function guitar({ ctx, musicBus }: Graph, at: number, hz: number, length: number, peak: number): void {
  const envelope = gain(ctx, 0);
  swell(envelope.gain, at, peak, 0.008, length);
  // Two saws add up to about twice full scale, so they are halved to fit the curve. The envelope
  // comes after the shaper, so a fading note gets quieter without losing its distortion.
  const amplifier = [gain(ctx, 0.5), shaper(ctx, distortion()), filter(ctx, 'lowpass', 2400, 0.8), envelope, musicBus];
  // The second saw is 0.6 % sharp: at 110 Hz the pair beats about 0.66 times a second.
  for (const pitch of [hz, hz * 1.006]) play(tone(ctx, 'sawtooth', pitch), at, length + 0.05, ...amplifier);
}

export function bass({ ctx, musicBus }: Graph, at: number, hz: number, length: number): void {
  const pluck = filter(ctx, 'lowpass', 1100, 6);
  const envelope = gain(ctx, 0);
  sweep(pluck.frequency, at, 1100, 320, length);
  swell(envelope.gain, at, 0.5, 0.01, length);
  play(tone(ctx, 'sawtooth', hz), at, length + 0.05, pluck, envelope, musicBus);
}

export function lead({ ctx, musicBus, delayIn }: Graph, at: number, hz: number, length: number): void {
  const envelope = gain(ctx, 0);
  swell(envelope.gain, at, 0.22, 0.012, length);
  // A second way out, into the echo. When the tone ends, `play` disconnects the envelope from
  // both.
  chain(envelope, delayIn);
  play(tone(ctx, 'square', hz), at, length + 0.05, filter(ctx, 'lowpass', 3200), envelope, musicBus);
}

export function kick({ ctx, musicBus }: Graph, at: number): void {
  const skin = tone(ctx, 'sine', 150);
  const envelope = gain(ctx, 0);
  sweep(skin.frequency, at, 150, 44, 0.11);
  decay(envelope.gain, at, 0.9, 0.24);
  play(skin, at, 0.3, envelope, musicBus);
}

export function snare({ ctx, musicBus }: Graph, at: number): void {
  const wires = gain(ctx, 0);
  decay(wires.gain, at, 0.55, 0.17);
  play(noise(ctx), at, 0.2, filter(ctx, 'bandpass', 1900, 0.7), wires, musicBus);

  // The skin has its own envelope because it dies in about half the time of the wires.
  const skin = gain(ctx, 0);
  decay(skin.gain, at, 0.3, 0.09);
  play(tone(ctx, 'triangle', 210), at, 0.12, skin, musicBus);
}

export function hat({ ctx, musicBus }: Graph, at: number, open: boolean): void {
  const envelope = gain(ctx, 0);
  // Each fade ends 0.02 s before its source stops below, so change the two together.
  decay(envelope.gain, at, open ? 0.2 : 0.14, open ? 0.2 : 0.045);
  play(noise(ctx), at, open ? 0.22 : 0.065, filter(ctx, 'highpass', 7200), envelope, musicBus);
}
