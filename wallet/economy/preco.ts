// What a token is worth, for information only: everything is charged and paid in tokens. Without a fresh price nobody is told one.
import { RequestError } from '../../ui/request.ts';
import { CONFIG } from '../config.ts';
import { solana } from '../solana-config.ts';

/** Milliseconds: until the server is asked again, and for which a price counts. */
const AGAIN = 60_000;
const STALE = 10 * 60_000;

/** USDT for a whole token, and when that was told by the page's clock. */
const known = { usdt: null as number | null, em: 0 };
let asking: Promise<object | null> | null = null;

/** However many ask at once, the server is asked once. */
const carregar = (): Promise<object | null> => (solana.SERVER ? (asking ??= read().finally(() => (asking = null))) : Promise.resolve(null));

async function read(): Promise<object | null> {
  try {
    const { readPrice } = await import('./price-call.ts');
    const reply = await readPrice();
    const usdt = Number(reply.usdt);
    if (!reply.usdt) known.usdt = null;
    else if (usdt > 0) Object.assign(known, { usdt, em: Date.now() });
    return reply;
  } catch (error) {
    // A server that says no knows no price. One that says nothing may have lost its line: the last price stays for a while.
    if (error instanceof RequestError && (error.status >= 300 || error.code === 'BAD_REPLY')) known.usdt = null;
    return null;
  }
}

const cada = (): number => (Date.now() - known.em < STALE ? (known.usdt ?? 0) : 0);
const valor = (raw: number | string): number => (Number(raw) / 10 ** CONFIG.DECIMALS) * cada();

function usdt(raw: number | string): string {
  const value = valor(raw);
  return value > 0 ? `≈ ${amount(value)} USDT` : '';
}

/** Stands right after an amount of tokens. */
function entre(raw: number | string): string {
  const text = usdt(raw);
  return text && ` (${text})`;
}

/** The smaller, the more decimals. */
function amount(value: number): string {
  const rounded = (decimals: number): string => (Math.round(value * 10 ** decimals) / 10 ** decimals).toFixed(decimals);
  if (value >= 1000) return Math.round(value).toLocaleString('en-US');
  if (value >= 1) return rounded(2);
  return value >= 0.01 ? rounded(3) : String(Number(value.toPrecision(2)));
}

/** Keeps the price fresh as long as the page lives. */
export function followPrice(): Promise<unknown> {
  setInterval(carregar, AGAIN);
  return carregar();
}

export const preco = { carregar, cada, valor, usdt, entre };
export type Price = typeof preco;
