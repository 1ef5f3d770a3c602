// Connectors of wallets are asked for at most once; one that does not come leaves its wallet out and stops nothing.

export function once(what: string, load: () => Promise<boolean>): () => Promise<boolean> {
  let loaded: Promise<boolean> | null = null;
  return () =>
    (loaded ??= load().catch((error: Error) => {
      console.warn(`[wallets] ${what} unavailable:`, error.message);
      return false;
    }));
}
