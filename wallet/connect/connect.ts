// The ways to a connection: the player's choice, an arrival from a wallet's app, a reload, a return from Phantom. They may
// run at once; each stops as soon as one of them has arrived.
import { local } from '../../ui/store.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import type { WalletAdapter } from '../adapter.ts';
import { refreshWallet, wallet } from '../connection.ts';
import { REPLY } from '../deep-link/mailbox.ts';
import { openBurnKey } from '../payments/open-burn.ts';
import { ready, wallets } from './wallets.ts';

/** Apps that open this game in a browser of their own. */
const APPS = ['Phantom', 'Solflare'];
/** A wallet may come into the page after the game: so often it is looked for again, and so many ms apart. */
const LOOKS = 12;
const ARRIVAL_PAUSE = 400;
const RELOAD_PAUSE = 500;
/** Milliseconds for which an approval in Phantom's app is waited for. */
const AWAY = 15 * 60_000;

/** Rejects with words for the player; a closed picker is no failure. */
export async function connectFlow(next?: { signs: boolean }): Promise<void> {
  await ready;
  const adapter = await wallets.pick(next);
  if (!adapter) return;
  try {
    greet(await link(adapter));
  } catch (error) {
    throw new Error(wallets.mensagemErro(error, adapter), { cause: error });
  }
}

/** Connects in the background: `app` is the wallet whose app opened this page. */
export function resume(app: string | null): void {
  if (app && APPS.includes(app)) void arrive(app);
  void reconnect();
}

/** The name of the wallet, or null when another one was chosen: what happens by itself never goes before that. */
async function link(adapter: WalletAdapter, silent = false): Promise<string | null> {
  if (silent && wallet.adapter && wallet.adapter !== adapter) return null;
  wallet.setAdapter(adapter);
  let label: string;
  try {
    ({ label } = await wallet.connect(silent ? { silent } : undefined));
  } catch (error) {
    if (wallet.adapter !== adapter) return null;
    if (!wallet.address) wallet.setAdapter(null);
    throw error;
  }
  wallets.remember(adapter.name);
  watch(adapter);
  refreshWallet();
  if (local.get(openBurnKey(wallet.address!))) void import('../payments/burn.ts').then(({ resumeBurn }) => resumeBurn());
  return label;
}

function greet(label: string | null): void {
  if (label !== null) toast(T('{name} CONNECTED').replace('{name}', () => label.toUpperCase()), 'go');
}

/** The wallet may change its account or leave by itself. */
function watch(adapter: WalletAdapter): void {
  adapter.on?.('accountChanged', () => queueMicrotask(refreshWallet));
  adapter.on?.('disconnect', () =>
    // The address is taken off by a handler of the same event.
    queueMicrotask(() => {
      if (wallet.address || wallet.adapter !== adapter) return;
      refreshWallet();
      toast(T('Wallet disconnected. Tap CONNECT WALLET.'));
    }),
  );
}

async function arrive(app: string): Promise<void> {
  const adapter = await lookFor(app, ARRIVAL_PAUSE);
  if (adapter) await link(adapter).then(greet, () => {});
}

async function reconnect(): Promise<void> {
  await ready;
  const phantom = globalThis.ZNK_PHANTOM_DL;
  const name = wallets.remembered() ?? (phantom?.ativo() && phantom.pendente() ? 'Phantom' : null);
  if (!name) return;
  if (!wallets.find(name)) await wallets.preloadMwa();
  const adapter = await lookFor(name, RELOAD_PAUSE);
  if (!adapter) return;
  await link(adapter, true).catch(() => {
    if (adapter.deeplink && phantom?.pendente()) awaitPhantom(adapter);
  });
}

/** The installed wallet of that name, as soon as it is there; null once another is connected. */
async function lookFor(name: string, pause: number): Promise<WalletAdapter | null> {
  for (let look = 0; look <= LOOKS && !wallet.address; look++) {
    const adapter = wallets.find(name);
    if (adapter) return adapter;
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
  return null;
}

/** The player approves in Phantom's app while this tab was loaded anew: its answer comes by another tab. */
function awaitPhantom(adapter: WalletAdapter): void {
  const phantom = globalThis.ZNK_PHANTOM_DL!;
  const until = Date.now() + AWAY;
  const listening = new AbortController();
  let busy = false;
  /** Something came while it looked. */
  let missed = false;
  const look = async (): Promise<void> => {
    missed = true;
    if (wallet.address || !phantom.pendente() || Date.now() > until) return listening.abort();
    if (busy || phantom.esperando() || document.hidden || (wallet.adapter && wallet.adapter !== adapter)) return;
    busy = true;
    missed = false;
    const label = await link(adapter, true).catch(() => null);
    busy = false;
    if (label === null) return missed ? look() : undefined;
    listening.abort();
    greet('PHANTOM');
  };
  addEventListener('storage', ({ key }) => key?.startsWith(REPLY) && void look(), listening);
  for (const event of ['focus', 'pageshow']) addEventListener(event, () => void look(), listening);
  document.addEventListener('visibilitychange', () => void look(), listening);
  // It may have come since this tab last looked.
  void look();
}

let restoring = false;

/** Phantom's link outlives the page's own connection: whoever comes back to the page has it again. */
async function restaurarCarteira(): Promise<void> {
  const phantom = globalThis.ZNK_PHANTOM_DL;
  if (restoring || wallet.address || !phantom?.ativo() || !phantom.conectado() || wallets.remembered() !== 'Phantom') return;
  restoring = true;
  await link(phantom.adaptador(), true).catch(() => {});
  restoring = false;
}

for (const event of ['pageshow', 'focus']) addEventListener(event, () => void restaurarCarteira());
document.addEventListener('visibilitychange', () => void (document.hidden || restaurarCarteira()));
globalThis.ZNK_RESTAURAR_CARTEIRA = restaurarCarteira;
