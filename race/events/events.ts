// What happens in a race, as sounds, words and a short freeze.
import { audio } from '../../audio/audio.ts';
import type { DamageCause, Race, RaceEvent } from '../../sim/race.ts';
import { DT } from '../../maths/numbers.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { renderer } from '../picture.ts';
import { state } from '../state.ts';
import { announce, big, silenceMessages, type Tone } from './announcer.ts';
import { LINES } from './lines.ts';
import { forgetSounds } from './race-audio.ts';
import { falar, forgetSpeech, inEarshot } from './speech.ts';

/** Seconds that the race freezes for a wipeout, with the player in it and without. */
const FREEZE = { own: 0.13, other: 0.06 };
/** Milliseconds until the attacker mocks. */
const TAUNT_DELAY = 320;
/** Seconds of a slide before it is called. */
const LONG_SLIDE = 1.6;
const FINAL_SHOWN = 1.6;
/** Seconds of race in which GO! has the screen, and after which a place counts as held. */
const GO = 1.2;
const HELD = 0.5;
/** Damage that a cat does not feel. */
const SCRATCH = 1;
const HARM = '#FF3B4E';
const GAIN = '#39FF88';
const STYLE = '#D5AA50';

/** What was called out last in this race. */
const fresh = { lead: null as Vehicle | null, pos: 0, drift: 0, driftCalled: false };
const ann = { ...fresh };
/** Who leads and where the player is, and since when by the race's clock. */
const leading = { is: null as unknown, since: 0 };
const placed = { is: null as unknown, since: 0 };

/** Forgets callouts, lines and sound edges of the race before. */
export function resetEvents(): void {
  Object.assign(ann, fresh);
  silenceMessages();
  state._finalCalled = false;
  forgetSpeech();
  forgetSounds();
}

/** Empties the race's events and makes the callouts. */
export function handleEvents(): void {
  const { race, hero } = state;
  if (!race || !hero) return;
  for (let event = race.events.shift(); event; event = race.events.shift()) handle(event, hero);
  if (race.state !== 'racing') return;
  callLeader(race);
  callFinalLap(race, hero);
  callPlace(race, hero);
  callSlide(hero);
}

function handle({ type, data }: RaceEvent, hero: Vehicle): void {
  if (type === 'fire') audio.sfx.fire(inEarshot(data.car));
  else if (type === 'drop') audio.sfx.drop();
  else if (type === 'pickup' && data.car === hero) audio.sfx.pickup(data.kind);
  else if (type === 'hit' && feels(data.cause, data.amount)) falar(data.car, 'apanhou');
  else if (type === 'wipeout') wipeout(data.car, data.by === data.car ? null : data.by, hero);
}

const feels = (cause: DamageCause, amount: number): boolean => cause !== 'wall' && cause !== 'pit' && amount > SCRATCH;

function wipeout(victim: Vehicle, attacker: Vehicle | null, hero: Vehicle): void {
  audio.sfx.wipeout();
  state.hitStop = victim === hero || attacker === hero ? FREEZE.own : FREEZE.other;
  falar(victim, 'explodiu', HARM);
  const { race } = state;
  if (attacker) setTimeout(() => state.running && state.race === race && falar(attacker, 'abateu', GAIN), TAUNT_DELAY);

  if (victim === hero) {
    tell('loss loud', LINES.playerDown);
  } else if (attacker === hero) {
    tell('gain loud', LINES.playerKill);
    renderer.float(victim.x, victim.z, '+TAKEDOWN  $300', GAIN);
  } else if (attacker) {
    announce(pick(LINES.wipeoutBy), victim.name, attacker.name);
  } else {
    announce(pick(LINES.wipeout), victim.name);
  }
}

/** Cars side by side swap places with every tick: only what lasts is worth a word. */
function lasts(state: typeof leading, is: unknown, { time }: Race): boolean {
  if (state.is !== is || time < GO) Object.assign(state, { is, since: time });
  return time - state.since >= HELD;
}

function callLeader(race: Race): void {
  const leader = race.order[0];
  if (!lasts(leading, leader, race) || !leader || leader === ann.lead) return;
  ann.lead = leader;
  announce(pick(LINES.lead), leader.name);
}

function callFinalLap(race: Race, hero: Vehicle): void {
  if (state._finalCalled || hero.lap !== race.laps - 1) return;
  state._finalCalled = true;
  big(pick(LINES.final), FINAL_SHOWN);
  audio.sfx.lap();
}

function callPlace(race: Race, { pos }: Vehicle): void {
  if (!lasts(placed, pos, race)) return;
  if (ann.pos !== 0 && pos < ann.pos) tell('gain', LINES.overtake);
  if (ann.pos !== 0 && pos > ann.pos) tell('loss', LINES.lost);
  ann.pos = pos;
}

function callSlide(hero: Vehicle): void {
  if (!hero.driftActive) {
    ann.drift = 0;
    ann.driftCalled = false;
    return;
  }
  ann.drift += DT;
  if (ann.driftCalled || ann.drift <= LONG_SLIDE) return;
  ann.driftCalled = true;
  announce(pick(LINES.drift));
  renderer.float(hero.x, hero.z, 'STYLE', STYLE);
}

/** A line about the player. */
function tell(tone: Tone, lines: readonly string[]): void {
  announce(pick(lines), undefined, undefined, tone);
}

function pick<Item>(list: readonly Item[]): Item {
  return list[Math.floor(Math.random() * list.length)]!;
}
