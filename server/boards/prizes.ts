// What the boards pay, in whole tokens.
import { CHAIN } from '../../protocol/chain.ts';

export const PRIZES = {
  /** Announced for the first three of the season. */
  global: [1_000_000, 1_000_000, 1_000_000],
  arcade: [100_000, 100_000, 100_000],
  /** To the week's champion. */
  style: 300_000,
  /** For each player who came by a link and raced for tokens. */
  referral: 10_000,
  /** To each of the month's three best affiliates. */
  affiliate: 250_000,
};

export const raw = (tokens: number): bigint => BigInt(tokens) * 10n ** BigInt(CHAIN.DECIMALS);
