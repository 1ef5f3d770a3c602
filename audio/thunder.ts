// Thunder: a crack when it strikes near, then a rumble that rolls away.
import { burst } from './bursts.ts';
import { effectsGraph } from './graph.ts';
import { filter, gain, noise, play, SILENT, sweep } from './nodes.ts';

/** Milliseconds in which the farthest thunder follows its flash. */
const LATEST = 3000;
let deafUntil = 0;

/** Thunder still to come belongs to a place that the player has left. */
export function forgetThunder(): void {
  deafUntil = performance.now() + LATEST;
}

/** `distance` from 0, overhead, to 1, far off. */
export function trovao(distance = 0.5): void {
  const graph = effectsGraph();
  if (!graph || performance.now() < deafUntil) return;
  const { ctx, ways } = graph;
  const now = ctx.currentTime;
  const d = Math.min(1, Math.max(0, distance));
  const length = 3 + 3 * d;
  const strength = 0.55 - 0.3 * d;
  if (d < 0.45) burst({ f0: 5200, f1: 300, dur: 0.22, gain: 0.32 * (1 - d), q: 0.7 });

  const dark = filter(ctx, 'lowpass', 900 - 500 * d, 0.9);
  const envelope = gain(ctx, 0);
  sweep(dark.frequency, now, 900 - 500 * d, 90, length);

  const level = envelope.gain;
  level.setValueAtTime(SILENT, now);
  level.exponentialRampToValueAtTime(strength, now + 0.08 + 0.25 * d);
  let roll = strength;
  for (let at = now + 0.25 + 0.2 * d; at < now + length - 0.3; ) {
    roll *= 0.72 + 0.22 * Math.random();
    level.exponentialRampToValueAtTime(Math.max(0.002, roll * (0.35 + 0.4 * Math.random())), at);
    at += 0.18 + 0.45 * Math.random();
    level.exponentialRampToValueAtTime(Math.max(0.002, roll), at);
  }
  level.exponentialRampToValueAtTime(SILENT, now + length);
  play(noise(ctx), now, length + 0.1, dark, filter(ctx, 'lowpass', 420), envelope, ways.shots);
}
