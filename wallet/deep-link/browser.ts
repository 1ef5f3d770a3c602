// Whether this browser needs the link to Phantom's app, and which browser it is: Phantom answers in the phone's own one,
// which may be another.
import { ANDROID, temInjetada } from '../connect/device.ts';

/** An ordinary browser on Android, with no wallet in it, outside the game's own apps. */
export const ativo = (): boolean =>
  ANDROID && isSecureContext && !temInjetada() && !globalThis.ZNK_ANDROID?.() && !globalThis.zinkoWallet && !globalThis.ZNK_WALLET_PANEL;

interface Marks {
  duckduckgo?: unknown;
  brave?: unknown;
  userAgentData?: { brands?: readonly { brand: string }[] };
}

/** One letter, as the return page knows it; empty where there is no browser to come back to. */
export function navegador(): string {
  const { userAgent, duckduckgo, brave, userAgentData } = navigator as Navigator & Marks;
  const brands = (userAgentData?.brands ?? []).map(({ brand }) => brand).join('|');
  const rows: [letter: string, matches: unknown][] = [
    ['d', duckduckgo || /DuckDuckGo|Ddg\//i.test(userAgent) || /DuckDuckGo/i.test(brands)],
    ['s', userAgent.includes('SamsungBrowser')],
    ['e', userAgent.includes('EdgA/')],
    ['o', userAgent.includes('OPR/')],
    ['f', userAgent.includes('Firefox/')],
    ['b', brave],
    ['', userAgent.includes('; wv)') || brands.includes('Android WebView')],
    ['c', brands ? brands.includes('Google Chrome') : userAgent.includes('Chrome/')],
  ];
  return rows.find(([, matches]) => matches)?.[0] ?? '';
}
