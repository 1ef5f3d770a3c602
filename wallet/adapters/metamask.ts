// MetaMask's Solana account, which players may not know they have: the extension itself announces its Ethereum side alone.
import { once } from '../connect/once.ts';
import { sweep } from '../connect/registry.ts';

/** Milliseconds in which the extension says that it is there, and those that its client takes to register. */
const ANNOUNCES = 300;
const REGISTERS = 400;

/** Resolves to whether MetaMask may be there now. Without the extension its client would be a button that leads nowhere. */
export const loadMetaMask = once('MetaMask SDK', async () => {
  if (!(await isInstalled())) return false;
  const [{ getDefaultTransport, getMultichainClient }, { registerSolanaWalletStandard }, { default: { Buffer } }] = await Promise.all([
    import('@metamask/multichain-api-client'), import('@metamask/solana-wallet-standard'), import('buffer'),
  ]);
  // The client signs with Node's buffers and expects to find them.
  Object.assign(globalThis, { Buffer });
  await registerSolanaWalletStandard({ client: getMultichainClient({ transport: getDefaultTransport() }) });
  await new Promise((resolve) => setTimeout(resolve, REGISTERS));
  sweep();
  return true;
});

function isInstalled(): Promise<boolean> {
  return new Promise((resolve) => {
    const hear = (event: Event): void => {
      const { info } = Object((event as CustomEvent).detail) as { info?: { rdns?: unknown } };
      if (String(info?.rdns).startsWith('io.metamask')) resolve(true);
    };
    addEventListener('eip6963:announceProvider', hear, { signal: AbortSignal.timeout(ANNOUNCES) });
    dispatchEvent(new Event('eip6963:requestProvider'));
    setTimeout(resolve, ANNOUNCES, false);
  });
}
