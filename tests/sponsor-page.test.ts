// What sponsors' art does to a race, and the sums of the page that sells the boards.
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { CHAIN } from '../protocol/chain.ts';
import type { SponsorHold } from '../protocol/sponsors.ts';

const SERVER = 'https://game.test';

/** A module as a page at this address gets it. */
async function onPage<Module>(address: string, load: () => Promise<Module>): Promise<Module> {
  // Modules keep their state and may read the address while they load. So the old ones are
  // forgotten and the globals replaced before load() imports anything.
  vi.resetModules();
  vi.stubGlobal('location', new URL(address));
  vi.stubGlobal('document', { getElementById: () => ({ textContent: JSON.stringify({ server: SERVER }) }) });
  return load();
}
const client = async (query = '') => (await onPage(`${SERVER}/${query}`, () => import('../scenery/boards/patrocinio.ts'))).patrocinio;

// The clock is faked so that tests can move Date.now() by hand. The returned function runs after
// each test and gives the real one back.
beforeEach(() => {
  vi.unstubAllGlobals();
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const ART = '/api/patrocinio/arte/one';
/**
 * Of the four boards just 7 is fit to be shown. Put behind the server's address, the art of 8
 * would name another host, that of 9 climbs out of the art's folder, and 10 has none.
 */
const manifest = (ate = 0) => ({ versao: 1, pistas: { seoul: { 7: { arte: ART, ate }, 8: { arte: '.evil.test/x' }, 9: { arte: '/api/patrocinio/arte/../../x' }, 10: {} } } });

test('boards show what is paid for, also while the server is away, until its days are over', async () => {
  const ask = vi.fn(async () => Response.json(manifest(Date.now() + 100_000)));
  vi.stubGlobal('fetch', ask);
  const patro = await client();
  // The first question finds nothing yet but sends the request; estado.voando is its promise.
  // Questions after that are answered from the list that came.
  expect(patro.para('seoul')).toBeNull();
  await patro.estado.voando;
  expect(patro.para('seoul')).toEqual({ 7: { arte: SERVER + ART, px: null, ate: expect.any(Number) } });
  expect(patro.para('tokyo')).toBeNull();
  expect(ask).toHaveBeenCalledTimes(1);

  ask.mockRejectedValue(new TypeError('offline'));
  // A minute later the list is old enough to be asked for again, yet the old one is shown
  // meanwhile. That request fails, and the next question does not send another at once.
  vi.advanceTimersByTime(60_001);
  expect(patro.para('seoul')).not.toBeNull();
  await patro.estado.voando;
  patro.para('seoul');
  expect(ask).toHaveBeenCalledTimes(2);
  // Now 100,001 ms have passed, one more than the board was paid for. The stored list ends it
  // without any word from the server.
  vi.advanceTimersByTime(40_000);
  expect(patro.para('seoul')).toBeNull();
});

// The number at the end of the link picks the board: los-angeles-07 is board 7 of los-angeles. Art
// from another host or from outside the art's folder leaves the board in preview without a
// picture, and a link without a number previews nothing.
test.each([
  ['los-angeles-07', SERVER + ART, { 7: { arte: SERVER + ART, previa: true } }],
  ['los-angeles-07', `https://other.test${ART}`, { 7: { arte: null, previa: true } }],
  ['los-angeles-07', `${SERVER}/api/patrocinio/arte/../../../logo.png`, { 7: { arte: null, previa: true } }],
  ['los-angeles', SERVER + ART, null],
])('a link to %s with the art %s', async (patro, arte, shown) => {
  // No list arrives, so whatever is shown comes from the link.
  vi.stubGlobal('fetch', async () => Response.error());
  const { para } = await client(`?patro=${patro}&arte=${encodeURIComponent(arte)}`);
  if (shown) expect(para('los-angeles')).toMatchObject(shown);
  else expect(para('los-angeles')).toBeNull();
  expect(para('seoul')).toBeNull();
});

const page = async (query = '', stored: Record<string, string> = {}) => {
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored[key] ?? null });
  // All three modules are imported after one reset, so they share the same S; a reset between them
  // would give each its own.
  return onPage(`${SERVER}/${query}`, async () => ({
    ...(await import('../screens/sponsors/state.ts')),
    ...(await import('../screens/sponsors/prices.ts')),
    ...(await import('../screens/sponsors/language.ts')),
  }));
};

test('boards cost whole tokens, each by itself', async () => {
  const { S, precoDe, total, totalMuzzo, valorSlot, fmtC, fmtCot } = await page();
  const board = { categoria: 'starter' } as (typeof S.carrinho)[number];
  Object.assign(S, { precos: { premium: 500, pro: 300, starter: 100 }, muzzo: { usdtPorMuzzo: 0.3 }, carrinho: [board, board] });
  // Each board is rounded up by itself: 100 / 0.3 = 333.3 becomes 334, and two make 668. Rounding
  // the sum would give 667.
  expect([precoDe('starter', 1), total(), totalMuzzo()]).toEqual([100, 200, 668]);
  S.muzzo = { usdtPorMuzzo: 1000 };
  expect(valorSlot('starter', 'MUZZO')).toBe(1);
  S.muzzo = null;
  // Without a rate there is no price in tokens, and 0 stands for that.
  expect(valorSlot('starter', 'MUZZO')).toBe(0);
  expect([2_500_000, 3_000_000, 12_345, 12_000, 9_999].map(fmtC)).toEqual(['2.5M', '3M', '12.3K', '12K', '9,999']);
  expect([0.000123, 0.05, 2].map(fmtCot)).toEqual(['1 $MUZZO = 0.000123 USDT', '1 $MUZZO = 0.05 USDT', '1 $MUZZO = 2 USDT']);
});

// The order of precedence: the address, the page's own stored choice, the other stored one, the
// time zone, then English. An unknown code such as xx is passed over, not taken as an answer.
test.each([
  ['?jogo=1&lang=ru', { 'znk.patro.lang': 'ko', kq_lang_v2: 'es' }, 'Asia/Seoul', 'ru'],
  ['?lang=xx', { 'znk.patro.lang': 'ko', kq_lang_v2: 'es' }, 'Europe/Lisbon', 'ko'],
  ['', { 'znk.patro.lang': 'xx', kq_lang_v2: 'es' }, 'Europe/Lisbon', 'es'],
  ['', {}, 'America/Sao_Paulo', 'pt'],
  ['', {}, 'Europe/Berlin', 'en'],
])('at "%s" with %j in %s the page speaks %s', async (query, stored, timeZone, language) => {
  expect((await page(query, stored)).wantedLanguage(query, timeZone)).toBe(language);
});

describe('before the wallet is asked', () => {
  const [MINT, TREASURY] = ['Muzzo11111111111111111111111111111111111111', 'JCVed2Vq2XJ1Kc9CxhXyVxuHgHyMBCJ5NRGyfhZ52uvy'];
  const coin = {
    USDT: { mint: CHAIN.USDT_MINT, programa: CHAIN.TOKEN_LEGACY },
    MUZZO: { mint: MINT, programa: CHAIN.TOKEN_2022 },
  };
  // A payment group that agrees with itself, in units of a millionth. `spoil` overwrites fields of
  // the payment, while `parts` is added just to the single order in it, so that the orders no
  // longer add up to the payment.
  const held = (token: 'MUZZO' | 'USDT', amount: number, spoil = {}, parts = 0n): SponsorHold => {
    const share = { valorToken: amount, valorUsdt: amount, valorRaw: BigInt(amount) * 1_000_000n };
    const pagamento = { token, ...share, ...coin[token], cotacao: 1, destino: TREASURY, decimais: 6, rede: 'test', ...spoil };
    return { pagamento, pedidos: [{ pagamento: { ...share, valorRaw: share.valorRaw + parts } }] } as unknown as SponsorHold;
  };

  // MUZZO may differ from the amount seen by 3 % either way: of 1000, 970 and 1030 pass, 969 and
  // 1031 do not. USDT must match exactly, down to one raw unit, and so must the sum of the orders.
  // Zero is refused even where zero was seen.
  test.each([
    ['no', held('MUZZO', 1030), 1000],
    ['TOTAL', held('MUZZO', 1031), 1000],
    ['no', held('MUZZO', 970), 1000],
    ['TOTAL', held('MUZZO', 969), 1000],
    ['TOTAL', held('MUZZO', 0), 0],
    ['no', held('USDT', 600), 600],
    ['TOTAL', held('USDT', 601), 600],
    ['TOTAL', held('USDT', 600, { valorRaw: 600_000_001n }), 600],
    ['TOTAL', held('USDT', 600, {}, 1n), 600],
    ['TOKEN', held('USDT', 600, { programa: CHAIN.TOKEN_2022 }), 600],
    ['TOKEN', held('USDT', 600, { decimais: 9 }), 600],
    ['DESTINATION', held('USDT', 600, { destino: TREASURY.replace('J', 'K') }), 600],
  ])('%s mismatch', async (what, grupo, seen) => {
    // These checks need the mint and the treasury in the page's settings, which onPage does not
    // put there.
    const document = { getElementById: () => ({ textContent: JSON.stringify({ server: SERVER, mint: MINT, treasury: TREASURY }) }) };
    vi.resetModules();
    vi.stubGlobal('location', new URL(SERVER));
    vi.stubGlobal('document', document);
    const { conferir } = await import('../screens/sponsors/payment.ts');
    if (what !== 'no') expect(() => conferir(grupo, seen)).toThrow(`${what} MISMATCH — nothing was sent.`);
    else expect(conferir(grupo, seen).mint).toBe(grupo.pagamento.mint);
  });
});

test('a picture covers its board in its own shape; the pointer finds boards within reach', async () => {
  const { cover } = await import('../screens/sponsors/framing.ts');
  // The larger of the two scales wins: 1024 / 800 = 1.28 makes the picture 1024 × 768, and half of
  // the surplus height, (256 − 768) / 2 = −256, goes above the board.
  expect(cover([1024, 256], [800, 600])).toEqual([0, -256, 1024, 768]);
  expect(cover([400, 200], [1000, 100])).toEqual([-800, 0, 2000, 200]);
  const { fitMap, nearestBoard } = await import('../screens/sponsors/map.ts');
  const fit = fitMap([{ x: 0, z: 0 }, { x: 500, z: 100 }], 612, 400);
  // 500 m at scale 1 leave 56 of the 612 pixels on each side, and the depth of 100 m is centred in
  // 400: (400 − 100) / 2 = 150.
  expect(fit).toEqual({ k: 1, ox: 56, oz: 150 });
  const boards = [10, 40].map((cx) => ({ mundo: { cx, cz: 0 } })) as unknown as Parameters<typeof nearestBoard>[0];
  // On the map the boards lie at 56 + 10 = 66 and 56 + 40 = 96. A pointer 21 pixels away still
  // finds one and 22 is too far; between the two the nearer wins.
  expect(nearestBoard(boards, fit, 66 - 21, 150)).toBe(boards[0]);
  expect(nearestBoard(boards, fit, 66 - 22, 150)).toBeNull();
  expect(nearestBoard(boards, fit, 66 + 14, 150)).toBe(boards[0]);
  expect(nearestBoard(boards, fit, 66 + 16, 150)).toBe(boards[1]);
});
