// What a token is worth, as screens tell it.
import { beforeEach, expect, test, vi } from 'vitest';
import { tokensFor } from '../protocol/price.ts';

const SETTINGS = '{"server":"http://game.test"}';
let reply: () => Response;

async function freshPrice() {
  vi.resetModules();
  vi.stubGlobal('location', { origin: 'http://game.test', search: '' });
  vi.stubGlobal('document', { getElementById: () => ({ textContent: SETTINGS }) });
  vi.stubGlobal('fetch', vi.fn(async () => reply()));
  return (await import('../wallet/economy/preco.ts')).preco;
}
const tells = (body: unknown, status = 200) => (): Response => new Response(JSON.stringify(body), { status });

beforeEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  [0.002, 5_000_000_000, '≈ 10.00 USDT'],
  ['0.0025', 1_000_000, '≈ 0.0025 USDT'],
  [1234.5, 1_000_000, '≈ 1,235 USDT'],
  [999.996, 1_000_000, '≈ 1000.00 USDT'],
  [0.9999, 1_000_000, '≈ 1.000 USDT'],
  [0.0123, 1_000_000, '≈ 0.012 USDT'],
  [0.000000123, 1_000_000, '≈ 1.2e-7 USDT'],
  [0.002, 0, ''],
  [0.002, 'nothing', ''],
  [0, 1_000_000, ''],
])('at %s USDT for a token %s base units read "%s"', async (usdt, raw, text) => {
  const preco = await freshPrice();
  reply = tells({ usdt });
  await Promise.all([preco.carregar(), preco.carregar()]);
  expect(preco.usdt(raw)).toBe(text);
  expect(preco.entre(raw)).toBe(text && ` (${text})`);
  expect(fetch).toHaveBeenCalledTimes(1);
});

test('a refusal ends a price at once, a lost line after ten minutes', async () => {
  const preco = await freshPrice();
  const price = { known: tells({ usdt: 2 }), refused: tells({ error: 'SERVER_ERROR' }, 503), odd: tells({ usdt: -2 }), none: tells({ usdt: null }) };
  const after = async (next: () => Response): Promise<number> => {
    reply = next;
    await preco.carregar();
    return preco.cada();
  };
  expect([await after(price.known), await after(price.odd), await after(price.none)]).toEqual([2, 2, 0]);
  expect([await after(price.known), await after(price.refused)]).toEqual([2, 0]);
  await after(price.known);
  vi.useFakeTimers();
  const lost = (): Response => {
    throw new TypeError('no line');
  };
  expect(await after(lost)).toBe(2);
  vi.setSystemTime(Date.now() + 10 * 60_000);
  expect(preco.cada()).toBe(0);
});

test.each([
  [300, 0.0012, 250_000],
  [100, 0.3, 334],
  [30, 0.1, 300],
  [500, 1.2e-9, 416_666_666_667],
  [6, 2, 3],
  [100, 1500, 1],
])('%i USDT at %d for a token are %i tokens', (usdt, rate, tokens) => {
  expect(tokensFor(usdt, rate)).toBe(tokens);
});
