// Recorded music: one file at a time, streamed, and kept alive when it ends or stalls.
import { openGraph, type Graph } from './graph.ts';
import { chain, gain } from './nodes.ts';
import { isSuspended, state } from './state.ts';

/** Brings the files' trims to the level of the synthesised songs. */
const REC_ESCALA = 0.72;
const DEFAULT_TRIM = 0.59;
/** How often the watchdog looks, in milliseconds. */
const WATCH = 2000;

const REC = {
  el: null as HTMLAudioElement | null,
  src: null as MediaElementAudioSourceNode | null,
  gain: null as GainNode | null,
  url: null as string | null,
  /** The game wants this song to sound. */
  quer: false,
};

/** What the song in play does about a file that can't be loaded. */
let loadFailed = (): void => {};

/** Whether the song plays on when suspension ends. */
let recTocava = false;

let vigia: ReturnType<typeof setInterval> | undefined;
/** Where the watchdog last saw the song, in seconds, and how often in a row it stood there. */
let vigiaT = -1;
let vigiaN = 0;

/** Answers false when the file can't be played at all. `onFail` hears of every failure, now or later, perhaps twice. */
export function playRecorded(url: string, trim?: number, onFail?: () => void): boolean {
  const graph = openGraph();
  const el = graph && player(graph);
  if (!el) {
    onFail?.();
    return false;
  }
  REC.gain?.gain.setTargetAtTime((trim || DEFAULT_TRIM) * REC_ESCALA, graph.ctx.currentTime, 0.02);
  if (url === REC.url && !el.paused) return true;

  let tries = 0;
  const giveUp = (): void => {
    stopRecorded();
    onFail?.();
  };
  loadFailed = () => {
    if (tries++ > 0) return giveUp();
    el.src = url;
    ask(el);
  };
  el.src = url;
  REC.url = url;
  REC.quer = true;
  vigia ??= setInterval(watch, WATCH);
  ask(el, () => {
    if (tries++ > 0) return giveUp();
    ask(el, giveUp);
  });
  return true;
}

export function pauseRecorded(paused: boolean): void {
  const { el, url } = REC;
  if (!el || !url) return;
  REC.quer = !paused;
  if (paused) hold(el);
  else if (isSuspended()) recTocava = true;
  else ask(el);
}

export function stopRecorded(): void {
  const { el } = REC;
  REC.quer = false;
  REC.url = null;
  if (!el) return;
  hold(el);
  el.removeAttribute('src');
  el.load(); // lets go of the connection
}

export function holdRecorded(): void {
  const { el, url } = REC;
  recTocava = Boolean(el && url && !el.paused);
  if (el && recTocava) hold(el);
}

export function releaseRecorded(): void {
  if (recTocava && REC.el && REC.url) ask(REC.el);
  recTocava = false;
}

/** The streaming element, routed into the music bus; null while the browser refuses the route. */
function player({ ctx, musicBus }: Graph): HTMLAudioElement | null {
  if (REC.src) return REC.el;
  const el = new Audio();
  el.loop = true;
  el.preload = 'auto';
  el.crossOrigin = 'anonymous';
  el.addEventListener('ended', recomeca);
  el.addEventListener('error', () => loadFailed());
  REC.el = el;
  try {
    REC.src = ctx.createMediaElementSource(el);
  } catch {
    return null;
  }
  REC.gain = gain(ctx, 0.61);
  chain(REC.src, REC.gain, musicBus);
  return el;
}

let request = 0;

/** Plays. A refusal counts only while no later request and no pause of our own has overtaken it. */
function ask(el: HTMLAudioElement, refused?: () => void): void {
  const mine = ++request;
  el.play().catch(() => {
    if (mine === request) refused?.();
  });
}

function hold(el: HTMLAudioElement): void {
  request++;
  el.pause();
}

/** From the beginning again: a server without byte ranges lets even a looping element end. */
function recomeca(): void {
  const { el } = REC;
  if (!el || !REC.url || !REC.quer) return;
  el.currentTime = 0;
  ask(el, () => reload(el, 0));
  setTimeout(() => {
    if ((el.paused || el.ended) && !isSuspended()) reload(el, 0);
  }, 900);
}

function reload(el: HTMLAudioElement, position: number): void {
  if (!REC.url || !REC.quer) return;
  el.src = REC.url;
  el.currentTime = position;
  ask(el);
}

/** Takes a stream up again where it stopped advancing. */
function watch(): void {
  const { el, url } = REC;
  const resting = !el || !url || !state.musicOn || isSuspended() || document.hidden;
  if (resting || el.paused || el.ended) {
    vigiaT = -1;
    vigiaN = 0;
    if (!resting) recomeca();
  } else if (el.currentTime !== vigiaT) {
    vigiaT = el.currentTime;
    vigiaN = 0;
  } else if (++vigiaN === 2) {
    vigiaN = 0;
    reload(el, vigiaT);
  }
}
