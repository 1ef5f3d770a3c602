// Brings a running copy of the game up to date: it looks for a newer build, and then lets nobody past until it is there.
import { h } from '../ui/h.ts';
import { settings } from '../ui/settings.ts';
import { isPaying } from '../wallet/payments/progress.ts';
import type * as Dialog from './update-dialog.ts';
import './updater.css';

export interface BuildRecord {
  build?: unknown;
  appBuild?: unknown;
  appVersion?: unknown;
  apk?: unknown;
}

/** Milliseconds. */
const CHECK = 120_000;
const RETRY = 5000;
/** Screens that a player may be taken from. */
const MENUS = { 's-title': 1, 's-garage': 1, 's-shop': 1, 's-stage': 1, 's-stake': 1 };

export const platform = globalThis.ZNK_NATIVE?.instalarAtualizacao ? 'desktop' : globalThis.ZNK_ANDROID?.() ? 'android' : 'web';
const numberOf = (build: unknown): number => Number(build) || 0;
const mine = numberOf(globalThis.ZNK_BUILD);

let found: BuildRecord | null = null;
let shown = false;
let retry = 0;

const updater = { checar, versao: () => mine, achada: () => found };
export type Updater = typeof updater;

export function setUpUpdater(): void {
  if (globalThis.ZNK_LOJA) return;
  globalThis.ZNK_ATUALIZADOR = updater;
  const { ZNK_VERSAO: version, ZNK_BUILD: build } = globalThis;
  document.body.append(h('div', { id: 'znk-ver', 'data-no-i18n': true }, version && `v${version} · `, `build ${build ?? '?'}`));
  void checar();
  setInterval(checar, CHECK);
  addEventListener('focus', () => void checar());
  document.addEventListener('visibilitychange', () => void (document.hidden || checar()));
}

async function checar(): Promise<void> {
  // The apps carry the page in them: what is new stands elsewhere.
  const address = platform === 'web' ? 'version.json' : settings.release;
  if (!address || justReloaded()) return;
  try {
    const reply = await fetch(`${address}?t=${Date.now()}`, { cache: 'no-store' });
    if (!reply.ok) return;
    const record = Object(await reply.json()) as BuildRecord;
    if (!mine || numberOf(newest(record)) <= mine) return;
    found = record;
    show();
  } catch {
    // The next look may reach it.
  }
}

export const newest = ({ build, appBuild }: BuildRecord): unknown => (platform === 'web' ? build : appBuild);

/** A host that still hands out the old page must not have it loaded again every few seconds. */
function justReloaded(): boolean {
  const last = Number(new URLSearchParams(location.search).getAll('_u').at(-1));
  return Math.abs(Date.now() - last) < CHECK;
}

/** Waits for a menu: nobody loses a race, its results, a payment under way or a paid seat at a table. */
function show(): void {
  if (!found || shown) return;
  if (!mayShow()) {
    clearTimeout(retry);
    retry = window.setTimeout(show, RETRY);
    return;
  }
  shown = true;
  const record = found;
  const tell = ({ open }: typeof Dialog): void => {
    // A race may have begun meanwhile.
    shown = mayShow();
    if (shown) open(record);
    else show();
  };
  // A host may have let go of an old build's dialog. The new build's page is there.
  import('./update-dialog.ts').then(tell, platform === 'web' ? reload : () => (shown = false));
}

function mayShow(): boolean {
  const table = globalThis.ZNK_MESA?.estado();
  if (isPaying() || (table?.fase === 'sala' && !table.erro)) return false;
  try {
    return globalThis.ZNK_PODE_ATUALIZAR?.(MENUS) ?? true;
  } catch {
    return true;
  }
}

/** The time makes it an address that no cache knows. */
export function reload(): void {
  const { pathname, search } = location;
  location.replace(`${pathname}${search ? `${search}&` : '?'}_u=${Date.now()}`);
}
