// The one place where the chain's facts stand. Addresses come with the page, from whoever serves it: without them there
// is no server, no token and no wallet.
import { readSettings, SETTINGS_ID } from '../protocol/settings.ts';
import { solanaConfig } from '../protocol/solana.ts';

/** The store build takes none, whoever serves it. */
const given = globalThis.ZNK_LOJA ? null : globalThis.document?.getElementById(SETTINGS_ID)?.textContent;
export const settings = readSettings(given, globalThis.location?.origin ?? '');

export const solana = solanaConfig(settings);
export type SolanaConfig = typeof solana;

checkRpc(solana.RPC);

/** An endpoint under a path may answer every call with an empty list: balances then read as empty, without any error. */
function checkRpc(address: string): void {
  if (!address) return;
  let url: URL;
  try {
    url = new URL(address);
  } catch {
    console.error('[ZNK] RPC nao e uma URL valida.');
    return;
  }
  if (url.pathname === '' || url.pathname === '/') return;
  console.error(
    `[ZNK] RPC com caminho '${url.pathname}' — um endpoint JSON-RPC fica na raiz. No painel da Helius use ` +
      `'RPC URLs -> RPC URL', nao 'Enhanced APIs'. Esperado: https://${url.host}/?api-key=...`,
  );
}
