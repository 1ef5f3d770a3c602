// Fingers on the on-screen controls. Browsers forget to say that a finger has left, so every event checks them all.
import { watchKeys } from '../../ui/keys.ts';
import { element, isTouch } from '../../ui/page.ts';
import { state } from '../state.ts';
import { freePedal } from './keys.ts';
import { Latch } from './latch.ts';
import { dropLostStick, letGoOfStick, moveStick, noStick, takeStick } from './stick.ts';
import './touch.css';

/** How far from its centre, in its own size, an arrow still catches a finger. */
const CATCH = 1.35;

/** `stick` steers; `seta` may slide from one arrow to the other; `botao` stays on its button until it lifts. */
interface Finger {
  papel: 'stick' | 'seta' | 'botao';
  /** The button that it holds. */
  k: string | null;
}

const buttons = new Latch({ left: 0, right: 0, fire: 0, drop: 0, brake: 0, boost: 0 });
const dedos = new Map<number, Finger>();

/** More than one finger has been down since none was: browsers make no clicks of those, and a thumb that steers stays down. */
let several = false;

/** On-screen buttons: 1 while held. */
export const touchState = buttons.held;

export const botao = (k: string): boolean => buttons.reads(k);

/** Thumbs have come to a screen that is played by keys. */
let came = false;
export const thumbsDrive = (): boolean => came || isTouch();

/** Brings the pad in a race; the next key sends it away again. */
function takeOver(): boolean {
  if (!state.running || state.paused || state.intro) return false;
  came = true;
  freePedal();
  element('touch').classList.add('on');
  return true;
}

function giveBack(): void {
  if (!came) return;
  came = false;
  element('touch').classList.remove('on');
}

export function clearTouch(): void {
  for (const k of Object.keys(touchState)) release(k);
  buttons.clear();
  dedos.clear();
}

export function setUpTouch(): void {
  document.addEventListener('touchstart', onStart, { passive: false });
  document.addEventListener('touchmove', onMove, { passive: false });
  for (const type of ['touchend', 'touchcancel'] as const) document.addEventListener(type, onEnd, { passive: false });
  watchKeys({ pressed: ({ isTrusted }) => isTrusted && giveBack() });
  const pad = element('touch');
  pad.addEventListener('contextmenu', (event) => event.preventDefault());
  for (const button of pad.querySelectorAll<HTMLElement>('[data-k]')) followMouse(button);
}

function onStart(event: TouchEvent): void {
  several ||= event.touches.length > 1;
  reconcilia(event);
  if (!element('touch').classList.contains('on') && !takeOver()) return;
  let taken = false;
  for (const touch of event.changedTouches) taken = take(touch) || taken;
  if (!taken) return;
  freePedal();
  event.preventDefault();
}

/** Gives a new finger its part; false when it touches nothing of ours. */
function take({ identifier, target, clientX, clientY }: Touch): boolean {
  if (!(target instanceof Element)) return false;
  const k = target.closest<HTMLElement>('#touch [data-k]')?.dataset['k'];
  if (k) {
    dedos.set(identifier, { papel: k === 'left' || k === 'right' ? 'seta' : 'botao', k });
    aperta(k);
    return true;
  }
  const meansStick = target.closest('#stick') ?? (target.closest('#app') && !target.closest('button'));
  if (!meansStick || !noStick(clientX, clientY)) return false;
  dedos.set(identifier, { papel: 'stick', k: null });
  takeStick(identifier, clientX, clientY);
  return true;
}

function onMove(event: TouchEvent): void {
  let tracked = false;
  for (const { identifier, clientX, clientY } of event.changedTouches) {
    const finger = dedos.get(identifier);
    if (!finger) continue;
    tracked = true;
    if (finger.papel === 'stick') moveStick(identifier, clientX, clientY);
    if (finger.papel === 'seta') slide(finger, setaEm(clientX, clientY));
  }
  reconcilia(event);
  if (tracked && event.cancelable) event.preventDefault();
}

function onEnd(event: TouchEvent): void {
  for (const touch of event.changedTouches) {
    largaDedo(touch.identifier);
    if (several && !state.screen && event.type === 'touchend') clickAt(touch, event);
  }
  reconcilia(event);
  several &&= event.touches.length > 0;
}

/** The finger is still on the button where it landed. */
function clickAt({ target, clientX, clientY }: Touch, event: TouchEvent): void {
  const button = target instanceof Element && target.closest<HTMLElement>('button:not([data-k])');
  if (!button || !button.contains(document.elementFromPoint(clientX, clientY))) return;
  // Should a browser make a click after all, there would be two.
  event.preventDefault();
  button.click();
}

function slide(finger: Finger, k: string | null): void {
  if (finger.k === k) return;
  const left = finger.k;
  finger.k = k;
  soltaSeLivre(left);
  if (k) aperta(k);
}

/** The arrow under or near a point of the screen. */
function setaEm(x: number, y: number): string | null {
  let nearest: string | null = null;
  let least = Infinity;
  for (const k of ['left', 'right']) {
    const box = element('touch').querySelector(`[data-k="${k}"]`)!.getBoundingClientRect();
    const away = Math.hypot(x - box.x - box.width / 2, y - box.y - box.height / 2);
    if (box.width === 0 || away >= CATCH * Math.max(box.width, box.height) || away >= least) continue;
    nearest = k;
    least = away;
  }
  return nearest;
}

/** Lets go of every finger that is no longer on the screen. */
function reconcilia({ touches }: TouchEvent): void {
  const onScreen = new Set(Array.from(touches, (touch) => touch.identifier));
  for (const id of dedos.keys()) if (!onScreen.has(id)) largaDedo(id);
  dropLostStick(onScreen);
}

function largaDedo(id: number): void {
  const finger = dedos.get(id);
  dedos.delete(id);
  if (finger?.papel === 'stick') letGoOfStick(id);
  else soltaSeLivre(finger?.k ?? null);
}

function aperta(k: string): void {
  if (!touchState[k]) buttons.press(k);
  mark(k, true);
}

function soltaSeLivre(k: string | null): void {
  if (k && ![...dedos.values()].some((finger) => finger.k === k)) release(k);
}

function release(k: string): void {
  buttons.release(k);
  mark(k, false);
}

function mark(k: string, held: boolean): void {
  element('touch').querySelector(`[data-k="${k}"]`)?.classList.toggle('held', held);
}

/** For trying the pad on a computer. */
function followMouse(button: HTMLElement): void {
  const k = button.dataset['k']!;
  button.addEventListener('mousedown', (event) => {
    event.preventDefault();
    aperta(k);
  });
  for (const type of ['mouseup', 'mouseleave']) button.addEventListener(type, () => soltaSeLivre(k));
}
