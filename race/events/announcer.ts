// The announcer's strip and the message in the middle of the screen.
import { T } from '../../ui/translate.ts';
import { element } from '../../ui/page.ts';

/** What a line means for the player. It lights the strip: its ends, or all of it. */
export type Tone = 'gain' | 'loss' | 'gain loud' | 'loss loud';

/** Seconds that a line stays, and those in which it is read. */
const STRIP = 2.6;
const READ = 1.2;

/** Seconds left of what shows; 0 when nothing does. */
const left = { announcer: 0, hbig: 0 };
type Message = keyof typeof left;
interface Line {
  text: string;
  tone: Tone | undefined;
}
/** What is on the strip, and what comes after it: the newest of what could not be shown. */
let current: Line | null = null;
let next: Line | null = null;

/** Shows a line; `{a}` and `{b}` take the names, which are never translated. */
export function announce(text: string, a?: string, b?: string, tone?: Tone): void {
  const names: Record<string, string | undefined> = { a, b };
  const line = T(text).replace(/\{([ab])\}/g, (placeholder, key: string) => names[key] ?? placeholder);
  say({ text: line, tone });
}

/** One line at a time: only a takedown cuts into what is being read. */
function say(line: Line): void {
  const isLoud = (one: Line | null): boolean => one?.tone?.endsWith('loud') === true;
  if (left.announcer > STRIP - READ && !(isLoud(line) && !isLoud(current))) {
    if (!isLoud(next) || isLoud(line)) next = line;
    return;
  }
  current = line;
  next = null;
  put('announcer', line.text, STRIP, line.tone);
}

/** A new race has nothing to say yet. */
export function silenceMessages(): void {
  next = null;
  for (const id of ['announcer', 'hbig'] as const) {
    left[id] = 0;
    element(id).classList.remove('on');
  }
}

export function big(text: string, seconds = 1.2): void {
  put('hbig', T(text), seconds);
}

/** A new line enters anew, also while another one shows. */
function put(id: Message, line: string, seconds: number, tone = ''): void {
  const host = element(id);
  host.textContent = line;
  host.className = tone;
  host.getBoundingClientRect();
  host.classList.add('on');
  left[id] = seconds;
}

/** Counts both messages down by the time since the last picture. */
export function ageMessages(dt: number): void {
  for (const id of ['announcer', 'hbig'] as const) {
    if (left[id] <= 0) continue;
    left[id] -= dt;
    if (left[id] <= 0) element(id).classList.remove('on');
  }
  if (next && left.announcer <= STRIP - READ) say(next);
}
