// What players share, and the bonus that waits for it on their device.
import { beforeEach, expect, test, vi } from 'vitest';

const DAY = 24 * 60 * 60_000;
let stored: Map<string, string>;
let connected: string | null;

beforeEach(() => {
  // Modules are cached between imports, so the cache is cleared here and each test imports the
  // code dynamically, after the stubs below are in place. Unlike `vi.mock`, `vi.doMock` is not
  // hoisted and affects only later imports.
  vi.resetModules();
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  stored = new Map();
  connected = 'A';
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  // Reads `connected` at call time, so a test can switch wallets midway without importing again.
  vi.doMock('../wallet/connection.ts', () => ({ playerAddress: () => connected }));
});

const BONUS = { raceId: 'r1', shareCode: 'ZNK1', qtdMuzzo: '5,000' };
const RACE = { pista: 'Monza', sub: 'Autodromo', vencedor: 'LUNA', minhaPos: 1 };

// Position 1 picks the trophy text, other positions the flag. `$&` would expand if the track name
// were used as a plain replacement string, and a null bonus must leave no trailing space.
test.each([
  [{ ...RACE, bonus: BONUS }, '🏆 I just won on Monza — Zinko Virez Oviv! Think you can beat me? Race with my link: ZNK1'],
  [{ ...RACE, minhaPos: 2, bonus: BONUS }, '🏁 P2 on Monza — Zinko Virez Oviv. Come race me: ZNK1'],
  [{ ...RACE, pista: '$& {n}', minhaPos: 4, bonus: null }, '🏁 P4 on $& {n} — Zinko Virez Oviv. Come race me:'],
  [{ minhaPos: null }, '🏁 Zinko Virez Oviv — . Come race me:'],
])('a post about %o', async (race, text) => {
  const { textoCorrida, curto } = await import('../screens/share/texts.ts');
  expect(textoCorrida(race)).toBe(text);
  expect([curto('https://game.example/play/?ref=Luna'), curto(null)]).toEqual(['game.example/play/?ref=Luna', '']);
});

test('every network gets text and link in its own way, and nothing in them can add to the address', async () => {
  const { REDES } = await import('../screens/share/networks.ts');
  const [text, link] = ['P2 & more #1', 'https://game.example/?ref=a b'];
  const sent = REDES.map(({ id, address }) => {
    // Parsing decodes the parameters again, so an unescaped `&` or `#` would show up as an extra
    // key, a cut text or a hash on the path.
    const { host, pathname, searchParams, hash } = new URL(address(text, link));
    return [id, host + pathname + hash, Object.fromEntries(searchParams)];
  });
  expect(sent).toEqual([
    ['x', 'x.com/intent/post', { text, url: link }],
    ['telegram', 't.me/share/url', { url: link, text }],
    ['whatsapp', 'wa.me/', { text: `${text} ${link}` }],
    ['facebook', 'www.facebook.com/sharer/sharer.php', { u: link }],
    ['reddit', 'www.reddit.com/submit', { url: link, title: text }],
    ['instagram', 'www.instagram.com/', {}],
  ]);
});

test('a bonus waits for seven days from its first save, for the wallet that won it', async () => {
  const { bonusDispensar, bonusGuardado, bonusGuardar, bonusLimpar } = await import('../race/share-bonus.ts');
  const save = (raceId: string): void => bonusGuardar({ ...BONUS, raceId, ...RACE });
  save('r1');
  const first = bonusGuardado();
  expect(first).toMatchObject({ ...BONUS, ...RACE, wallet: 'A' });
  // Dismissing needs the matching race id; another id leaves the entry as it was.
  bonusDispensar('other');
  expect(bonusGuardado()).toEqual(first);
  bonusDispensar('r1');
  expect(bonusGuardado()).toEqual({ ...first, dispensado: true });

  vi.advanceTimersByTime(7 * DAY - 1);
  connected = 'B';
  // Saving the same race again under B keeps wallet A and the first `t`, but drops `dispensado`.
  save('r1');
  expect(bonusGuardado()).toBeNull();
  connected = 'A';
  expect(bonusGuardado()).toEqual(first);
  connected = null;
  expect(bonusGuardado()).toEqual(first);
  // Now exactly 604,800,000 ms after the first save: the last valid moment was one millisecond
  // earlier.
  vi.advanceTimersByTime(1);
  expect(bonusGuardado()).toBeNull();
  connected = 'B';
  save('r2');
  bonusLimpar('r1');
  expect(bonusGuardado()).toMatchObject({ raceId: 'r2', wallet: 'B', t: Date.now() });
  bonusLimpar('r2');
  expect(stored.size).toBe(0);
  // Malformed JSON has to read as no bonus instead of throwing.
  stored.set('znk_bonus_pendente', '{oops');
  expect(bonusGuardado()).toBeNull();
});
