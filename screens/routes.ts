// The ways that lead from one screen to the next.
import { audio } from '../audio/audio.ts';
import { semErro } from '../ui/attempt.ts';
import { offersModes } from './modes/modo.ts';
import { pedirGaragem } from './garage/garage-read.ts';
import { goToGrid } from './stake/grid-entry.ts';
import { goFullscreen } from '../race/input/fullscreen.ts';
import { correrArcade } from '../race/ranked/start.ts';
import { inTurn } from '../ui/load-order.ts';
import { heard } from '../ui/new-view.ts';
import { element, onClick } from '../ui/page.ts';
import { raceHooks } from '../race/hooks.ts';
import { allowMenuMusic } from './menu-music.ts';
import { showResults } from './results/results.ts';
import { garantirDeitado } from './turned-page/orientation.ts';
import { buildStages } from './city/city.ts';
import { buildGarage } from './drivers/driver-select.ts';
import { buildModes } from './stake/stake.ts';
import { buildShop } from './garage/workshop.ts';
import { show } from './screens.ts';
import { realWager, state, type ScreenId } from '../race/state.ts';
import { economy } from '../race/upgrades.ts';

/** It is built each time: car, levels and mode may have changed. */
export function openDrivers(): void {
  buildGarage();
  show('s-garage');
}

/** Begins a game from the title: sign-up and mode picker first, where they are there. */
export function startPressed(fullscreen = true): void {
  audio.sfx.ui();
  if (fullscreen) goFullscreen();
  heard(element('hot-start'));
  if (economy.currency === 'coins') {
    state.apostaReal = false;
    state.arcade = false;
    return openDrivers();
  }
  const chooseMode = (): void => {
    if (!offersModes()) return openDrivers();
    globalThis.ZNK_MODO!.abrir((choice) => {
      state.apostaReal = choice === 'real';
      state.arcade = choice === 'arcade';
      openDrivers();
    });
  };
  if (globalThis.ZNK_SIGNUP) globalThis.ZNK_SIGNUP.exigir(chooseMode);
  else chooseMode();
}

/** A table draws the city, and sells its own upgrades. */
const pickPlace = (): void => (realWager() ? openStakes() : openCities());

/** The buttons that lead from screen to screen. */
export function setUpRoutes(): void {
  for (const button of document.querySelectorAll<HTMLElement>('[data-back]')) {
    const { back } = button.dataset;
    if (button.id !== 'b-stake-back') button.addEventListener('click', () => (back === 's-garage' ? openDrivers() : show(back as ScreenId)));
  }
  onClick('b-to-stage', () => {
    audio.sfx.ui();
    void pedirGaragem();
    if (realWager() || state.arcade) {
      pickPlace();
    } else {
      buildShop();
      show('s-shop');
    }
  });
  onClick('b-shop-next', () => {
    audio.sfx.ui();
    pickPlace();
  });
  onClick('b-to-stake', () => {
    semErro(() => globalThis.ZNK_CIDADES_HOOKS?.onRaceStart(state.stage));
    if (state.arcade) correrArcade();
    else openStakes();
  });
  onClick('b-stake-back', () => {
    if (realWager()) openDrivers();
    else show('s-stage');
  });
  onClick('b-race', goToGrid);
  // Later than its screen it would push the modes up.
  void inTurn('s-stake', async () => (await import('./account/refbox.ts')).refreshRef()).catch(() => {});
  followRaces();
}

/** What the page does when a race begins and ends. */
function followRaces(): void {
  Object.assign(raceHooks, {
    starts() {
      allowMenuMusic();
      show('');
      garantirDeitado();
    },
    left: openDrivers,
    ends: showResults,
  } satisfies typeof raceHooks);
}

function openCities(): void {
  buildStages();
  show('s-stage');
}

function openStakes(): void {
  buildModes();
  import('./account/refbox.ts').then(({ refreshRef }) => refreshRef(), console.warn);
  show('s-stake');
}
