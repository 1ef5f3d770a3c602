// Facts and terms of paying, as screens read them.
import { solana } from './solana-config.ts';

/** Setting: the block explorer's origin. */
const EXPLORER = '';
const PUBLIC_RPC = '';

export const CONFIG = {
  MINT: solana.MUZZO_TOKEN_MINT,
  DECIMALS: solana.MUZZO_DECIMALS,
  SYMBOL: solana.MUZZO_SYMBOL,
  TREASURY: solana.TREASURY,
  ENABLE_MAINNET_WAGERS: solana.ENABLE_MAINNET_WAGERS,
  /** True only once a server signs results and pays winners: a browser cannot pay itself. */
  PAYOUTS_LIVE: false,
  /** The house's share of a pot, in percent. */
  RAKE_PCT: 5,
  RPC: solana.RPC || PUBLIC_RPC,
  EXPLORER,
};
