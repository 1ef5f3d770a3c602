// The squeal of the player's tyres: noise that grows louder and brighter with the slide. And the wind around those who sit in the car.
import { openGraph } from './graph.ts';
import { chain, filter, gain, noise, release } from './nodes.ts';
import { state } from './state.ts';

/** Level of the wind at full speed, and the pitch that it rises from and by. */
const WIND = { loud: 0.16, low: 260, up: 620 };

export function startTyres(): void {
  const graph = openGraph();
  if (!graph || state.tyres) return;
  const { ctx, sfxBus, ways: { loud } } = graph;
  const voice = { n: noise(ctx), bp: filter(ctx, 'bandpass', 1500, 3.2), g: gain(ctx, 0), air: filter(ctx, 'lowpass', WIND.low, 0.8), airG: gain(ctx, 0) };
  chain(voice.n, voice.bp, voice.g, loud.tyres);
  chain(voice.n, voice.air, voice.airG, sfxBus);
  voice.n.start();
  state.tyres = voice;
}

/** `slip` from 0 to 1 says how sideways the car moves, `wind` how much air rushes past the listener; `speed` is in metres a second. */
export function tyreState(slip: number, speed: number, grounded: boolean, wind = 0): void {
  const { ctx, tyres: voice } = state;
  if (!ctx || !voice) return;
  const drive = grounded ? Math.max(0, slip) * Math.min(1, speed / 12) : 0;
  voice.g.gain.setTargetAtTime(0.16 * drive, ctx.currentTime, 0.045);
  voice.bp.frequency.setTargetAtTime(900 + 2100 * drive + 22 * speed, ctx.currentTime, 0.08);
  voice.airG.gain.setTargetAtTime(WIND.loud * wind, ctx.currentTime, 0.12);
  voice.air.frequency.setTargetAtTime(WIND.low + WIND.up * wind, ctx.currentTime, 0.12);
}

export function stopTyres(): void {
  state.tyres?.airG.gain.setTargetAtTime(0, state.ctx!.currentTime, 0.02);
  if (state.tyres) release(state.tyres);
  state.tyres = null;
}
