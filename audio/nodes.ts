// Short ways to make and join audio nodes. Times are seconds on the context's clock, frequencies hertz.

export function gain(ctx: BaseAudioContext, level: number): GainNode {
  const node = ctx.createGain();
  node.gain.value = level;
  return node;
}

export function filter(ctx: BaseAudioContext, type: BiquadFilterType, frequency: number, q = 1): BiquadFilterNode {
  const node = ctx.createBiquadFilter();
  node.type = type;
  node.frequency.value = frequency;
  node.Q.value = q;
  return node;
}

export function tone(ctx: BaseAudioContext, type: OscillatorType, frequency: number): OscillatorNode {
  const node = ctx.createOscillator();
  node.type = type;
  node.frequency.value = frequency;
  return node;
}

/** Bends the wave by a curve of `size` values over -1 to 1. */
export function shaper(ctx: BaseAudioContext, curve: Float32Array<ArrayBuffer>): WaveShaperNode {
  const node = ctx.createWaveShaper();
  node.curve = curve;
  node.oversample = '2x';
  return node;
}

let noiseBuffer: AudioBuffer | undefined;

/** Two seconds of white noise, looping. All noises share the one buffer. */
export function noise(ctx: BaseAudioContext): AudioBufferSourceNode {
  if (!noiseBuffer) {
    noiseBuffer = ctx.createBuffer(1, 2 * ctx.sampleRate, ctx.sampleRate);
    const samples = noiseBuffer.getChannelData(0);
    for (let i = 0; i < samples.length; i++) samples[i] = 2 * Math.random() - 1;
  }
  const node = ctx.createBufferSource();
  node.buffer = noiseBuffer;
  node.loop = true;
  return node;
}

export function chain(...nodes: AudioNode[]): void {
  nodes.reduce((from, to) => (from.connect(to), to));
}

/** What exponential ramps start from and end at, since they can't reach 0. */
export const SILENT = 0.0001;

/** A level that starts at its peak and dies away. */
export function decay(level: AudioParam, at: number, peak: number, length: number): void {
  level.setValueAtTime(peak, at);
  level.exponentialRampToValueAtTime(SILENT, at + length);
}

/** A level that rises to its peak within `attack` and is gone after `length`. */
export function swell(level: AudioParam, at: number, peak: number, attack: number, length: number): void {
  level.setValueAtTime(SILENT, at);
  level.exponentialRampToValueAtTime(peak, at + attack);
  level.exponentialRampToValueAtTime(SILENT, at + length);
}

export function sweep(frequency: AudioParam, at: number, from: number, to: number, length: number): void {
  frequency.setValueAtTime(from, at);
  frequency.exponentialRampToValueAtTime(to, at + length);
}

/**
 * Plays a source through `nodes`, the last of which is a bus, and takes it off the bus when it has ended: otherwise
 * it would cost the audio thread time until the next garbage collection.
 */
export function play(source: AudioScheduledSourceNode, at: number, length: number, ...nodes: AudioNode[]): void {
  chain(source, ...nodes);
  source.start(at);
  source.stop(at + length);
  source.addEventListener('ended', () => nodes.at(-2)?.disconnect());
}

/** Fades a running voice out and lets go of every node in its record: one left running would sound for the page's life. */
export function release(voice: { g: GainNode }): void {
  const nodes = Object.values<unknown>(voice).filter((part): part is AudioNode => part instanceof AudioNode);
  const now = voice.g.context.currentTime;
  voice.g.gain.cancelScheduledValues(now);
  voice.g.gain.setTargetAtTime(0, now, 0.02);
  for (const node of nodes) {
    if (node instanceof AudioScheduledSourceNode) node.stop(now + 0.12);
  }
  setTimeout(() => nodes.forEach((node) => node.disconnect()), 260);
}
