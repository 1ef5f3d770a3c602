// The one place where the chain's facts stand. Empty texts are settings that this build does not carry.

const LOCAL_HOSTS = ['localhost', '127.0.0.1'];
const LOCAL_SERVER = 'http://localhost:8787';
/** Settings: the game server, the token, the treasury, the endpoint with its access key, the launch site. */
const GAME_SERVER = '';
const MINT = '';
const TREASURY = '';
const RPC = '';
const LAUNCH_SITE = '';

const TOKEN_2022 = 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb';
const TOKEN_LEGACY = 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA';

export const solana = Object.freeze({
  NETWORK: 'mainnet-beta',
  GENESIS_HASH: '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d',
  MUZZO_TOKEN_MINT: MINT,
  MUZZO_SYMBOL: '$MUZZO',
  MUZZO_DECIMALS: 6,
  MUZZO_TOKEN_PROGRAM: TOKEN_2022,
  TOKEN_PROGRAM_LEGACY: TOKEN_LEGACY,
  TOKEN_PROGRAM_2022: TOKEN_2022,
  /** Every entry fee goes here; empty means that nobody can pay one. */
  TREASURY,
  RAKE_WALLET: TREASURY,
  ENABLE_MAINNET_WAGERS: false,
  SPONSOR_USDT_MINT: 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB',
  SPONSOR_USDT_DECIMALS: 6,
  SPONSOR_USDT_PROGRAM: TOKEN_LEGACY,
  SPONSOR_TREASURY: TREASURY,
  /** Whole USDT for a period of SPONSOR_DAYS. */
  SPONSOR_PRICES: Object.freeze({ premium: 500, pro: 300, starter: 100 }),
  SPONSOR_DAYS: 30,
  RPC,
  BUY_URL: LAUNCH_SITE && `${LAUNCH_SITE}/coin/${MINT}`,
  /** Base of every request to the game server; empty means that there is none. */
  SERVER: serverFor(globalThis.location?.hostname),
});
export type SolanaConfig = typeof solana;

checkRpc(RPC);

function serverFor(host: string | undefined): string {
  return LOCAL_HOSTS.includes(host ?? '') ? LOCAL_SERVER : GAME_SERVER;
}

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
