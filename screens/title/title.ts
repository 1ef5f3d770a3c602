// The title: the painting, its hit areas, its keys.
import { CAST } from '../../content/drivers.ts';
import { h } from '../../ui/h.ts';
import { settings, solana } from '../../wallet/solana-config.ts';
import { isShortcut, onKeys } from '../../ui/keys.ts';
import { element, onClick } from '../../ui/page.ts';
import { startPressed } from '../routes.ts';
import { state } from '../../race/state.ts';
import { canConnect } from '../../wallet/connection.ts';
import { tituloConn } from '../top-bar/wallet-chip.ts';
import { chooseDriver } from '../drivers/driver-select.ts';
import { fitSplashNow } from './painting.ts';
import './title.css';
import './upright.css';

/** From left to right, as they stand in the painting. */
const TITLE_ORDER = [...CAST].sort((a, b) => a.painted[0] - b.painted[0]).map(({ id }) => id);
/** Whoever serves the page knows the addresses; without one there is no label. */
const TITLE_LINKS = { x: settings.account, tour: settings.site, buy: solana.BUY_URL };

const STEPS: Record<string, -1 | 1> = {
  arrowleft: -1, left: -1, a: -1, arrowup: -1, up: -1, w: -1,
  arrowright: 1, right: 1, d: 1, arrowdown: 1, down: 1, s: 1,
};
/** Old browsers and remote controls name their keys by number only. */
const LEGACY_KEYS: Record<number, string> = {
  13: 'enter', 32: ' ', 37: 'arrowleft', 38: 'arrowup', 39: 'arrowright', 40: 'arrowdown',
  65: 'a', 67: 'c', 68: 'd', 83: 's', 87: 'w',
};
/** Keys that are not pressed to play: the browser's, the system's, the keyboard's own. */
const IGNORED = /^(tab|shift|control|alt\w*|meta|os|esc(ape)?|f\d+|\w*lock|contextmenu|printscreen|(audio|brightness)\w+)$/;

export function setUpTitle(): void {
  const title = element('s-title');
  title.classList.toggle('no-wallet', !canConnect());
  element('title-fit').prepend(...CAST.map(driverArea));
  for (const id of ['hot-start', 'b-start']) onClick(id, () => startPressed());
  onClick('hot-connect', connect);
  onClick('wallet', () => {
    if (state.screen === 's-title' && element('wallet').classList.contains('live')) connect();
  });
  for (const [name, address] of Object.entries(TITLE_LINKS)) {
    const link = element<HTMLAnchorElement>(`hot-${name}`);
    link.hidden = !address;
    link.href = address;
  }
  onKeys('screen', onKey);
  tituloConn();
  globalThis.ZNK_I18N?.aoTrocar(tituloConn);
  markTitleDriver();
  globalThis.fitSplashNow = fitSplashNow;
  globalThis.markTitleDriver = markTitleDriver;
}

/** What was pressed before the game had come: the page's first script has marked it. */
export function answerEarlyPress(): void {
  const pressed = document.querySelector('#s-title.on [aria-busy="true"]');
  pressed?.removeAttribute('aria-busy');
  // Browsers allow fullscreen only right after a press.
  if (pressed?.id.endsWith('start')) startPressed(false);
  else if (pressed) connect();
}

/** For the mouse and thumbs alone: keys step from cat to cat. */
function driverArea({ id, name, painted: [left, top, width, height, lift = 0], paintedUpright }: (typeof CAST)[number]): HTMLElement {
  const place = {
    '--left': `${left}%`, '--top': `${top}%`, '--width': `${width}%`, '--height': `${height}%`,
    ...Object.fromEntries(['left', 'top', 'width', 'height'].map((side, i) => [`--upright-${side}`, paintedUpright[i]!])),
  };
  return h(
    'button',
    { class: 'hot', id: `hot-d-${id}`, 'data-id': id, tabindex: -1, 'aria-hidden': 'true', 'data-no-i18n': true, style: place, on: { click: () => choose(id) } },
    h('span', { style: { 'margin-bottom': `${lift}cqw` } }, name),
  );
}

const connect = (): void => element('b-connect').click();

function markTitleDriver(): void {
  for (const id of TITLE_ORDER) element(`hot-d-${id}`).classList.toggle('sel', id === state.driver);
}

function choose(id: string): void {
  chooseDriver(id);
  markTitleDriver();
}

/** The next cat to the left or right; past the end it begins again. */
function titleStep(step: -1 | 1): void {
  const at = Math.max(0, TITLE_ORDER.indexOf(state.driver));
  choose(TITLE_ORDER.at((at + step) % TITLE_ORDER.length)!);
}

function onKey(event: KeyboardEvent): boolean {
  if (state.screen !== 's-title' || isShortcut(event)) return false;
  const key = nameOf(event);
  // Enter and space go on from every screen, unless the keyboard is on another button.
  if (!key || IGNORED.test(key) || event.key === 'Enter' || event.key === ' ') return false;
  event.preventDefault();
  if (event.repeat) return true;
  const step = STEPS[key];
  if (step) titleStep(step);
  else if (key === 'c' && canConnect()) connect();
  else startPressed();
  return true;
}

/** Not every device fills in every field; without any of them nobody knows which key it was. */
function nameOf({ key, code, keyCode }: KeyboardEvent): string | undefined {
  return key?.toLowerCase() || code?.toLowerCase().replace(/^key/, '') || LEGACY_KEYS[keyCode];
}
