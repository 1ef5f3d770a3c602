// Facts and terms of paying, as screens read them.
import { RAKE_PCT } from '../content/modes.ts';
import { settings, solana } from './solana-config.ts';

export const CONFIG = {
  MINT: solana.MUZZO_TOKEN_MINT,
  DECIMALS: solana.MUZZO_DECIMALS,
  SYMBOL: solana.MUZZO_SYMBOL,
  TREASURY: solana.TREASURY,
  ENABLE_MAINNET_WAGERS: solana.ENABLE_MAINNET_WAGERS,
  /** True only where a server signs results and pays winners: a browser cannot pay itself. */
  PAYOUTS_LIVE: settings.payouts,
  RAKE_PCT,
  RPC: solana.RPC,
  /** The block explorer's origin. */
  EXPLORER: settings.explorer,
};

/** Setting: where a player without a wallet makes one. */
export const CRIAR_CARTEIRA = 'https://phantom.com/download';
