// The short noises of an engine: gear changes, blow-off valve, pops in the exhaust.
import { burst } from './bursts.ts';
import { effectsGraph } from './graph.ts';
import { filter, gain, noise, play, swell, sweep } from './nodes.ts';
import { state } from './state.ts';

export function shift(up: boolean): void {
  if (!effectsGraph()) return;
  const { engine, perfil } = state;
  if (up) {
    burst({ f0: 2400, f1: 180, dur: 0.085, gain: 0.17, filter: 'bandpass', q: 1.1 }, 'crack');
    if (engine && engine.spool > 0.3 && perfil.bov > 0) blowoff(Math.min(1, engine.spool) * perfil.bov);
  } else {
    burst({ f0: 1500, f1: 180, dur: 0.06, gain: 0.1, filter: 'bandpass', q: 1.1 }, 'crack');
    pop(0.8);
  }
}

/** The valve's sigh, chopped by its flutter. `k` is its strength; a twin sighs again. */
export function blowoff(k?: number, twin = false): void {
  const graph = effectsGraph();
  if (!graph) return;
  const { ctx, ways } = graph;
  const now = ctx.currentTime;
  const strength = Math.min(1, Math.max(0.2, k || 0.6));
  const length = 0.7 + 0.6 * strength;

  const throat = filter(ctx, 'bandpass', 7000, 1.5);
  const flutter = gain(ctx, 1);
  const envelope = gain(ctx, 0);
  sweep(throat.frequency, now, 7000, 3800, length);
  swell(envelope.gain, now, 0.26 * strength, 0.012, length);
  for (let at = 0.02, cycle = 0.038; at < 0.95 * length; at += cycle, cycle *= 1.045) {
    flutter.gain.setValueAtTime(0.03, now + at);
    flutter.gain.setValueAtTime(1, now + at + 0.3 * cycle);
  }
  play(noise(ctx), now, length + 0.05, filter(ctx, 'highpass', 3600), throat, flutter, envelope, ways.shots);

  burst({ f0: 900, f1: 160, dur: 0.12, gain: 0.07 * strength, q: 0.8 });
  if (twin) setTimeout(() => state.engine && blowoff(0.7 * strength), 420);
}

export function pop(rpm?: number): void {
  if (!effectsGraph()) return;
  const f0 = 1400 + 1600 * Math.random() + (rpm || 0.5) * 900;
  const level = 0.07 + 0.1 * Math.random();
  burst({ f0, f1: 140, dur: 0.035 + 0.04 * Math.random(), gain: level, filter: 'bandpass', q: 1.6 }, 'crack');
  if (Math.random() < 0.35) {
    const echo = { f0: 0.8 * f0, f1: 120, dur: 0.04, gain: 0.8 * level, filter: 'bandpass', q: 1.4 } as const;
    setTimeout(() => burst(echo, 'crack'), 45 + 40 * Math.random());
  }
}
