// What the page refuses before any wallet is asked, and what it then has it sign.
import { getCompiledTransactionMessageDecoder, getInstructionsFromCompiledTransactionMessage, getTransactionDecoder } from '@solana/kit';
import { beforeEach, expect, test, vi } from 'vitest';
import type { UnsignedTransaction } from '../wallet/adapter.ts';
import type { MuzzoWager } from '../wallet/economy/muzzo-wager.ts';

const MINT = 'Muzzo11111111111111111111111111111111111111';
const TREASURY = 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB';
const PLAYER = 'So11111111111111111111111111111111111111112';

/** The node's answers: a purse of so many tokens, held under the newer token program alone. */
function chainWith(tokens: number): void {
  const answers: Record<string, (params: never[]) => unknown> = {
    getTokenAccountsByOwner: ([, filter]) => {
      const account = (mint: string, whole: number) => ({
        account: { data: { parsed: { info: { mint, tokenAmount: { uiAmount: whole, amount: String(whole * 1e6), decimals: 6 } } } } },
      });
      return { value: 'mint' in filter! ? [] : [account(TREASURY, 7e9), account(MINT, tokens)] };
    },
    getLatestBlockhash: () => ({ value: { blockhash: PLAYER } }),
  };
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    const { method, params } = JSON.parse(body);
    return Response.json({ result: answers[method]!(params as never[]) });
  });
}

const signed: UnsignedTransaction[] = [];

async function wagerOf(settings: object, connected: boolean): Promise<MuzzoWager> {
  vi.resetModules();
  vi.stubGlobal('location', { origin: 'http://game' });
  vi.stubGlobal('document', { getElementById: () => ({ textContent: JSON.stringify(settings) }) });
  const { MuzzoWager } = await import('../wallet/economy/muzzo-wager.ts');
  const wager = new MuzzoWager();
  if (!connected) return wager;
  const publicKey = { toString: () => PLAYER };
  const signAndSendTransaction = async (transaction: UnsignedTransaction) => ({ signature: `signature ${signed.push(transaction)}` });
  wager.setAdapter({ name: 'Fake', publicKey, connect: async () => ({ publicKey }), signAndSendTransaction } as never);
  await wager.connect();
  return wager;
}

const KNOWN = { mint: MINT, treasury: TREASURY, rpc: '/', explorer: 'https://explorer' };

beforeEach(() => {
  signed.length = 0;
  chainWith(2_000_000);
});

test.each([
  ['TREASURY NOT CONFIGURED', { ...KNOWN, treasury: '' }, false, {}],
  ['WALLET NOT CONNECTED', KNOWN, false, { destino: MINT }],
  ['DESTINO DIVERGENTE', KNOWN, true, { destino: MINT, mint: TREASURY }],
  ['MOEDA DIVERGENTE', KNOWN, true, { destino: TREASURY, mint: TREASURY, raw: '-1' }],
  ['valor de pagamento invalido', KNOWN, true, { raw: '-1' }],
  ['valor de pagamento invalido', KNOWN, true, { raw: String(2n ** 64n) }],
  ['valor de pagamento invalido', KNOWN, true, { raw: '' }],
  ['NOT ENOUGH $MUZZO', KNOWN, true, { raw: '2000000000001' }],
])('an entry is refused: %s', async (message, settings, connected, meta) => {
  const wager = await wagerOf(settings, connected);
  await expect(wager.charge(1, { mesa: 'x', raw: '1', ...meta })).rejects.toThrow(message);
  expect(signed).toEqual([]);
});

test.each([
  ['valor de queima invalido', '0', MINT],
  ['valor de queima invalido', '-5', MINT],
  ['valor de queima invalido', 'abc', ''],
  ['valor de queima invalido', '0x10', ''],
  ['MOEDA DIVERGENTE — o servidor pediu outro token; nada foi queimado', '0', TREASURY],
  ['VALOR ACIMA DO TETO — esta queima nao custa mais que 1.00M $MUZZO; nada foi queimado', '1000000000001', MINT],
])('a burn is refused: %s', async (message, amount, mint) => {
  const wager = await wagerOf(KNOWN, true);
  await expect(wager.queimar(amount, 'memo', mint)).rejects.toThrow(message);
  expect(signed).toEqual([]);
});

/** The instructions' data in the order of the transaction. */
function instructions(transaction: UnsignedTransaction): string[] {
  const { messageBytes } = getTransactionDecoder().decode(transaction.serialize());
  const message = getCompiledTransactionMessageDecoder().decode(messageBytes);
  return getInstructionsFromCompiledTransactionMessage(message).map(({ programAddress, data }) =>
    programAddress.startsWith('Memo') ? new TextDecoder().decode(Uint8Array.from(data!)) : [...data!].join(),
  );
}

test('the wallet gets exactly what is due', async () => {
  const wager = await wagerOf(KNOWN, true);
  const meta = { game: 'znk', stage: 'tokyo', mode: 'duel', bet: 10_000_000_000 } as const;
  expect(await wager.charge(10_000, meta)).toEqual({
    ref: 'signature 1', signature: 'signature 1', explorer: 'https://explorer/tx/signature 1', mock: false,
  });
  await wager.charge(12.5);
  await wager.charge(1, { mesa: 'seat', raw: '10000000000', destino: TREASURY, mint: MINT });
  await wager.queimar('1000000000000', 'burn 1', '');
  expect(signed.map(instructions)).toEqual([
    ['1', '12,0,228,11,84,2,0,0,0,6', JSON.stringify(meta)],
    ['1', '12,32,188,190,0,0,0,0,0,6'],
    ['1', '12,0,228,11,84,2,0,0,0,6', JSON.stringify({ mesa: 'seat', raw: '10000000000', destino: TREASURY, mint: MINT })],
    ['8,0,16,165,212,232,0,0,0', 'burn 1'],
  ]);
});

test.each([
  ['not final yet, three times', 3, ['PAGAMENTO_NAO_CONFIRMADO', 409], 'delivered after 9 s'],
  ['not final yet, 40 times', 40, ['PAGAMENTO_NAO_CONFIRMADO', 409], 'delivered after 120 s'],
  ['not final yet, 41 times', 41, ['PAGAMENTO_NAO_CONFIRMADO', 409], 'the reason after 120 s'],
  ['no answer', 2, ['NETWORK', 0], 'delivered after 6 s'],
  ['a broken server', 2, ['', 502], 'delivered after 6 s'],
  ['too much at once', 2, ['TOO_MANY', 429], 'delivered after 6 s'],
  ['somebody else in its place', 2, ['NO_JSON', 200], 'delivered after 6 s'],
  ['a refusal', 1, ['PAGAMENTO_RECUSADO', 400], 'the reason after 0 s'],
] as const)('a confirmation that meets %s', async (_, times, [code, status], end) => {
  vi.useFakeTimers();
  const { insist } = await import('../wallet/payments/insist.ts');
  const { RequestError } = await import('../ui/request.ts');
  const started = Date.now();
  let asked = 0;
  const outcome = insist(async () => {
    if (asked++ < times) throw new RequestError('the reason', code, status);
    return 'delivered';
  }).catch((error: Error) => error.message);
  const ended = outcome.then((word) => `${word} after ${(Date.now() - started) / 1000} s`);
  await vi.runAllTimersAsync();
  expect(await ended).toBe(end);
  vi.useRealTimers();
});

test('a wallet that fails to connect a second time leaves the first connection able to pay', async () => {
  const wager = await wagerOf(KNOWN, true);
  const connect = async (): Promise<never> => {
    throw new Error('the line broke');
  };
  wager.setAdapter({ name: 'Fake', publicKey: null, connect } as never);
  await expect(wager.connect()).rejects.toThrow('the line broke');
  expect(await wager.charge(1)).toMatchObject({ signature: 'signature 1' });
});

test.each([
  [3, 'sent'],
  [4, 'not sent'],
])('a signed payment that meets a full server %i times is %s', async (times, end) => {
  await wagerOf(KNOWN, false);
  vi.useFakeTimers();
  const { rpc } = await import('../wallet/rpc.ts');
  const { saidNo } = await import('../wallet/payments/burn.ts');
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    if (asked.push(body) <= times) return Response.json({ error: { code: -32005, message: 'Later.' } }, { status: 429 });
    return Response.json({ result: 'sent' });
  });
  const outcome = rpc('sendTransaction', ['signed']).catch((error: Error) => (saidNo(error) && error.message === 'Later.' ? 'not sent' : 'nobody knows'));
  await vi.runAllTimersAsync();
  expect([await outcome, asked.length, new Set(asked).size]).toEqual([end, 4, 1]);
  vi.useRealTimers();
});
