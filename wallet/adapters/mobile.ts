// Wallet apps on the same phone, through the Mobile Wallet Adapter: the app opens to approve, then the game goes on.
import { ANDROID, NAV_WEBVIEW, temInjetada, USER_AGENT } from '../connect/device.ts';
import { once } from '../connect/once.ts';
import { sweep } from '../connect/registry.ts';
import { CHAIN } from './standard.ts';

/** Under this name the connector registers. */
export const MWA_NOME = 'Mobile Wallet Adapter';
const REGISTERS = 150;

export const loadMwa = once('Mobile Wallet Adapter', async () => {
  if (!ANDROID || temInjetada() || !isSecureContext) return false;
  const connector = await import('@solana-mobile/wallet-standard-mobile');
  asPlainBrowser(() =>
    connector.registerMwa({
      appIdentity: { name: 'Zinko Virez Oviv', uri: location.origin, icon: 'apple-touch-icon.png' },
      authorizationCache: connector.createDefaultAuthorizationCache(),
      chains: [CHAIN],
      chainSelector: connector.createDefaultChainSelector(),
      onWalletNotFound: connector.createDefaultWalletNotFoundHandler(),
    }),
  );
  await new Promise((resolve) => setTimeout(resolve, REGISTERS));
  sweep();
  return true;
});

/** The connector refuses whatever calls itself a web view, although some of those are browsers where it works. */
function asPlainBrowser(register: () => void): void {
  if (!NAV_WEBVIEW) return register();
  try {
    const plain = USER_AGENT.replace(/ Version\/[\d.]+/, '');
    Object.defineProperty(navigator, 'userAgent', { configurable: true, get: () => plain });
  } catch {
    // Then it decides by the browser's own text.
  }
  try {
    register();
  } finally {
    delete (navigator as { userAgent?: string }).userAgent;
  }
}
