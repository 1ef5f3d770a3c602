// Pots and amounts. Base units are whole numbers; a token has 10^6 of them.
import { CONFIG } from './config.ts';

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
export function fmtRaw(raw: number | string): string {
  const value = Number(raw);
  return Number.isFinite(value) ? fmt(value / 10 ** CONFIG.DECIMALS) : String(raw);
}
