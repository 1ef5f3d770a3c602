// The page's one audio context and the buses that every sound joins.
import { chain, gain } from './nodes.ts';
import { state } from './state.ts';

export interface Graph {
  ctx: AudioContext;
  master: GainNode;
  musicBus: GainNode;
  sfxBus: GainNode;
  /** Echoes whatever is connected to it onto the music bus. */
  delayIn: DelayNode;
  /** Ways to the effects bus for what must be heard over music and engine. */
  loud: Record<Loud, GainNode>;
}

/** How much louder the fight is than its sounds are written: small speakers leave little of them. */
const LIFT = { fire: 4, hit: 7, crash: 3.5, wipeout: 1.5, nitro: 18, tyres: 3.5 };
export type Loud = keyof typeof LIFT;

let graph: Graph | null = null;

/** The buses, built at the first sound; null on a platform without audio. */
export function openGraph(): Graph | null {
  graph ??= build();
  return graph;
}

/** The buses for a one-shot effect: null also while effects are off, so that nothing is built. */
export function effectsGraph(): Graph | null {
  const open = openGraph();
  return state.sfxOn ? open : null;
}

export const init = (): AudioContext | null => openGraph()?.ctx ?? null;

function build(): Graph | null {
  const { AudioContext, webkitAudioContext } = globalThis as typeof globalThis & {
    webkitAudioContext?: typeof globalThis.AudioContext;
  };
  const Context = AudioContext ?? webkitAudioContext;
  if (!Context) return null;
  const ctx = new Context();

  const master = gain(ctx, 0.536);
  const compressor = ctx.createDynamicsCompressor();
  compressor.threshold.value = -12;
  compressor.knee.value = 18;
  compressor.ratio.value = 6;
  compressor.attack.value = 0.004;
  compressor.release.value = 0.18;
  chain(master, compressor, ctx.destination);

  const musicBus = gain(ctx, state.musicOn ? state.musicVol : 0);
  const sfxBus = gain(ctx, state.sfxOn ? state.sfxVol : 0);
  chain(musicBus, master);
  chain(sfxBus, master);

  const delayIn = ctx.createDelay(0.6);
  delayIn.delayTime.value = 0.26;
  chain(delayIn, gain(ctx, 0.26), delayIn);
  chain(delayIn, gain(ctx, 0.22), musicBus);

  const loud = {} as Graph['loud'];
  for (const name of Object.keys(LIFT) as Loud[]) chain((loud[name] = gain(ctx, LIFT[name])), sfxBus);

  const published = { ctx, master, musicBus, sfxBus, delayIn };
  Object.assign(state, published);
  return { ...published, loud };
}
