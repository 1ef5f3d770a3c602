// Ways from a phone's browser into a wallet's own one, where the wallet is at hand, and from there into Chrome.
import { ANDROID } from './device.ts';

interface App {
  /** In front of this game's address. */
  browse: string;
  package: string;
}

/** Setting: the hosts of Phantom's links, as its maker publishes them; each opens the app. */
export const PHANTOM = { links: 'https://phantom.app/ul/', others: 'https://phantom.com/ul/', package: 'app.phantom' };
/** Each wallet's universal links, as its maker publishes them. */
const APPS: Record<string, App | undefined> = {
  Phantom: { browse: `${PHANTOM.links}browse/`, package: PHANTOM.package },
  Solflare: { browse: 'https://solflare.com/ul/v1/browse/', package: 'com.solflare.mobile' },
};
const CHROME = { package: 'com.android.chrome', store: 'https://play.google.com/store/apps/details?id=com.android.chrome' };
/** Milliseconds until a browser that took no notice of an app's address gets the plain one. */
const IGNORED = 2200;

/** The address that opens this game inside the wallet's app; it then connects by itself. */
export function linkAbrirNoApp(name: string): string | null {
  const app = APPS[name];
  if (!app) return null;
  const game = new URL(location.href);
  game.searchParams.set('wc', name);
  game.hash = '';
  return `${app.browse}${encodeURIComponent(game.href)}?ref=${encodeURIComponent(location.origin)}`;
}

/** Must run from a tap. */
export function abrirNoApp(name: string): void {
  const link = linkAbrirNoApp(name);
  if (!link) return;
  if (!ANDROID) return location.assign(link);

  let left = false;
  const watch = new AbortController();
  const leave = (): void => void (left = true);
  const hidden = (): void => void (left ||= document.hidden);
  document.addEventListener('visibilitychange', hidden, watch);
  addEventListener('pagehide', leave, watch);
  addEventListener('blur', leave, watch);
  location.assign(intent(link, APPS[name]!.package, link));
  setTimeout(() => {
    watch.abort();
    if (!left && !document.hidden) location.assign(link);
  }, IGNORED);
}

/** Must run from a tap. */
export function continuarNoChrome(): void {
  const { origin, pathname, search } = location;
  location.assign(intent(`${origin}${pathname}${search}`, CHROME.package, CHROME.store));
}

/** An address that Android hands to an app, or to the browser where the app is missing. */
function intent(address: string, app: string, otherwise: string): string {
  const [scheme, rest] = address.split('://');
  return `intent://${rest}#Intent;scheme=${scheme};package=${app};S.browser_fallback_url=${encodeURIComponent(otherwise)};end`;
}
