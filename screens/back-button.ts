// The browser's back button, and the swipe from the edge that phones take for it, go back within the game, as Escape does.
// From the title they leave it.
import { togglePause } from '../race/pause.ts';
import { state } from '../race/state.ts';
import { semErro } from '../ui/attempt.ts';
import { dialogOnTop } from '../ui/focus.ts';
import { keysAreTaken, whenCovered } from '../ui/keys.ts';
import { element } from '../ui/page.ts';

/** Entries of the browser's history that are there to be gone back from: a second swipe may come before the first is answered. */
const MOST = 5;

/** Which of them the page is on; 0 is the game's first. */
const entry = (): number => Number(history.state) || 0;

/**
 * The title's own. After a reload those of before lie behind it, and the page must not go there by itself: it may have been
 * loaded in the midst of a step, and browsers then miscount and take it out of the game.
 */
let home = 0;
let at = 0;
/** There is none behind it. */
let last = 0;
/** The one that the game itself is on its way to. */
let going: number | null = null;

const isInside = (): boolean => state.screen !== 's-title' || keysAreTaken();

/** Everywhere but on the title there is an entry to go back from. */
export function keepWayBack(): void {
  if (!isInside()) go(home);
  else if (at < last) go(last);
  else if (at === 0) push();
}

function go(to: number): void {
  if (to === at || going !== null) return;
  going = to;
  history.go(to - at);
}

function push(): void {
  semErro(() => {
    history.pushState(at + 1, '');
    last = at += 1;
  });
}

export function setUpBackButton(): void {
  home = at = last = entry();
  // Also when the browser brings the page back as it was left.
  addEventListener('pageshow', () => {
    at = last = entry();
    going = null;
    keepWayBack();
  });
  whenCovered(keepWayBack);
  // Browsers skip entries that no press of the player has made.
  for (const press of ['pointerup', 'keydown']) {
    addEventListener(press, ({ isTrusted }) => isTrusted && isInside() && at === last && at < MOST && push(), true);
  }
  addEventListener('popstate', () => {
    const before = at;
    at = entry();
    const isBack = at < before && at !== going;
    going = null;
    if (at < home && !isInside()) return leave();
    if (isBack) stepBack();
    keepWayBack();
  });
}

/** From the title, past what lies behind it. */
function leave(): void {
  if (at > 0) return go(0);
  home = 0;
  history.back();
}

function stepBack(): void {
  // Escape does nothing there.
  if (state.screen === 's-results' && !keysAreTaken()) return element('b-menu').click();
  if (state.intro && !keysAreTaken()) return leaveIntro();
  const escape = { key: 'Escape', code: 'Escape', cancelable: true };
  const dialog = dialogOnTop();
  dispatchEvent(new KeyboardEvent('keydown', escape));
  dispatchEvent(new KeyboardEvent('keyup', escape));
  // What has to be answered keeps nobody in the game.
  if (state.screen === 's-title' && dialog && dialog === dialogOnTop()) go(-1);
}

/** A free race is left before it has begun. Any other would be lost: it waits at its pause. */
function leaveIntro(): void {
  if (state.kind!.treino) return state.kind!.leave();
  globalThis.ZNK_INTRO!.fechar();
  togglePause();
}
