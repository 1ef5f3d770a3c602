// MetaMask's own client: it registers the wallet whose Solana account players may not know they have.
import { once } from '../connect/once.ts';
import { sweep } from '../connect/registry.ts';

/** Milliseconds that the client takes to register after it stands. */
const REGISTERS = 400;

/** Resolves to whether MetaMask may be there now. */
export const loadMetaMask = once('MetaMask SDK', async () => {
  const { createSolanaClient } = await import('@metamask/connect-solana');
  const client = await createSolanaClient({
    dapp: { name: 'Muzzo Cat · Zinko Virez Oviv', url: location.origin },
    analytics: { enabled: false },
    // By itself it would wait for a second.
    skipAutoRegister: true,
  });
  await client.registerWallet();
  await new Promise((resolve) => setTimeout(resolve, REGISTERS));
  sweep();
  return true;
});
