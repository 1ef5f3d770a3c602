// What page and server say to each other: settings in the page, checked replies, the bytes that a wallet signs.
import { createNoopSigner } from '@solana/kit';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { confirmBurn, quoteUpgrade, readGarage } from '../protocol/burns.ts';
import { addressOf, readReply } from '../protocol/call.ts';
import { readSettings, writeSettings } from '../protocol/settings.ts';
import { readPageMessage, readServerMessage, ticksOf } from '../protocol/table-race.ts';
import { gameToken, instructionsOf, type Payment } from '../protocol/transactions.ts';

const MINT = 'Muzzo11111111111111111111111111111111111111';
const WALLET = 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB';

test('settings survive the way through the page', () => {
  const inPage = (page: string): string => /id="settings">([^<]*)</.exec(page)![1]!;
  const page = readFileSync('public/index.html', 'utf8');
  expect(readSettings(inPage(page), 'http://here')).toMatchObject({ server: '', mint: '', testChain: false });

  const served = writeSettings(page, { server: '/', rpc: '/', mint: `</script>$&${MINT}`, testChain: true });
  expect(readSettings(inPage(served), 'http://here')).toMatchObject({
    server: 'http://here', rpc: 'http://here', mint: `</script>$&${MINT}`, testChain: true, treasury: '',
  });
  expect(inPage(writeSettings(served, {}))).toBe('{}');
  expect(readSettings('{"server":"https://game.example/","mint":7}', 'http://here')).toMatchObject({
    server: 'https://game.example', mint: '',
  });
  for (const broken of [null, '', 'null', '[', '7']) expect(readSettings(broken, 'http://here').server).toBe('');
});

const QUOTE = { rawAmount: '750000000', memo: 'q1', mint: MINT, queimaId: 'q1' };

test('amounts are exact at both ends', () => {
  expect(readReply(quoteUpgrade, QUOTE).rawAmount).toBe(750_000_000n);
  expect(readReply(quoteUpgrade, { ...QUOTE, rawAmount: 750_000_000 }).rawAmount).toBe(750_000_000n);
  expect(readReply(quoteUpgrade, { ...QUOTE, rawAmount: String(2n ** 64n - 1n) }).rawAmount).toBe(2n ** 64n - 1n);
});

test.each(['', '0x10', '-5', '1e3', ' 1', String(2n ** 64n), 1.5, 2 ** 60, null])('a quote of %j is no quote', (rawAmount) => {
  expect(() => readReply(quoteUpgrade, { ...QUOTE, rawAmount })).toThrow('/api/queima/pedir');
});

test('a reply without its parts is refused, optional ones may be missing', () => {
  expect(readReply(confirmBurn, {})).toEqual({});
  expect(() => readReply(readGarage, {})).toThrow('garagem');
});

test('a call knows its address', () => {
  expect(addressOf(readGarage, { wallet: WALLET })).toEqual({ path: `/api/queima/garagem?wallet=${WALLET}` });
  expect(addressOf(readGarage, {})).toEqual({ path: '/api/queima/garagem' });
  const table = { ...readGarage, path: '/api/mesa/:wallet' };
  expect(addressOf(table, { wallet: 'a/b' })).toEqual({ path: '/api/mesa/a%2Fb' });
});

test('a wallet signs exact bytes', async () => {
  const token = gameToken(MINT);
  const payment: Payment = { token, from: createNoopSigner(token.mint), amount: 10_000_000_000n, memo: '{"bet":1}' };
  const [open, transfer, memo, ...more] = await instructionsOf({ ...payment, to: token.program });
  expect([...open!.data!]).toEqual([1]);
  expect([...transfer!.data!]).toEqual([12, 0, 228, 11, 84, 2, 0, 0, 0, 6]);
  expect(new TextDecoder().decode(Uint8Array.from(memo!.data!))).toBe('{"bet":1}');
  expect(more).toEqual([]);
  const burn = await instructionsOf({ ...payment, amount: 5_000_000_000n, memo: '' });
  expect(burn.map(({ data }) => [...data!])).toEqual([[8, 0, 242, 5, 42, 1, 0, 0, 0]]);
  await expect(instructionsOf({ ...payment, amount: -1n })).rejects.toThrow();
  await expect(instructionsOf({ ...payment, amount: 2n ** 64n })).rejects.toThrow();
});

const LANE = { i: 'AQID', s: 'AIH/' };

test.each([
  ['one lane', [LANE], [[[1, 0]], [[2, 129]], [[3, 255]]]],
  ['a second lane that ends early', [LANE, { i: 'BA==', s: 'fw==' }], [[[1, 0], [4, 127]], [[2, 129], []], [[3, 255], []]]],
  ['an empty first lane', [{ i: '', s: '' }, LANE], []],
  ['no lane', [], []],
])('ticks of a table: %s', (_, lanes, ticks) => {
  expect(ticksOf(lanes)).toEqual(ticks);
});

test('frames of a table that are none are ignored, a broken lane is told', () => {
  const command = { t: 'cmd', de: 5, i: [1, 1], s: [0, 129] };
  expect(readPageMessage(JSON.stringify(command))).toEqual(command);
  const changes = [{ de: -1 }, { de: 1.5 }, { i: [1] }, { i: [1, 256] }, { s: [0, 128] }, { i: [], s: [] }, { i: Array(49).fill(1), s: Array(49).fill(0) }, { t: 'x' }];
  for (const change of changes) expect(readPageMessage(JSON.stringify({ ...command, ...change })), JSON.stringify(change)).toBeNull();
  for (const frame of ['', 'null', '[', '{"t":"__proto__"}']) expect(readServerMessage(frame)).toBeNull();

  const broken = readServerMessage('{"t":"ticks","de":0,"j":[{"i":"AQID"}]}');
  expect(() => broken?.t === 'ticks' && ticksOf(broken.j)).toThrow();
});
