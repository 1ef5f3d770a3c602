// The page's one audio context and the buses that every sound joins.
import { chain, gain } from './nodes.ts';
import { isSuspended, state } from './state.ts';

export interface Graph {
  ctx: AudioContext;
  master: GainNode;
  musicBus: GainNode;
  sfxBus: GainNode;
  voiceBus: GainNode;
  /** Echoes whatever is connected to it onto the music bus. */
  delayIn: DelayNode;
  ways: Ways;
}

/** How sounds that end by themselves come to their buses. */
interface Ways {
  shots: GainNode;
  lines: GainNode;
  /** For what must be heard over music and engine. */
  loud: Record<Loud, GainNode>;
}

/** How much louder a race's sounds are than they are written: small speakers leave little of them, and engine and music cover the rest. */
const LIFT = { fire: 4, hit: 7, crash: 3.5, wipeout: 1.5, nitro: 18, tyres: 3.5, pickup: 2.5, chirp: 2.5, crack: 6, finish: 4.5 };
export type Loud = keyof typeof LIFT;
/** What is cut short loses two thirds of its level in so many seconds, and is gone after so many milliseconds. */
const CUT = { time: 0.05, gone: 400 };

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
  const voiceBus = gain(ctx, state.sfxOn ? state.voiceVol : 0);
  for (const bus of [musicBus, sfxBus, voiceBus]) chain(bus, master);

  const delayIn = ctx.createDelay(0.6);
  delayIn.delayTime.value = 0.26;
  chain(delayIn, gain(ctx, 0.26), delayIn);
  chain(delayIn, gain(ctx, 0.22), musicBus);

  const published = { ctx, master, musicBus, sfxBus, voiceBus, delayIn };
  Object.assign(state, published);
  return { ...published, ways: lay(sfxBus, voiceBus) };
}

function lay(sfxBus: GainNode, voiceBus: GainNode): Ways {
  const shots = gain(sfxBus.context, 1);
  const lines = gain(sfxBus.context, 1);
  chain(shots, sfxBus);
  chain(lines, voiceBus);
  const loud = {} as Ways['loud'];
  for (const name of Object.keys(LIFT) as Loud[]) chain((loud[name] = gain(sfxBus.context, LIFT[name])), shots);
  return { shots, lines, loud };
}

/** Ends every short effect and every line under way. What comes next is heard. */
export function cutShort(): void {
  if (!graph) return;
  const { ctx, sfxBus, voiceBus, ways: { shots, lines } } = graph;
  graph.ways = lay(sfxBus, voiceBus);
  const drop = (): void => [shots, lines].forEach((way) => way.disconnect());
  // What a pause holds would be heard for a moment when it ends.
  if (isSuspended()) return drop();
  for (const { gain } of [shots, lines]) gain.setTargetAtTime(0, ctx.currentTime, CUT.time);
  setTimeout(drop, CUT.gone);
}
