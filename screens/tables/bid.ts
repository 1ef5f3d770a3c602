// The raise round before a paid race against the computer: the others raise, the player pays, covers for less or stays at
// the base. It moves no token, and hands back one number.
import type { AudioEngine } from '../../audio/audio.ts';
import { CAST } from '../../content/drivers.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { buildCardTable, type CardTable } from './card-table.ts';
import { agree, coverRange, deal, fmt, light, parseNum, raise, ratio, ROUNDS, teto, TETO_MULT, type Round } from './raise-round.ts';

/** Milliseconds: to the first raise, to the next one, to the end, and for an answer. */
const PAUSE = { first: 1200, next: 1100, end: 900, answer: 12_000 };
const OWN_CHIPS = '#D5AA50';

interface RaiseRoundOptions {
  /** Whole tokens, as is what `aoFechar` gets. */
  base: number;
  euId: string;
  pilotos: { id: string; nome: string }[];
  audio: AudioEngine | null;
  /** Called once, when the player leaves for the track. */
  aoFechar: (value: number) => void;
}

/** One opening. What was planned for an earlier one never happens. */
interface Opening extends Round {
  options: RaiseRoundOptions;
  /** The raise that waits for an answer; null when there is none. */
  asked: number | null;
}

let table: CardTable | null = null;
let open: Opening | null = null;
let timers: ReturnType<typeof setTimeout>[] = [];

const bold = (tokens: number): Child => h('b', null, `${fmt(tokens)} $MUZZO`);

function forgetTimers(): void {
  for (const timer of timers) clearTimeout(timer);
  timers = [];
}

function later(pause: number, act: () => void): void {
  timers.push(setTimeout(act, pause));
}

function abrir(options: RaiseRoundOptions): void {
  table ??= buildCardTable();
  forgetTimers();
  const now: Opening = { ...deal(options.base, options.euId, options.pilotos), options, asked: null };
  open = now;
  table.open(() => options.audio?.sfx.coin());
  table.seats(now);
  table.pot(now.base, now.base, false);
  table.chips(4, OWN_CHIPS);
  table.say(T('Base $MUZZO on the table:'), ' ', bold(now.base), h('br'), T('Mode cap:'), ' ', bold(now.teto));
  later(PAUSE.first, () => next(now));
}

function next(now: Opening): void {
  const raised = raise(now, Math.random);
  if (!raised) return end(now);
  const { by, target, added } = raised;
  const { chips, taunts } = CAST.find(({ id }) => id === by.id) ?? CAST[0]!;
  table!.seats(now);
  table!.pot(target, now.base, true);
  table!.chips(between(3, added / (0.5 * now.base), 10), chips);
  const taunt = T(taunts[Math.floor(Math.random() * taunts.length)]!);
  const words = [h('b', null, by.nome), ' ', T('raises to'), ' ', bold(target), h('br'), taunt];
  now.options.audio?.sfx.voice(by.id, 'zombaria');
  offer(now, target, words);
}

const between = (least: number, count: number, most: number): number => Math.min(most, Math.max(least, Math.round(count)));

function offer(now: Opening, target: number, words?: Child[]): void {
  now.asked = target;
  if (words) table!.say(...words, target >= now.teto && [h('br'), h('em', null, T('MODE CAP REACHED'))]);
  forgetTimers();
  table!.runTime(PAUSE.answer);
  later(PAUSE.answer, () => answer(now, target, 'pay'));
  table!.actions([
    { words: `${T('PAY')} ${fmt(target)}`, look: 'main', press: () => answer(now, target, 'pay') },
    { words: T('COVER FOR LESS'), look: '', press: () => cover(now, target) },
    { words: `${T('STAY AT BASE')} ${fmt(now.base)}`, look: '', press: () => answer(now, now.base, 'stay') },
  ]);
}

/** Whoever thinks about an amount has all the time. */
function cover(now: Opening, target: number): void {
  if (now.asked === null) return;
  forgetTimers();
  table!.stopTime();
  table!.askAmount(coverRange(now, target), now.teto, (amount) => answer(now, amount, 'cover'));
  table!.actions([
    {
      words: T('BACK'),
      look: '',
      press() {
        if (now.asked === null) return;
        table!.closeAmount();
        offer(now, target);
      },
    },
  ]);
}

/** A raise is answered once, however often a button is pressed. */
function answer(now: Opening, amount: number, how: 'pay' | 'cover' | 'stay'): void {
  if (now.asked === null) return;
  now.asked = null;
  forgetTimers();
  table!.stopTime();
  table!.closeAmount();
  table!.rest();
  const agreed = agree(now, amount);
  table!.seats(now);
  table!.pot(agreed, now.base, true);
  table!.chips(between(4, agreed / (0.6 * now.base), 12), OWN_CHIPS);
  if (how === 'stay') table!.say(T('You stay at the base $MUZZO:'), ' ', bold(agreed));
  else if (how === 'cover') table!.say(T('You cover for'), ' ', bold(agreed), ' ', T('— less, and it is your price.'));
  else table!.say(T('You pay to see:'), ' ', bold(agreed));
  if (how === 'stay' || agreed >= now.teto || now.rodada >= ROUNDS) later(PAUSE.end, () => end(now));
  else later(PAUSE.next, () => next(now));
}

function end(now: Opening): void {
  forgetTimers();
  table!.stopTime();
  light(now);
  table!.seats(now);
  const stake = now.minha || now.base;
  table!.say(T('Your $MUZZO:'), ' ', bold(stake), ` · ×${ratio(stake, now.base)} `, T('of the base $MUZZO'));
  table!.actions([{ words: T('TO THE TRACK ▸'), look: 'go', press: () => leave(now, stake) }]);
  now.options.audio?.sfx.lap();
}

function leave(now: Opening, stake: number): void {
  if (open !== now) return;
  open = null;
  forgetTimers();
  table!.close();
  now.options.aoFechar(stake);
}

export const bid = { abrir, TETO_MULT, teto, fmt, parseNum };
export type RaiseRound = typeof bid;
