// The game page. The order of these steps is behaviour: later ones rely on earlier ones.
import '../ui/ui.css';
import './shell.css';
import './modules.ts';
import { audio } from '../audio/audio.ts';
import { setUpViews } from '../render/views/view-button.ts';
import { depoisDoCarregamento } from '../render/idle.ts';
import { preloadBrands } from '../scenery/boards/art.ts';
import { paintAhead } from '../scenery/warm-up.ts';
import { sim } from '../sim/sim.ts';
import { applyAddress } from './address.ts';
import { gameApi } from './game-api.ts';
import { setUpAccount } from '../screens/account/perfil.ts';
import { setUpSignup } from '../screens/account/signup.ts';
import { setUpGarage } from '../screens/garage/garage-read.ts';
import { setUpHud } from '../race/hud/hud.ts';
import { setUpMeter } from '../race/hud/performance-meter.ts';
import { setUpInput } from '../race/input/input.ts';
import { setUpMenuMusic } from '../screens/menu-music.ts';
import { ajustarGiro, setUpOrientation } from '../screens/turned-page/orientation.ts';
import { setUpPause } from '../race/pause.ts';
import { renderer, setUpRenderer } from '../race/picture.ts';
import { fetchNextCars } from '../race/place.ts';
import { setUpResults } from '../screens/results/results-buttons.ts';
import { setUpBackButton } from '../screens/back-button.ts';
import { setUpScreenKeys } from '../screens/screen-keys.ts';
import { setUpDriverSelect, buildGarage } from '../screens/drivers/driver-select.ts';
import { setUpLanguageMenu } from '../screens/top-bar/language-menu.ts';
import { preloadPortraits } from '../screens/drivers/portraits.ts';
import { setUpShare } from '../screens/share/arrival.ts';
import { setUpSettings } from '../screens/settings/settings.ts';
import { answerEarlyPress, setUpTitle } from '../screens/title/title.ts';
import { setUpTopBar } from '../screens/top-bar/top-bar.ts';
import { buildShop, setUpWorkshop } from '../screens/garage/workshop.ts';
import { setUpModes } from '../screens/modes/modo.ts';
import { setUpRoutes } from '../screens/routes.ts';
import { show } from '../screens/screens.ts';
import { setUpStake } from '../screens/stake/table-modes.ts';
import { setUpSound } from '../race/sound.ts';
import { counted } from '../race/start.ts';
import { state } from '../race/state.ts';
import { setUpTableRaces } from '../race/table/enter.ts';
import { setUpTurnedScroll } from '../screens/turned-page/turned-scroll.ts';
import { setUpScale } from './ui-scale.ts';
import { setUpUpdater } from './updater.ts';
import { setUpWalletChip } from '../screens/top-bar/wallet-chip.ts';
import { inTurn } from '../ui/load-order.ts';
import { refreshWallet, resumeWallet } from '../wallet/connection.ts';
import { followPrice } from '../wallet/economy/preco.ts';

if (globalThis.ZNK_LOJA) dropTokenName();
globalThis.ZNK_REF?.capture();

setUpMenuMusic();
globalThis.ZNK_PODE_ATUALIZAR = (menus) => state.screen in menus;
setUpDriverSelect();
setUpWorkshop();
setUpGarage();
setUpStake();
setUpTableRaces();
if (globalThis.ZNK_CIDADES_HOOKS) globalThis.ZNK_CIDADES_HOOKS.onCitySelect = () => audio.sfx.ui();
if (globalThis.ZNK_MODO_HOOKS) globalThis.ZNK_MODO_HOOKS.onModeSelect = () => audio.sfx.ui();
setUpInput();
setUpScale();
setUpRenderer();
setUpViews();
if (globalThis.ZNK_DEBUG) publishDebug();
setUpPause();
setUpHud();
setUpMeter();
setUpResults();
setUpShare();
setUpOrientation();
setUpTopBar();
setUpSettings();
setUpWalletChip();
setUpAccount();
setUpSignup();
setUpScreenKeys();
setUpBackButton();
setUpTitle();
setUpTurnedScroll();
setUpRoutes();
setUpModes();
setUpSound();
keepCornerFree();
setUpLanguageMenu();

void preloadPortraits();
void inTurn('s-shop', followPrice);
void inTurn('quiet', counted).catch(() => {});
depoisDoCarregamento(preloadBrands);
depoisDoCarregamento(paintAhead);
depoisDoCarregamento(fetchNextCars);
refreshWallet();
resumeWallet();
globalThis.ZNK_GAME = gameApi();
applyAddress();
answerEarlyPress();
setUpUpdater();

/** The store's build knows no token: its name goes out of the cars' names. */
function dropTokenName(): void {
  for (const car of Object.values(sim.CARS)) {
    for (const key of ['name', 'weaponName', 'dropName'] as const) {
      car[key] = car[key].replace(/\s*\$MUZZO\s*/g, ' ').trim();
    }
  }
}

function publishDebug(): void {
  const units = { R: globalThis.ZNK_RENDER, S: sim, C: globalThis.ZNK_CONTENT };
  Object.assign(globalThis, { __ZNK: { renderer, state, ...units, show, buildShop, buildGarage, ajustarGiro } });
}

/** The host's badge would lie over two of the touch buttons. */
function keepCornerFree(): void {
  const remove = (): void => document.getElementById('nl-badge-frame')?.remove();
  remove();
  new MutationObserver(remove).observe(document.body, { childList: true });
}
