// Base58 as wallets write it.
import { getBase58Decoder } from '@solana/kit';

/** Bytes as base58 text; no bytes at all read "1". */
export const b58 = (bytes: Uint8Array): string => getBase58Decoder().decode(bytes) || '1';

export const isSolanaAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(address);
