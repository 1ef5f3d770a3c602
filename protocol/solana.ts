// The chain as pages and game servers know it: its facts, and the addresses that whoever serves the game has set.
import { CHAIN } from './chain.ts';
import type { Settings } from './settings.ts';

export const solanaConfig = ({ mint, treasury, rpc, launchSite, server, wagers }: Settings) =>
  Object.freeze({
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
    ENABLE_MAINNET_WAGERS: wagers,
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
