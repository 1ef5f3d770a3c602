// What a circuit sounds like: its crowd, its rain, its lapwings.

import type { GroundPoint } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { Grandstand } from '../structures/piece.ts';
import { stretchMiddle } from '../structures/stand-shape.ts';
import type { Air } from '../weather/weather.ts';

/** The sounds that never end; their levels follow the picture. */
export interface Ambience {
  ctx: AudioContext;
  povo: Source;
  povo2: Source;
  chuva: Source;
  /** Milliseconds: when the scenery was last drawn. */
  ult: number;
}

/** The sounds of a circuit, for as long as it has any. */
export interface CircuitSound {
  _au: Ambience | null;
  _vigia: ReturnType<typeof setInterval> | undefined;
  /** Cheer on top of the crowd's murmur. */
  _grito: number;
}

export interface Audience extends CircuitSound, Pick<Surface, 'R'>, Pick<Air, 'clima'> {
  arqs: readonly Grandstand[];
}

interface Source {
  s: AudioBufferSourceNode;
  f: BiquadFilterNode;
  g: GainNode;
}

/** Metres from which the crowd and a bird are heard. */
const CROWD_REACH = 140;
const BIRD_REACH = 45;
const LOUDEST_CHEER = 0.12;
/** Seconds from the first note, and the fall of each in hertz. */
const CALL = [
  [0, 3300, 2700],
  [0.16, 2500, 2100],
  [0.42, 3300, 2700],
  [0.58, 2500, 2100],
] as const;

/** The sounds, made as soon as the audio engine runs. They never start it themselves. */
export function audio(scene: CircuitSound): Ambience | null {
  if (scene._au) return scene._au;
  const { ctx, sfxBus } = globalThis.ZNK_AUDIO ?? {};
  if (!ctx || !sfxBus) return null;
  const buffer = softNoise(ctx);
  const source = (type: BiquadFilterType, frequency: number, Q: number): Source => {
    const s = new AudioBufferSourceNode(ctx, { buffer, loop: true, playbackRate: 0.8 + 0.4 * Math.random() });
    const f = new BiquadFilterNode(ctx, { type, frequency, Q });
    const g = new GainNode(ctx, { gain: 0 });
    s.connect(f).connect(g).connect(sfxBus);
    s.start();
    return { s, f, g };
  };
  const made: Ambience = {
    ctx,
    povo: source('bandpass', 900, 0.5),
    povo2: source('lowpass', 380, 0.7),
    chuva: source('highpass', 2600, 0.4),
    ult: performance.now(),
  };
  scene._au = made;
  scene._vigia = setInterval(() => {
    if (performance.now() - made.ult > 400) for (const { g } of sources(made)) glide(g, 0, 0.15);
  }, 300);
  return made;
}

function softNoise(ctx: AudioContext): AudioBuffer {
  const buffer = ctx.createBuffer(1, 2 * ctx.sampleRate, ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  let last = 0;
  for (let i = 0; i < samples.length; i++) samples[i] = last = 0.6 * last + 0.4 * (2 * Math.random() - 1);
  return buffer;
}

const sources = ({ povo, povo2, chuva }: Ambience): Source[] => [povo, povo2, chuva];

function glide({ gain, context }: GainNode, level: number, seconds: number): void {
  gain.setTargetAtTime(level, context.currentTime, seconds);
}

export function som(scene: Audience, dt: number): void {
  const sounds = audio(scene);
  if (!sounds) return;
  sounds.ult = performance.now();
  const crowd = crowdLevel(scene);
  glide(sounds.povo.g, crowd * 0.11 + scene._grito, 0.25);
  glide(sounds.povo2.g, crowd * 0.06, 0.4);
  glide(sounds.chuva.g, scene.clima.chuva * 0.055, 0.5);
  scene._grito = Math.max(0, scene._grito - 0.12 * dt);
}

/** The nearest and most excited stretch of a stand tells how loud the crowd is. */
function crowdLevel({ R, arqs }: Audience): number {
  let best = 0;
  for (const stand of arqs) {
    for (let k = 0; k < stand.emo.length; k += 2) {
      const { x, z } = stretchMiddle(stand, k);
      const far = Math.hypot(x - R.cam.x, z - R.cam.z);
      best = Math.max(best, Math.max(0, 1 - far / CROWD_REACH) * (0.35 + 0.9 * stand.emo[k]!));
    }
  }
  return best;
}

export function torcida(scene: CircuitSound, strength: number): void {
  scene._grito = Math.min(LOUDEST_CHEER, scene._grito + 0.08 * strength);
}

/** A lapwing's call, for a bird that takes off. */
export function piado({ R, _au }: CircuitSound & Pick<Surface, 'R'>, bird: GroundPoint): void {
  const far = Math.hypot(bird.x - R.cam.x, bird.z - R.cam.z);
  const bus = globalThis.ZNK_AUDIO?.sfxBus;
  if (!_au || !bus || far >= BIRD_REACH) return;
  const { ctx } = _au;
  const volume = 0.05 * (1 - far / BIRD_REACH);
  for (const [after, from, to] of CALL) {
    const at = ctx.currentTime + after;
    const tone = new OscillatorNode(ctx, { type: 'triangle' });
    tone.frequency.setValueAtTime(from, at);
    tone.frequency.exponentialRampToValueAtTime(to, at + 0.1);
    const level = new GainNode(ctx, { gain: 0 });
    level.gain.setValueAtTime(0, at);
    level.gain.linearRampToValueAtTime(volume, at + 0.012);
    level.gain.exponentialRampToValueAtTime(0.0005, at + 0.12);
    tone.connect(level).connect(bus);
    tone.start(at);
    tone.stop(at + 0.14);
    tone.addEventListener('ended', () => level.disconnect());
  }
}

/** Ends every sound of a circuit; more calls change nothing. */
export function silence(scene: CircuitSound): void {
  clearInterval(scene._vigia);
  if (!scene._au) return;
  for (const { s, g } of sources(scene._au)) {
    s.stop();
    g.disconnect();
  }
  scene._au = null;
}
