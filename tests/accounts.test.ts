// What the page works out by itself about players: whose profile it holds, who moved on a board, who brought whom.
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { short, timeLeft } from '../ui/format.ts';
import { wholeTokens } from '../wallet/amounts.ts';
import { bandeira, paisProvavel } from '../screens/boards/countries.ts';
import { movimentos } from '../screens/boards/movement.ts';

const A = 'A'.repeat(44);
const B = 'B'.repeat(44);

let stored: Map<string, string>;
let connected: string | null;

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  stored = new Map();
  connected = null;
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  vi.doMock('../wallet/connection.ts', () => ({ playerAddress: () => connected }));
  vi.doMock('../wallet/solana-config.ts', () => ({ solana: { SERVER: 'http://server' }, settings: { game: 'https://game.example/play/' } }));
});

describe('the profile that is held', () => {
  /** The server answers when it is told to. */
  async function open() {
    const answers: ((profile: { wallet: string; nick: string | null } | Error) => void)[] = [];
    vi.doMock('../screens/account/profile-call.ts', () => ({
      profileOf: () => new Promise((resolve, reject) => answers.push((answer) => (answer instanceof Error ? reject(answer) : resolve(answer)))),
    }));
    const held = await import('../screens/account/held-profile.ts');
    const ask = async (): Promise<void> => {
      void held.carregarPerfil();
      await expect.poll(() => answers.length).toBeGreaterThan(0);
    };
    return { ...held, answers, ask, seen: () => [held.heldProfile()?.nick ?? null, held.obrigatorio()] };
  }

  test('is that of the wallet that is connected, and the newest', async () => {
    const { hold, ask, answers, seen } = await open();
    connected = A;
    await ask();
    connected = B;
    answers.shift()!({ wallet: A, nick: null });
    await vi.advanceTimersByTimeAsync(0);
    expect(seen()).toEqual([null, false]);

    await ask();
    // Meanwhile the profile was made: the older answer knows nothing of it.
    hold({ wallet: B, nick: 'Luna' } as never);
    answers.shift()!({ wallet: B, nick: null });
    await vi.advanceTimersByTimeAsync(0);
    hold({ wallet: A, nick: 'Rita' } as never);
    expect(seen()).toEqual(['Luna', false]);
  });

  test('survives a silent server, which alone can ask for a nickname', async () => {
    const { ask, answers, seen, heldProfile } = await open();
    connected = A;
    await ask();
    answers.shift()!(new Error('down'));
    await vi.advanceTimersByTimeAsync(10);
    expect([heldProfile()?.offline, ...seen()]).toEqual([true, null, false]);
    await vi.advanceTimersByTimeAsync(5000);
    answers.shift()!({ wallet: A, nick: null });
    await vi.advanceTimersByTimeAsync(10);
    expect(seen()).toEqual([null, true]);

    await ask();
    answers.shift()!({ wallet: A, nick: 'Luna' });
    await vi.advanceTimersByTimeAsync(10);
    await ask();
    answers.shift()!(new Error('down'));
    await vi.advanceTimersByTimeAsync(10);
    expect(seen()).toEqual(['Luna', false]);
  });
});

test('a race is sent on the way on which it was issued', async () => {
  const asked: string[] = [];
  vi.doMock('../wallet/server.ts', () => ({ ask: async ({ path }: { path: string }) => void asked.push(path) }));
  const { ranking } = await import('../screens/boards/ranking.ts');
  const account = { nick: () => '' };
  vi.stubGlobal('ZNK_RANKING', ranking);
  vi.stubGlobal('ZNK_PERFIL', account);
  await expect(ranking.emitir('monza', 'luna', 4)).rejects.toThrow('Choose a nickname first.');
  ranking.definirLead('lead-1', 'Guest', 'BR');
  await ranking.emitir('monza', 'luna', 4);
  account.nick = () => 'Luna';
  await ranking.enviar('race', {} as never);
  await ranking.emitir('monza', 'luna', 4);
  account.nick = () => '';
  await ranking.enviar('race', {} as never);
  expect(asked).toEqual(['/api/ranking/emitir', '/api/ranking/enviar', '/api/perfil/arcade/emitir', '/api/perfil/arcade/enviar']);
});

test('whoever moved on a board is seen until the note is six hours old, and once more', () => {
  const board = (...wallets: string[]) => movimentos('global', wallets.map((wallet, index) => ({ wallet, pos: index + 1 })));
  const moved = (...wallets: string[]) => [...(board(...wallets)?.por.values() ?? [])];
  expect(board('a', 'b', 'c')).toBeNull();
  expect(moved('c', 'a', 'd')).toEqual([2, -1, 'novo']);
  vi.advanceTimersByTime(21_600_001);
  expect(moved('c', 'b')).toEqual([2, 0]);
  expect(moved('b', 'c')).toEqual([1, -1]);
  stored.set('znk-rk-foto-global', '{oops');
  expect(board('a')).toBeNull();
});

describe('a referral', () => {
  const open = async (query: string) => {
    vi.stubGlobal('location', { search: query, origin: 'http://localhost', pathname: '/' });
    vi.resetModules();
    return (await import('../screens/account/ref.ts')).ref;
  };

  test.each(['?ref=ab', `?ref=${'a'.repeat(20)}`, '?ref=na%C3%A3o', `?ref=${'0'.repeat(44)}`, '?ref=%E0%A4%A', ''])('is none in "%s"', async (query) => {
    expect((await open(query)).capture()).toBeNull();
  });

  test('is the first that was valid, for good, and declared once', async () => {
    expect((await open('?ref=+Luna%20')).capture()).toMatchObject({ ref: 'Luna', used: false, sig: null });
    const ref = await open(`?ref=${A}`);
    expect(ref.capture()).toMatchObject({ ref: 'Luna' });
    expect([ref.forMemo('Luna'), ref.forMemo(A)]).toEqual([null, 'Luna']);
    ref.markUsed('signature');
    expect([ref.forMemo(A), ref.status()]).toMatchObject([null, { ref: 'Luna', used: true, signature: 'signature', bonus: 10_000 }]);
  });

  test('makes a link of what it can be', async () => {
    const ref = await open('');
    expect(['ab', 'Luna', A].map((referral) => ref.linkFor(referral))).toEqual([null, 'https://game.example/play/?ref=Luna', `https://game.example/play/?ref=${A}`]);
    expect(ref.linkFor('Luna', 'https://x.example/index.html?a=1#b')).toBe('https://x.example/?ref=Luna');
  });
});

test('figures as players read them', () => {
  expect([3_000_000, 2_500_000, 300_000, 1500, 999, '7', 'x', undefined].map(short)).toEqual(['3M', '2500K', '300K', '1,500', '999', '7', '0', '0']);
  expect(['1999999', 1_000_000_000_000n, null, '0x10', ''].map(wholeTokens)).toEqual(['1', '1,000,000', '0', '0', '0']);
  expect([timeLeft(Date.now() + 191_820_000), timeLeft(0)]).toEqual(['2d 5h 17m', '0d 0h 0m']);
  expect(['br', 'BRA', '<b', '', null].map(bandeira)).toEqual(['🇧🇷', '', '', '', '']);
  const tags = ['pt-BR', 'pt-PT', 'pt', 'en-GB', 'en', 'es-419', 'zh-Hant-TW', 'xx', ''];
  expect(tags.map((tag) => paisProvavel(tag))).toEqual(['BR', 'PT', 'BR', 'GB', 'US', 'ES', 'TW', '', '']);
});
