// The switch between the menus and the race.
import { audio } from '../audio/audio.ts';
import { semErro } from '../ui/attempt.ts';
import { forgetStandings } from '../race/hud/standings.ts';
import { showWhole } from '../race/input/zoom.ts';
import { keepWayBack } from './back-button.ts';
import { syncMenuMusic } from './menu-music.ts';
import { atualizarGiro } from './turned-page/orientation.ts';
import { dialogOnTop, focusOnward } from '../ui/focus.ts';
import { lookAt } from '../ui/load-order.ts';
import { newView } from '../ui/new-view.ts';
import { element } from '../ui/page.ts';
import { renderer } from '../race/picture.ts';
import { restPaintings } from './resting.ts';
import { state, type ScreenId } from '../race/state.ts';

/** Puts a screen on; the empty id puts the race on, which then shows its own instruments. */
export function show(id: ScreenId | ''): void {
  const before = state.screen;
  for (const screen of document.querySelectorAll('.screen')) screen.classList.toggle('on', screen.id === id);
  state.screen = id;
  keepWayBack();
  restPaintings(id === '');
  globalThis.ZNK_I18N?.aplicar();
  document.body.classList.toggle('racing', id === '');
  showWhole(id === '');
  globalThis.ZNK_RESGATE_TELA?.(id);
  atualizarGiro();
  if (id) forgetStandings();
  semErro(syncMenuMusic);
  if (id) lookAt(id === 's-results' ? 's-stake' : id);
  if (id !== 's-title') renderer.carregarArte();
  element('hud').classList.remove('on');
  if (id) element('touch').classList.remove('on');

  if (id) {
    semErro(audio.stopTyres);
    semErro(audio.stopEngine);
  }
  if (id !== 's-shop') semErro(() => globalThis.ZNK_GARAGEM_VIEW?.sair());
  const artOn = id === 's-title' && element('s-title').classList.contains('has-art');
  document.body.classList.toggle('title-art-on', artOn);
  if (id === 's-title') {
    globalThis.fitSplashNow?.();
    globalThis.markTitleDriver?.();
  }
  if (!id || id === before) return;
  focusOnward();
  // Behind a dialog nobody sees it come: presses are for the dialog.
  if (!dialogOnTop()) newView();
}
