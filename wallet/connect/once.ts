// Connectors of wallets are asked for at most once; one that does not come leaves its wallet out and stops nothing.
import { settings } from '../solana-config.ts';

export function once(what: string, load: () => Promise<boolean>): () => Promise<boolean> {
  let loaded: Promise<boolean> | null = null;
  // What they bring knows the real chain alone.
  return () =>
    (loaded ??= (settings.testChain ? Promise.resolve(false) : load()).catch((error: Error) => {
      console.warn(`[wallets] ${what} unavailable:`, error.message);
      return false;
    }));
}
