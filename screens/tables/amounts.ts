// Stakes as tables show and read them. Between the page and the wallet they are never numbers.
import { CONFIG } from '../../wallet/config.ts';

const TOKEN = 10n ** BigInt(CONFIG.DECIMALS);

/** Whole tokens in few characters: 12.5k, 1.25M. What is just short of a million reads 1000k. */
export function shortTokens(tokens: number): string {
  const cut = (value: number, digits: number): string => value.toFixed(digits).replace(/\.?0+$/, '');
  if (tokens >= 1e6) return `${cut(tokens / 1e6, 2)}M`;
  return tokens >= 1e3 ? `${cut(tokens / 1e3, 1)}k` : String(tokens);
}

/** The same of base units. */
export function fmt(raw: bigint | string | number): string {
  const tokens = Number(raw) / Number(TOKEN);
  return Number.isFinite(tokens) ? shortTokens(tokens) : String(raw);
}

export const digitsOf = (typed: string): string => typed.replace(/\D/g, '');

/** What is typed in whole tokens, exactly, in base units. */
export const paraRaw = (typed: string): bigint => BigInt(digitsOf(typed) || 0) * TOKEN;

export const paraTokens = (raw: bigint): bigint => raw / TOKEN;

/** How many times the base an offer is. */
export function multiple(offer: bigint, base: bigint): string {
  return base === 0n ? '0x' : `${Math.round((Number(offer) / Number(base)) * 10) / 10}x`;
}
