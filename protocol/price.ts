// What a token is worth, and how many of them a price comes to.
import * as v from 'valibot';
import { call } from './call.ts';

/** USDT for one whole token; null while nobody knows. */
export const readPrice = call({
  method: 'GET',
  path: '/api/token/preco',
  session: 'none',
  refusal: 'detail',
  sends: v.object({}),
  replies: v.object({ usdt: v.nullable(v.union([v.number(), v.string()])) }),
});

/**
 * Whole tokens for whole USDT, rounded up, at least one. Exact by the digits of the rate: 300 / 0.0012 is a hair more than
 * 250,000 for a machine, and would cost one token more.
 */
export function tokensFor(usdt: number, rate: number): number {
  const [digits = '', exponent = ''] = rate.toExponential().split('e');
  const [whole = '', fraction = ''] = digits.split('.');
  const shift = Number(exponent) - fraction.length;
  const tens = (power: number): bigint => BigInt(`1${'0'.repeat(Math.max(0, power))}`);
  const price = BigInt(usdt) * tens(-shift);
  const token = BigInt(whole + fraction) * tens(shift);
  return Math.max(1, Number((price + token - 1n) / token));
}
