// The page over the whole screen, and the landscape lock that comes with it.
import { fill, h } from '../../ui/h.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { element, isTouch, onClick } from '../../ui/page.ts';
import { renderer } from '../picture.ts';

/** Older browsers know the same by names of their own. */
interface OldDocument extends Document {
  webkitFullscreenElement?: Element | null;
  webkitExitFullscreen?(): void;
}
interface OldElement extends HTMLElement {
  webkitRequestFullscreen?(options?: FullscreenOptions): Promise<void> | void;
}
/** Not every browser can lock, and the type library knows of none that can. */
interface Lockable {
  lock?(orientation: 'landscape'): Promise<void>;
  unlock?(): void;
}

const CHANGES = ['fullscreenchange', 'webkitfullscreenchange'];

/** The desktop shell's window fills the screen. */
let shellFull = false;
/** The page itself asked to leave, by its button or F. */
let leaving = false;
let lost = (): void => {};

/** Escape in fullscreen is the browser's: the page only sees that the fullscreen is gone. */
export function whenFullscreenIsLost(action: () => void): void {
  lost = action;
}

export function setUpFullscreen(): void {
  const inRace = h('button', { id: 'fsrace' });
  document.body.append(inRace);
  onClick('fsbtn', alternarTelaCheia);
  inRace.addEventListener('click', (event) => {
    event.stopPropagation();
    // The space bar is the handbrake, not this button.
    inRace.blur();
    alternarTelaCheia();
  });
  for (const change of CHANGES) {
    document.addEventListener(change, () => {
      const { classList } = document.body;
      // Some browsers tell the same change twice.
      if (classList.contains('is-fs') === estaCheia()) return;
      classList.toggle('is-fs', estaCheia());
      pintarFs();
      renderer.resize();
      if (!estaCheia() && !leaving) lost();
      leaving = false;
    });
  }
  globalThis.ZNK_NATIVE?.onFullscreen?.((full) => {
    shellFull = full;
    pintarFs();
  });
  pintarFs();
  globalThis.ZNK_I18N?.aoTrocar(pintarFs);
}

function pintarFs(): void {
  const full = estaCheia() || shellFull;
  const sign = full ? '✕' : '⛶';
  const menu = element('fsbtn');
  fill(menu, h('i', null, sign), full ? 'EXIT FULLSCREEN' : 'FULLSCREEN');
  globalThis.ZNK_I18N?.aplicar(menu);
  const inRace = element('fsrace');
  inRace.textContent = sign;
  for (const button of [menu, inRace]) button.classList.toggle('full', full);
  inRace.setAttribute('aria-label', T(full ? 'Exit fullscreen' : 'Fullscreen'));
}

function estaCheia(): boolean {
  const page: OldDocument = document;
  return Boolean(page.fullscreenElement ?? page.webkitFullscreenElement);
}

export function alternarTelaCheia(): void {
  if (globalThis.ZNK_NATIVE?.toggleFullscreen) globalThis.ZNK_NATIVE.toggleFullscreen();
  else if (estaCheia()) sairTelaCheia();
  else if (!goFullscreen()) {
    toast(
      isTouch()
        ? T('Your browser has no fullscreen here. On an iPhone: Share → Add to Home Screen. On others: open the game in Chrome.')
        : T('Your browser has no fullscreen here. Use F11.'),
    );
  }
}

/**
 * Works only in answer to a click, a touch or a key. False where the browser knows no fullscreen. Whoever has asked for
 * something else doesn't hear of a refusal.
 */
export function goFullscreen(asked = true): boolean {
  const root: OldElement = document.documentElement;
  const request = root.requestFullscreen ?? root.webkitRequestFullscreen;
  if (!request) return false;
  if (estaCheia()) return true;
  const blocked = (): void => void (asked && toast(T('Fullscreen is blocked by the browser.')));
  // Old browsers throw at options.
  for (const options of [{ navigationUI: 'hide' } as const, undefined]) {
    try {
      Promise.resolve(request.call(root, options)).then(isTouch() ? tentarDeitar : undefined, blocked);
      return true;
    } catch {
      // The next attempt asks for less.
    }
  }
  blocked();
  return true;
}

async function sairTelaCheia(): Promise<void> {
  const page: OldDocument = document;
  leaving = true;
  try {
    await (page.exitFullscreen ?? page.webkitExitFullscreen)?.call(page);
    (screen.orientation as Lockable | undefined)?.unlock?.();
  } catch {
    // Then the page is no longer in it.
  }
}

/** Asks the system for landscape; a refusal is silent. */
export async function tentarDeitar(): Promise<void> {
  try {
    await (screen.orientation as Lockable | undefined)?.lock?.('landscape');
  } catch {
    // The page turns itself where the phone does not.
  }
}
