// The one place where the chain's facts stand. Addresses come with the page, from whoever serves it: without them there
// is no server, no token and no wallet.
import { CHAIN } from '../protocol/chain.ts';
import { readSettings, SETTINGS_ID } from '../protocol/settings.ts';

/** The store build takes none, whoever serves it. */
const given = globalThis.ZNK_LOJA ? null : globalThis.document?.getElementById(SETTINGS_ID)?.textContent;
export const settings = readSettings(given, globalThis.location?.origin ?? '');
const { mint, treasury, rpc, launchSite, server } = settings;

export const solana = Object.freeze({
  NETWORK: CHAIN.NETWORK,
  GENESIS_HASH: CHAIN.GENESIS_HASH,
  MUZZO_TOKEN_MINT: mint,
  MUZZO_SYMBOL: CHAIN.SYMBOL,
  MUZZO_DECIMALS: CHAIN.DECIMALS,
  MUZZO_TOKEN_PROGRAM: CHAIN.TOKEN_2022,
  TOKEN_PROGRAM_LEGACY: CHAIN.TOKEN_LEGACY,
  TOKEN_PROGRAM_2022: CHAIN.TOKEN_2022,
  /** Every entry fee goes here; empty means that nobody can pay one. */
  TREASURY: treasury,
  RAKE_WALLET: treasury,
  ENABLE_MAINNET_WAGERS: settings.wagers,
  SPONSOR_USDT_MINT: CHAIN.USDT_MINT,
  SPONSOR_USDT_DECIMALS: CHAIN.USDT_DECIMALS,
  SPONSOR_USDT_PROGRAM: CHAIN.TOKEN_LEGACY,
  SPONSOR_TREASURY: treasury,
  /** Whole USDT for a period of SPONSOR_DAYS. */
  SPONSOR_PRICES: Object.freeze({ premium: 500, pro: 300, starter: 100 }),
  SPONSOR_DAYS: 30,
  RPC: rpc,
  BUY_URL: launchSite && `${launchSite}/coin/${mint}`,
  /** Base of every request to the game server; empty means that there is none. */
  SERVER: server,
});
export type SolanaConfig = typeof solana;

checkRpc(rpc);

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
