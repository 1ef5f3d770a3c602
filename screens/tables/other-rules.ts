// A race goes on by the rules that it began with, and only their own page can show it: that of the last release stays beside
// the new one, and is loaded for the race alone.
import { semErro } from '../../ui/attempt.ts';
import { T } from '../../ui/translate.ts';

/** Marks the address of a page that was loaded for a race. */
const SENT = '#corrida';

let isSent = false;
let awaited = false;

/** Takes the mark off the address: loaded anew, this is the newest page again. */
export function readMark(): void {
  isSent = awaited = location.hash === SENT;
  if (isSent) semErro(() => history.replaceState(history.state, '', `./${location.search}`));
}

/** True once, where the player is to go on in the race without a press. */
export function goesOn(): boolean {
  const was = awaited;
  awaited = false;
  return was;
}

/** Rejects with the words for a player whose race can't be shown here. The time in the address puts off the update of that page. */
export async function loadPageOf(rules: number): Promise<void> {
  const page = `rules-${rules}.html`;
  // Some hosts answer with the newest page whatever they are asked for.
  const answer = isSent ? null : await fetch(page, { method: 'HEAD' }).catch(() => null);
  if (!answer?.ok) throw new Error(T('This race needs another version of the game. Reload the page.'));
  location.assign(`${page}?_u=${Date.now()}${SENT}`);
}
