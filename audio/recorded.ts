// Recorded music: one file at a time, streamed, and kept alive when it ends or stalls.
// Two decks take turns: a song plays on until the next one sounds, and a stopped one fades.
import { openGraph, type Graph } from './graph.ts';
import { chain, gain } from './nodes.ts';
import { isSuspended, state } from './state.ts';

/** Brings the files' trims to the level of the synthesised songs. */
const REC_ESCALA = 0.72;
const DEFAULT_TRIM = 0.59;
/** How often the watchdog looks, in milliseconds. */
const WATCH = 2000;
/** Seconds in which a level goes two thirds of its way: of a song that begins, that ends, and that comes after a stopped one. */
const GLIDE = { begin: 0.02, end: 0.25, next: 0.5 };
/** Milliseconds after which a song that ends is gone. */
const GONE = 1000;
/** Seconds that a fanfare has for itself before the next song is heard. */
const REST = 1.5;

/** A streaming element on its way to the music bus. */
interface Deck {
  el: HTMLAudioElement;
  gain: GainNode;
  ending?: ReturnType<typeof setTimeout>;
}
const decks: Deck[] = [];

const REC = {
  deck: null as Deck | null,
  url: null as string | null,
  level: 0,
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
  const level = (trim || DEFAULT_TRIM) * REC_ESCALA;
  if (REC.deck && url === REC.url && !REC.deck.el.paused) {
    if (level !== REC.level) glide(REC.deck, level, GLIDE.begin);
    REC.level = level;
    return true;
  }
  const graph = openGraph();
  const deck = graph && freeDeck(graph);
  if (!deck) {
    onFail?.();
    return false;
  }
  const rest = REC.url === null && decks.some(({ ending }) => ending) ? REST : 0;
  const begin = (on: Deck, refused: () => void): void => {
    clearTimeout(on.ending);
    on.ending = undefined;
    REC.deck = on;
    glide(on, level, rest ? GLIDE.next : GLIDE.begin, rest);
    on.el.src = url;
    ask(on.el, refused);
  };

  let tries = 0;
  const giveUp = (): void => {
    stopRecorded();
    onFail?.();
  };
  loadFailed = () => {
    if (tries++ > 0) return giveUp();
    REC.deck!.el.src = url;
    ask(REC.deck!.el);
  };
  Object.assign(REC, { url, level, quer: true });
  vigia ??= setInterval(watch, WATCH);
  begin(deck, () => {
    if (tries++ > 0) return giveUp();
    // Some browsers let only that element play with which a press began the music.
    const other = decks.find((one) => one !== deck);
    if (other) begin(other, giveUp);
    else ask(deck.el, giveUp);
  });
  return true;
}

export function pauseRecorded(paused: boolean): void {
  const { deck, url } = REC;
  if (!deck || !url) return;
  REC.quer = !paused;
  if (paused) hold();
  else if (isSuspended()) recTocava = true;
  else ask(deck.el);
}

export function stopRecorded(): void {
  REC.quer = false;
  REC.url = null;
  // Whatever fails from now on is of no interest.
  loadFailed = () => {};
  request++;
  decks.forEach(end);
}

export function holdRecorded(): void {
  recTocava = Boolean(REC.url && REC.deck && !REC.deck.el.paused);
  hold();
}

export function releaseRecorded(): void {
  if (recTocava && REC.deck && REC.url) ask(REC.deck.el);
  recTocava = false;
}

const sounds = ({ el }: Deck): boolean => !el.paused && el.currentTime > 0;

/** A deck on which nothing is heard, if there is one; null while the browser refuses the route. */
function freeDeck(graph: Graph): Deck | null {
  const silent = decks.find((deck) => !sounds(deck));
  return silent ?? (decks.length < 2 ? openDeck(graph) : decks.find((deck) => deck !== REC.deck)!);
}

function openDeck({ ctx, musicBus }: Graph): Deck | null {
  const el = new Audio();
  el.loop = true;
  el.preload = 'auto';
  el.crossOrigin = 'anonymous';
  const deck: Deck = { el, gain: gain(ctx, 0) };
  try {
    chain(ctx.createMediaElementSource(el), deck.gain, musicBus);
  } catch {
    return null;
  }
  const inPlay = (act: () => void) => () => void (deck === REC.deck && act());
  el.addEventListener('ended', inPlay(recomeca));
  el.addEventListener('error', inPlay(() => loadFailed()));
  el.addEventListener('playing', inPlay(() => decks.forEach((other) => other !== deck && end(other))));
  decks.push(deck);
  return deck;
}

function glide({ gain: { gain, context } }: Deck, level: number, time: number, after = 0): void {
  gain.cancelScheduledValues(context.currentTime);
  gain.setTargetAtTime(level, context.currentTime + after, time);
}

function end(deck: Deck): void {
  const { el } = deck;
  if (deck.ending || !el.src) return;
  glide(deck, 0, GLIDE.end);
  const drop = (): void => {
    deck.ending = undefined;
    el.pause();
    el.removeAttribute('src');
    el.load(); // lets go of the connection
  };
  if (sounds(deck)) deck.ending = setTimeout(drop, GONE);
  else drop();
}

let request = 0;

/** Plays. A refusal counts only while no later request and no pause of our own has overtaken it. */
function ask(el: HTMLAudioElement, refused?: () => void): void {
  const mine = ++request;
  el.play().catch(() => {
    if (mine === request) refused?.();
  });
}

function hold(): void {
  request++;
  for (const { el } of decks) el.pause();
}

/** From the beginning again: a server without byte ranges lets even a looping element end. */
function recomeca(): void {
  const el = REC.deck?.el;
  if (!el || !REC.url || !REC.quer) return;
  el.currentTime = 0;
  ask(el, () => reload(el, 0));
  setTimeout(() => {
    if (el === REC.deck?.el && (el.paused || el.ended) && !isSuspended()) reload(el, 0);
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
  const el = REC.deck?.el;
  const resting = !el || !REC.url || !state.musicOn || isSuspended() || document.hidden;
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
