// What boards cost, in USDT and in whole tokens, and how it is written.
import { i18n } from '../../i18n/i18n.ts';
import { LANGUAGES } from '../../i18n/languages.ts';
import type { Category } from '../../protocol/board-catalogue.ts';
import { tokensFor } from '../../protocol/price.ts';
import { CONFIG } from '../../wallet/config.ts';
import { S, type Currency, type Days } from './state.ts';

/** Whole USDT. */
export const precoDe = (category: Category, days: Days = S.dias): number => S.duracoes?.[days]?.[category] ?? S.precos?.[category] ?? 0;

/** USDT for a token; 0 while nobody knows. */
export const cot = (): number => Math.max(0, S.muzzo?.usdtPorMuzzo ?? 0);

/** Whole tokens: each board is rounded up by itself. */
export const muzzoDe = (usdt: number): number => (cot() ? tokensFor(usdt, cot()) : 0);

export const valorSlot = (category: Category, currency: Currency = S.moeda): number =>
  currency === 'MUZZO' ? muzzoDe(precoDe(category)) : precoDe(category);

const sum = (currency: Currency): number => S.carrinho.reduce((total, { categoria }) => total + valorSlot(categoria, currency), 0);
export const total = (): number => sum('USDT');
export const totalMuzzo = (): number => sum('MUZZO');
export const totalMoeda = (): number => sum(S.moeda);

export const fmtN = (n: number): string => n.toLocaleString(LANGUAGES[i18n.idioma()].tag);

/** In few characters: 12.3K, 2.5M */
export function fmtC(n: number): string {
  if (n >= 1e6) return `${Number((n / 1e6).toFixed(2))}M`;
  return n >= 1e4 ? `${Number((n / 1e3).toFixed(1))}K` : fmtN(n);
}

export const fmtVal = (n: number, currency: Currency = S.moeda): string => (currency === 'MUZZO' ? `${fmtN(n)} ${CONFIG.SYMBOL}` : `${n} USDT`);

/** Small rates need more digits. */
export function fmtCot(rate = cot()): string {
  const digits = rate.toFixed(rate >= 0.01 ? 4 : 9).replace(/\.?0+$/, '');
  return `1 ${CONFIG.SYMBOL} = ${digits} USDT`;
}
