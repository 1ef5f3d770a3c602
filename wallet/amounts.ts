// Pots and amounts. Base units are whole numbers; a token has 10^6 of them.
import { CONFIG } from './config.ts';

const TOKEN = 10 ** CONFIG.DECIMALS;
/** The largest amount that the chain can hold. */
export const LARGEST = 2n ** 64n - 1n;

export interface PotBreakdown {
  gross: number;
  rake: number;
  net: number;
  /** One amount for each paid place. */
  splits: number[];
  buyback: number;
}

/** The pot of a mode with so many paying players, in base units. */
export function pot(mode: { entry: number; payout: readonly number[] | null }, field: number): PotBreakdown {
  const gross = mode.entry * field;
  const rake = Math.round((gross * CONFIG.RAKE_PCT) / 100);
  const net = gross - rake;
  const splits = (mode.payout ?? [1]).map((share) => Math.round(net * share));
  return { gross, rake, net, splits, buyback: Math.round(rake / 2) };
}

/** A number in few characters: 1500 reads 1.5K. */
export function fmt(n: number): string {
  if (n >= 1e9) return `${(n / 1e9).toFixed(2)}B`;
  if (n >= 1e6) return `${(n / 1e6).toFixed(2)}M`;
  if (n >= 1e3) return `${(n / 1e3).toFixed(1)}K`;
  return String(Math.round(n));
}

/** An amount of base units in whole tokens. */
export function fmtRaw(raw: number | string | bigint): string {
  const value = Number(raw);
  return Number.isFinite(value) ? fmt(value / TOKEN) : String(raw);
}

/** An exact amount of base units from its digits; null for whatever else there is. BigInt alone would take "" and "0x10". */
export function readUnits(raw: string | number | bigint): bigint | null {
  const digits = String(raw);
  return /^\d{1,20}$/.test(digits) ? BigInt(digits) : null;
}

/** Base units in whole tokens, what is left over dropped: 1,000,000. Whatever is no amount reads 0. */
export const wholeTokens = (raw: string | number | bigint | null | undefined): string =>
  ((readUnits(raw ?? 0) ?? 0n) / BigInt(TOKEN)).toLocaleString('en-US');

/** Whole tokens in base units; null below zero. */
export function baseUnits(tokens: number): bigint | null {
  if (!(tokens >= 0 && tokens < 2 ** 64)) return null;
  const whole = Math.floor(tokens);
  return BigInt(whole) * BigInt(TOKEN) + BigInt(Math.round((tokens - whole) * TOKEN));
}

/** An exact amount as a wallet shows it: 12.5 */
export function tokensOf(units: bigint): string {
  const text = String(units).padStart(CONFIG.DECIMALS + 1, '0');
  const whole = BigInt(text.slice(0, -CONFIG.DECIMALS)).toLocaleString('en-US');
  return `${whole}.${text.slice(-CONFIG.DECIMALS)}`.replace(/\.?0+$/, '');
}
