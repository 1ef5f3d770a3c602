// A player who changes wallets in the middle: nothing of the old one reaches the new one, or keeps it waiting.
import { EventEmitter } from 'node:events';
import { beforeEach, expect, test, vi } from 'vitest';
import { injectedAdapter } from '../wallet/adapters/injected.ts';

const [A, B] = ['A', 'B'].map((letter) => letter.repeat(44)) as [string, string];

// Modules keep the wallet and the session between imports, so they are forgotten before each test.
// Mocks set with doMock act on later imports, which is why the tests import the wallet modules
// inside their bodies.
beforeEach(() => {
  vi.resetModules();
  vi.doUnmock('../wallet/server.ts');
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  vi.stubGlobal('ZNK_GARAGEM', undefined);
  vi.doMock('../ui/toast.ts', () => ({ toast: () => undefined }));
});

test('levels that one wallet has burned for are not shown to the next', async () => {
  const answers: ((reply: object) => void)[] = [];
  // Questions to the server stay open until the test answers them, which leaves time to change
  // wallets in between.
  vi.doMock('../wallet/server.ts', () => ({ ask: () => new Promise((resolve) => answers.push(resolve)) }));
  vi.doMock('../wallet/sessao.ts', () => ({ sessao: { carteira: () => A } }));
  const { wallet } = await import('../wallet/connection.ts');
  const { resumeBurn } = await import('../wallet/payments/burn.ts');
  const delivered = { piloto: 'luna', garagem: { engine: 5, tires: 0, armor: 0, nitro: 0, restaMs: 1000 } };
  const burn = async (then: string): Promise<unknown> => {
    localStorage.setItem(`znk.queima.${A}`, JSON.stringify({ kind: 'upgrade', price: '1', queimaId: 'burn' }));
    wallet.address = A;
    // Not awaited yet: the wallet has to change while the answer is still on its way. The question
    // must already have been asked when this call returns, or there would be nothing to answer.
    const resumed = resumeBurn();
    wallet.address = then;
    answers.shift()!(delivered);
    await resumed;
    return globalThis.ZNK_GARAGEM;
  };
  // B comes first because the garage is global. After a run for A it would hold the levels of A,
  // and this check would fail.
  expect(await burn(B)).toBeUndefined();
  expect(await burn(A)).toMatchObject({ luna: { engine: 5 } });
});

test('a signature that the old wallet still waits for keeps the new one from nothing', async () => {
  let signedIn = '';
  // For A the promise stays open for good, like a signature nobody gives. For B it settles at once
  // and notes who signed in.
  const entrar = ({ endereco }: { endereco: string }) => (endereco === A ? new Promise(() => undefined) : Promise.resolve((signedIn = endereco)));
  vi.doMock('../wallet/sessao.ts', () => ({ sessao: { entrar, carteira: () => signedIn } }));
  const { wallet } = await import('../wallet/connection.ts');
  const { garantirSessao } = await import('../wallet/server.ts');
  wallet.address = A;
  void garantirSessao();
  wallet.address = B;
  // If this waited for the sign-in of A, it would not end and the test would run out of time.
  await garantirSessao();
  expect(signedIn).toBe(B);
});

test('a wallet that was connected ten times tells the page of a change once', async () => {
  const { MuzzoWager } = await import('../wallet/economy/muzzo-wager.ts');
  const publicKey = { toString: () => A };
  const phantom = Object.assign(new EventEmitter(), { publicKey, connect: async () => ({ publicKey }), signAndSendTransaction: async () => '' });
  const wager = new MuzzoWager();
  for (let times = 0; times < 10; times++) {
    wager.setAdapter(injectedAdapter('Phantom', phantom));
    await wager.connect();
    // The tenth connection stays open, so one listener is right. Listeners left behind by
    // disconnecting would add up to more.
    if (times < 9) await wager.disconnect();
  }
  expect(phantom.listenerCount('accountChanged')).toBe(1);
});
