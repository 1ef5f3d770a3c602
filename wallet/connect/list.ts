// The wallets that this player can use here, and the ways to those that are missing.
import type { Suggestion, WalletAdapter, WalletEntry } from '../adapter.ts';
import { injectedAdapter, injectedWallets } from '../adapters/injected.ts';
import { MWA_NOME } from '../adapters/mobile.ts';
import { standardAdapter } from '../adapters/standard.ts';
import { linkAbrirNoApp } from './app-links.ts';
import { CRIAR_CARTEIRA } from '../config.ts';
import { CELULAR, NAV_WEBVIEW, temInjetada } from './device.ts';
import { registeredWallets } from './registry.ts';

/** Name → where it is to be had. */
const SUGGEST: Record<string, string> = {
  Phantom: CRIAR_CARTEIRA,
  MetaMask: 'https://metamask.io/download',
  Solflare: 'https://solflare.com/download',
  Backpack: 'https://backpack.app/download',
};
/**
 * The position is the rank: the phone's connector is 0, Phantom 1, MetaMask 2, Solflare 3,
 * Backpack 4.
 */
const FAVOURITES = [MWA_NOME, ...Object.keys(SUGGEST)];

/** Made anew at every call: a connection lives in the adapter that its user keeps. */
export function list(): WalletEntry[] {
  const link = globalThis.ZNK_PHANTOM_DL?.ativo() ? globalThis.ZNK_PHANTOM_DL.adaptador() : null;
  const entries: WalletEntry[] = link ? [link] : [];
  // The first entry of a name wins, so the order of the calls below sets who goes first: the link,
  // then registered wallets, injected ones, and suggestions last. A suggestion for a wallet that
  // is already here drops out.
  const add = (entry: WalletEntry): void => {
    if (!entries.some(({ name }) => name === entry.name)) entries.push(entry);
  };
  for (const wallet of registeredWallets()) add(standardAdapter(wallet));
  for (const [name, wallet] of injectedWallets()) add(injectedAdapter(name, wallet));

  const onPhone = CELULAR && !temInjetada();
  for (const [name, address] of Object.entries(SUGGEST)) {
    // A null link means no way into that app, and the row leads to the install address instead.
    const app = onPhone ? linkAbrirNoApp(name) : null;
    add(suggestion(name, { installUrl: app ?? address, abrirNoApp: app !== null }));
  }
  // Playing inside the app stays possible beside the link to it.
  if (link) entries.push(suggestion('Phantom', { installUrl: linkAbrirNoApp('Phantom')!, abrirNoApp: true }));
  if (NAV_WEBVIEW && !temInjetada()) entries.push({ ...suggestion('Chrome', { continuarChrome: true }), id: 'chrome' });

  // Compared from left to right, smaller first: the way to the wallet, then installed before
  // missing, then the favourites.
  const rank = (entry: WalletEntry): number[] => [path(entry, link !== null), Number(!entry.installed), favourite(entry)];
  return entries.sort((a, b) => {
    // The first place where the two ranks differ decides. On a computer an installed Solflare is
    // [3, 0, 3] and a missing Phantom [3, 1, 1]: they differ at place 1, 0 - 1 is negative, and
    // Solflare comes first. Equal ranks go by name.
    const [first, second] = [rank(a), rank(b)];
    const at = first.findIndex((value, i) => value !== second[i]);
    return at < 0 ? a.name.localeCompare(b.name) : first[at]! - second[at]!;
  });
}

/**
 * Suggestions are passed over even when the name fits, so null also means that the wallet is known
 * but not installed.
 */
export function find(name: string): WalletAdapter | null {
  return list().find((entry): entry is WalletAdapter => entry.installed && entry.name === name) ?? null;
}

const suggestion = (name: string, way: Partial<Suggestion>): Suggestion => ({
  id: `get:${name}`, name, icon: null, installed: false, ...way,
});

/** The shortest way from a phone first. */
function path(entry: WalletEntry, withLink: boolean): number {
  // The tests run in order: the link stands before everything, the phone's connector next.
  if ('deeplink' in entry && entry.deeplink) return -1;
  if (entry.name === MWA_NOME) return 0;
  if (entry.installed) return 3;
  // With the link, playing inside the app (1) goes before Chrome (2); without it the two change
  // places.
  if (entry.continuarChrome) return withLink ? 2 : 1;
  if (entry.abrirNoApp) return withLink ? 1 : 2;
  return 3;
}

/**
 * Names outside the list all get 5, behind every favourite.
 */
function favourite({ name }: WalletEntry): number {
  const at = FAVOURITES.indexOf(name);
  return at < 0 ? FAVOURITES.length : at;
}
