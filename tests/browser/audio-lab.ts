// Runs in the page: plays the audio engine on an offline context and measures what comes out.
import { audio } from '../../audio/audio.ts';

export { audio };

/** Samples a second: enough for every pitch, and quickly rendered. */
export const RATE = 16000;

// The same noise in every run.
let seed = 1;
Math.random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;

/** Renders `seconds` of sound. `frame` is called before each frame, as a race calls the engine. */
export async function record(seconds: number, fps: number, frame: (n: number) => void): Promise<Float32Array> {
  const ctx = new OfflineAudioContext(1, seconds * RATE, RATE);
  Object.assign(globalThis, { AudioContext: function () { return ctx; } });
  const advance = (n: number): void => {
    frame(n);
    if ((n + 1) / fps >= seconds) return;
    void ctx.suspend((n + 1) / fps).then(() => {
      advance(n + 1);
      return ctx.resume();
    });
  };
  advance(0);
  return (await ctx.startRendering()).getChannelData(0);
}

/** How strongly a frequency sounds, as a share of full scale. */
export function strength(sound: Float32Array, hz: number): number {
  const turn = 2 * Math.cos((2 * Math.PI * hz) / RATE);
  let last = 0;
  let before = 0;
  for (const sample of sound) {
    const next = sample + turn * last - before;
    before = last;
    last = next;
  }
  return (2 * Math.sqrt(last ** 2 + before ** 2 - turn * last * before)) / sound.length;
}

/** The strongest frequency, to a sixth of a semitone. */
export function loudest(sound: Float32Array): number {
  let best = { hz: 0, level: 0 };
  for (let hz = 60; hz < 9000; hz *= 2 ** (1 / 72)) {
    const level = strength(sound, hz);
    if (level > best.level) best = { hz, level };
  }
  return best.hz;
}

/** How often a sound of many tones repeats itself, in hertz, looked for around `guess`. */
export function repetition(sound: Float32Array, guess: number): number {
  const longest = Math.ceil((1.4 * RATE) / guess);
  let best = { lag: 0, likeness: 0 };
  for (let lag = Math.floor((0.7 * RATE) / guess); lag <= longest; lag++) {
    let likeness = 0;
    for (let i = longest; i < sound.length; i++) likeness += sound[i]! * sound[i - lag]!;
    if (likeness > best.likeness) best = { lag, likeness };
  }
  return RATE / best.lag;
}

export const peak = (sound: Float32Array): number => sound.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);

/** The loudest tenth of a second on a laptop's speakers, which say little below 250 Hz; decibels under full scale. */
export function onSmallSpeakers(sound: Float32Array): number {
  const keep = 1 / (1 + (2 * Math.PI * 250) / RATE);
  const [once, twice] = [{ last: 0, out: 0 }, { last: 0, out: 0 }];
  const heard = sound.map((sample) => {
    for (const filter of [once, twice]) {
      filter.out = keep * (filter.out + sample - filter.last);
      filter.last = sample;
      sample = filter.out;
    }
    return sample;
  });
  let most = 0;
  for (let from = 0; from + RATE / 10 <= heard.length; from += RATE / 40) {
    const part = heard.subarray(from, from + RATE / 10);
    most = Math.max(most, part.reduce((sum, sample) => sum + sample ** 2, 0) / part.length);
  }
  return 10 * Math.log10(most);
}
