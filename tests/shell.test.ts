// What the game page works out by itself: seeds, pay, prices, open cities, credits.
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { Vehicle } from '../sim/vehicle.ts';

/**
 * What the page keeps on the device, held here so that a test can fill it before a module loads
 * and look into it afterwards.
 */
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
  removeItem: (key: string) => stored.delete(key),
});

// A module is evaluated once and then cached, so without the reset a second import would return
// the profile built from the previous test's storage. This is also why the tests import inside
// their bodies, after filling `stored`.
beforeEach(() => {
  stored.clear();
  vi.resetModules();
  vi.useRealTimers();
});

test('odd stored points and levels count as none', async () => {
  // JSON.parse reads 1e999 as Infinity, which must count as no points, just like an object in
  // place of a number. A numeric string such as "3" still counts.
  stored.set('znk2_profile', '{"champ":{"muzzo":{},"luna":"3","mev":1e999},"rankPts":[{}],"lojaUpg":{"muzzo":7,"luna":{"engine":"2"}}}');
  const { profile } = await import('../race/profile.ts');
  const none = { engine: 0, tires: 0, armor: 0, nitro: 0 };
  expect(profile).toMatchObject({
    champ: { muzzo: 0, luna: 3, mev: 0 }, rankPts: 0, lojaUpg: { muzzo: none, luna: { ...none, engine: 2 } },
  });
});

test('a race started at a known moment has a known seed', async () => {
  const { clockSeed } = await import('../race/seed.ts');
  expect(clockSeed(1_764_000_000_000, 'sao-paulo')).toBe(962_899_769);
});

describe('the stored profile', () => {
  // Each row gives the stored text and what must come of it; undefined leaves the key absent. A
  // stored cash of 0 is kept and not taken for a missing 900, while an unknown driver falls back
  // to muzzo. Los Angeles is open even when the stored list does not name it.
  test.each([
    ['nothing', undefined, { driver: 'muzzo', cash: 900, open: ['los-angeles'] }],
    ['no JSON', '{oops', { driver: 'muzzo', cash: 900, open: ['los-angeles'] }],
    ['a broken record', '{"driver":"nobody","cash":0,"progresso":7}', { driver: 'muzzo', cash: 0, open: ['los-angeles'] }],
    [
      'unknown cities',
      '{"driver":"luna","progresso":{"convidado":["atlantis","tokyo"]}}',
      { driver: 'luna', cash: 900, open: ['los-angeles', 'tokyo'] },
    ],
  ])('with %s', async (_, text, { driver, cash, open }) => {
    if (text !== undefined) stored.set('znk2_profile', text);
    const { profile, liberadas, furthestCity } = await import('../race/profile.ts');
    expect(profile).toMatchObject({ driver, cash });
    expect(liberadas()).toEqual(open);
    expect(furthestCity()).toBe(open.at(-1));
  });
});

test.each([
  [{ pos: 4, wipeouts: 1 }, 25],
  [{ pos: 6, wipeouts: 1 }, 6],
  [{ pos: 1, takedowns: 2, driftTime: 14.6, lapsLed: 2 }, 195],
])('a race of %o pays %i rank points on a track of difficulty 2', async (result, total) => {
  const { computePay } = await import('../race/pay.ts');
  // The row is spread over zeros, so it names only what differs from an uneventful race.
  const car = { takedowns: 0, driftTime: 0, lapsLed: 0, wipeouts: 0, ...result } as Vehicle;
  expect(computePay(car, { difficulty: 2 }).total).toBe(total);
});

describe('upgrades', () => {
  const hour = 3_600_000;

  test('bought levels count for their time and are never charged again', async () => {
    vi.useFakeTimers();
    const { upgCustoAberto, upgEscolha, upgPagos, upgRelogio, upgResta } = await import('../race/upgrades.ts');
    // `lidoEm` must be read after the fake clock is set, since the time left is counted from it.
    // An empty storage makes muzzo the driver, so his entry is the one that counts.
    const muzzo = { engine: 2, tires: 0, armor: 0, nitro: 0, restaMs: hour, lidoEm: Date.now() };
    vi.stubGlobal('ZNK_GARAGEM', { muzzo, luna: { ...muzzo, restaMs: undefined } });
    Object.assign(upgEscolha(), { engine: 3, nitro: 1 });
    // Engine 3 over a paid 2 and nitro 1 over 0 leave two levels open, at 250,000,000 each.
    expect(upgCustoAberto()).toBe(500_000_000);

    vi.advanceTimersByTime(hour / 6);
    expect(upgRelogio(upgResta())).toBe('50min');
    expect(upgPagos().engine).toBe(2);

    // Seventy minutes have now passed of the sixty bought, so the paid engine levels are gone and
    // all four chosen levels cost again: twice the first sum.
    vi.advanceTimersByTime(hour);
    expect(upgPagos().engine).toBe(0);
    expect(upgCustoAberto()).toBe(1_000_000_000);
  });

  test('an answer that comes late leaves alone what was chosen meanwhile', async () => {
    const { followPaid, upgEscolha } = await import('../race/upgrades.ts');
    // The spread makes a copy; without it the next assignment would change `before` too, and no
    // choice would look newer than the question.
    const before = { ...Object.assign(upgEscolha(), { tires: 4, armor: 1 }) };
    Object.assign(upgEscolha(), { engine: 3, armor: 2 });
    vi.stubGlobal('ZNK_GARAGEM', { muzzo: { engine: 1, tires: 2, armor: 5, nitro: 1, restaMs: hour, lidoEm: Date.now() } });
    followPaid(before);
    // Tires and nitro were not touched meanwhile and take the paid levels, even downwards from 4
    // to 2. The engine was raised to 3 and keeps it over a paid 1, but armor, raised to 2, still
    // goes up to the paid 5.
    expect(upgEscolha()).toEqual({ engine: 3, tires: 2, armor: 5, nitro: 1 });
  });

  // Parts of a unit are cut off, not rounded: 59.9 s reads 59s, and 4 h with 5.5 min reads 4h05,
  // its minutes padded to two digits.
  test.each([
    [0, ''],
    [59_900, '59s'],
    [12 * 60_000, '12min'],
    [4 * hour + 330_000, '4h05'],
  ])('%i ms left read "%s"', async (ms, text) => {
    const { upgRelogio } = await import('../race/upgrades.ts');
    expect(upgRelogio(ms)).toBe(text);
  });
});

describe('money', () => {
  // The suffix is chosen before rounding, so 999,999 stays in thousands and reads 1000.0K.
  // Negative amounts get no suffix.
  test.each([
    [999.5, '1000'],
    [1500, '1.5K'],
    [999_999, '1000.0K'],
    [1_000_000, '1.00M'],
    [1_234_567_890, '1.23B'],
    [-1500, '-1500'],
  ])('%d reads %s', async (n, text) => {
    const { fmt } = await import('../wallet/amounts.ts');
    expect(fmt(n)).toBe(text);
  });

  test('a pot of six is split among three after the rake', async () => {
    const { pot } = await import('../wallet/amounts.ts');
    // Six entries of 10e9 make 60e9; the rake is 5 % of that, and the shares apply to the 57e9
    // left, so the winner gets 0.7 × 57e9 = 39.9e9. The buyback equals half the rake.
    expect(pot({ entry: 10e9, payout: [0.7, 0.2, 0.1] }, 6)).toEqual({
      gross: 60e9, rake: 3e9, net: 57e9, splits: [39.9e9, 11.4e9, 5.7e9], buyback: 1.5e9,
    });
  });

  test('practice credits pay entries and take prizes, and never go below zero', async () => {
    stored.set('znk2_credits', 'abc');
    const { MockWager } = await import('../wallet/economy/mock-wager.ts');
    const credits = new MockWager();
    await credits.charge(10_000);
    await credits.settle({ prize: 19e9, raceRef: null });
    // The unreadable balance gives way to a starting one. The sum fits 1,000,000 − 10,000 +
    // 19,000: charges are in whole credits, prizes in millionths.
    expect(await credits.balance()).toMatchObject({ ui: 1_009_000 });
    await expect(credits.charge(2_000_000)).rejects.toThrow('NOT ENOUGH CREDITS');
    // The refused charge has written nothing.
    expect(stored.get('znk2_credits')).toBe('1009000');
  });

  test('without a wallet nothing is charged, and a prize waits on the device', async () => {
    const { MuzzoWager } = await import('../wallet/economy/muzzo-wager.ts');
    const token = new MuzzoWager();
    await expect(token.charge(1)).rejects.toThrow(/TREASURY NOT CONFIGURED/);
    expect(await token.settle({ prize: 0, raceRef: null })).toEqual({ paid: 0 });
    expect(await token.settle({ prize: 5, raceRef: 'x' })).toMatchObject({ pending: 5, reason: 'payout-server-offline' });
    // The list must match in length as well, so the prize of 0 has left no claim behind.
    expect(JSON.parse(stored.get('znk2_claims')!)).toMatchObject([{ address: null, prize: 5, race: 'x' }]);
  });
});
