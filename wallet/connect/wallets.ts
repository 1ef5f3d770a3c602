// The wallets that a player can use here, for whoever needs one. This room is loaded when the first wallet is asked for.
import { local } from '../../ui/store.ts';
import type { WalletEntry } from '../adapter.ts';
import { loadMetaMask } from '../adapters/metamask.ts';
import { loadMwa, MWA_NOME } from '../adapters/mobile.ts';
import { CHAIN } from '../adapters/standard.ts';
import { ANDROID, CELULAR, IOS, NAV_WEBVIEW } from './device.ts';
import { mensagemErro } from './failure-words.ts';
import { find, list } from './list.ts';
import { pick } from './picker.ts';
import { onGain, sweep } from './registry.ts';
import { forget, remember, remembered } from './remembered.ts';
import { settings } from '../solana-config.ts';

/** Where the phone's connector keeps its permission: a game opened afresh starts without it. */
const MWA_CACHE = 'SolanaMobileWalletAdapterDefaultAuthorizationCache';
/** Wallets may come at any point while the page loads. Milliseconds. */
const SWEEPS = [0, 60, 300, 1200];

export const wallets = {
  list,
  pick,
  sweep,
  preload: loadMetaMask,
  preloadMwa: loadMwa,
  mensagemErro,
  MWA_NOME,
  CHAIN,
  NAV_WEBVIEW,
  CELULAR,
  IOS,
  ANDROID,
  onChange: (listener: (entries: WalletEntry[]) => void) => onGain(() => listener(list())),
  remember,
  forget,
  remembered,
  find,
};
export type Wallets = typeof wallets;

local.remove('znk2_wallet_name');
if (!remembered()) local.remove(MWA_CACHE);
for (const delay of SWEEPS) {
  if (delay) setTimeout(sweep, delay);
  else sweep();
}
void loadMwa();
/** The test chain's own wallet is there, where there is a test chain. */
export const ready = settings.testChain
  ? import('../adapters/test-wallet.ts').then(({ announceTestWallet }) => announceTestWallet()).catch(console.warn)
  : Promise.resolve();
globalThis.ZNK_WALLETS = wallets;
