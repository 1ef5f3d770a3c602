// The drivers' recorded lines: one at a time, and only the player's own driver may cut in.
import { CAST } from '../content/drivers.ts';
import { openGraph, type Graph } from './graph.ts';
import { chain } from './nodes.ts';
import { state } from './state.ts';

/** Drivers with files under assets/voz/. The others chirp, and nothing is asked for in vain. */
const RECORDED = new Set(CAST.filter(({ recorded }) => recorded).map(({ id }) => id));

const LOADING = 1;
const DECODED = 2;
const FAILED = 0;

const VOZ = {
  buf: new Map<string, AudioBuffer>(),
  /** How far a line's file has come; a failed one is not asked for again. */
  pend: new Map<string, typeof LOADING | typeof DECODED | typeof FAILED>(),
  atual: null as AudioBufferSourceNode | null,
  atualHero: false,
  /** Audio time at which the line that speaks ends. */
  fim: 0,
};

type Speak = (line: AudioBuffer) => void;
/** What to do when a file arrives. One asker for each line: asked for twice, it is spoken once. */
const waiting = new Map<string, Speak>();

/** Answers false when the driver should chirp instead. */
export function falaGravada(driverId: string, momento: string, idx: number, doHeroi: boolean): boolean {
  const graph = openGraph();
  if (!graph || !state.sfxOn || state.voiceVol <= 0 || !RECORDED.has(driverId)) return false;
  const name = `${driverId}_${momento}_${idx}`;
  const line = VOZ.buf.get(name);
  if (line) return tocaVoz(graph, line, doHeroi);
  vozBuffer(graph.ctx, name, (loaded) => tocaVoz(graph, loaded, doHeroi));
  return VOZ.pend.get(name) !== FAILED;
}

/** Fetches the first `n` lines of a driver and moment, so that they speak without delay. */
export function preloadVoz(driverId: string, momento: string, n: number): void {
  const ctx = openGraph()?.ctx;
  if (!ctx || !RECORDED.has(driverId)) return;
  for (let i = 0; i < n; i++) vozBuffer(ctx, `${driverId}_${momento}_${i}`);
}

/** Nobody has anything to say any more: neither the one who speaks nor whoever's line is on its way. */
export function forgetLines(): void {
  waiting.clear();
  VOZ.fim = 0;
}

async function vozBuffer(ctx: AudioContext, name: string, speak?: Speak): Promise<void> {
  const stage = VOZ.pend.get(name);
  if (stage === FAILED || stage === DECODED) return;
  if (speak && !waiting.has(name)) waiting.set(name, speak);
  if (stage === LOADING) return;
  VOZ.pend.set(name, LOADING);
  try {
    const reply = await fetch(`assets/voz/${encodeURIComponent(name)}.mp3?v=${globalThis.ZNK_BUILD || '1'}`);
    if (!reply.ok) throw new Error(reply.statusText);
    VOZ.buf.set(name, await ctx.decodeAudioData(await reply.arrayBuffer()));
    VOZ.pend.set(name, DECODED);
  } catch {
    VOZ.pend.set(name, FAILED);
  }
  const line = VOZ.buf.get(name);
  if (line) waiting.get(name)?.(line);
  waiting.delete(name);
}

function tocaVoz({ ctx, ways }: Graph, line: AudioBuffer, hero: boolean): boolean {
  const now = ctx.currentTime;
  if (VOZ.atual && VOZ.fim > now) {
    if (!hero || VOZ.atualHero) return false;
    VOZ.atual.stop();
  }
  const source = ctx.createBufferSource();
  source.buffer = line;
  chain(source, ways.lines);
  source.start(now + 0.02);
  VOZ.atual = source;
  VOZ.atualHero = hero;
  VOZ.fim = now + line.duration;
  return true;
}
