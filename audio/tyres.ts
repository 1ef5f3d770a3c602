// The squeal of the player's tyres: noise that grows louder and brighter with the slide.
import { openGraph } from './graph.ts';
import { chain, filter, gain, noise, release } from './nodes.ts';
import { state } from './state.ts';

export interface TyreVoice {
  n: AudioBufferSourceNode;
  bp: BiquadFilterNode;
  g: GainNode;
}

export function startTyres(): void {
  const graph = openGraph();
  if (!graph || state.tyres) return;
  const { ctx, loud } = graph;
  const voice = { n: noise(ctx), bp: filter(ctx, 'bandpass', 1500, 3.2), g: gain(ctx, 0) };
  chain(voice.n, voice.bp, voice.g, loud.tyres);
  voice.n.start();
  state.tyres = voice;
}

/** `slip` from 0 to 1 says how sideways the car moves; `speed` is in metres a second. */
export function tyreState(slip: number, speed: number, grounded: boolean): void {
  const { ctx, tyres: voice } = state;
  if (!ctx || !voice) return;
  const drive = grounded ? Math.max(0, slip) * Math.min(1, speed / 12) : 0;
  voice.g.gain.setTargetAtTime(0.16 * drive, ctx.currentTime, 0.045);
  voice.bp.frequency.setTargetAtTime(900 + 2100 * drive + 22 * speed, ctx.currentTime, 0.08);
}

export function stopTyres(): void {
  if (state.tyres) release(state.tyres);
  state.tyres = null;
}
