// A server whose chain is a node somewhere: what it takes for its token, and what pages hear of the node.
import { generateKeyPairSync } from 'node:crypto';
import { getBase58Decoder, getBase64Decoder, type Address } from '@solana/kit';
import { extension, getMintEncoder, type ExtensionArgs } from '@solana-program/token-2022';
import { expect, onTestFinished, test, vi } from 'vitest';
import { CHAIN } from '../protocol/chain.ts';
import { readSponsorTracks, holdBoards } from '../protocol/sponsors.ts';
import { readTableModes, takeSeat } from '../protocol/tables.ts';
import { openChain } from '../server/chain/chain.ts';
import { serve } from '../server/serve.ts';
import { openServer, pass, Player } from './server-fixture.ts';
import { standIn } from './stand-in.ts';

const MINT = CHAIN.USDT_MINT;
const NOBODY = '11111111111111111111111111111111' as Address;

interface Reply {
  status?: number;
  text?: string;
  result?: unknown;
  error?: object;
}

/** Answers every call that is named as it is told to. */
async function nodeWith(replies: Record<string, Reply>): Promise<string> {
  const node = await standIn(async (request, response) => {
    const { id, method } = JSON.parse((await request.toArray()).join(''));
    const { status = 200, text, ...reply } = replies[method] ?? { result: null };
    response.writeHead(status, { 'content-type': 'application/json' }).end(text ?? JSON.stringify({ jsonrpc: '2.0', id, ...reply }));
  });
  return `${node}/?api-key=SECRET`;
}

function mintOf(decimals: number, extensions: ExtensionArgs[] = [], owner: string = CHAIN.TOKEN_2022): Reply {
  const mint = { mintAuthority: null, supply: 1n, decimals, isInitialized: true, freezeAuthority: null, extensions: extensions.length ? extensions : null };
  const data = [getBase64Decoder().decode(getMintEncoder().encode(mint)), 'base64'];
  return { result: { context: { slot: 1 }, value: { data, owner, executable: false, lamports: 1, rentEpoch: 0, space: 1 } } };
}

const fee = (transferFeeBasisPoints: number, authority = NOBODY): ExtensionArgs => {
  const one = { epoch: 0n, maximumFee: 1n, transferFeeBasisPoints };
  return extension('TransferFeeConfig', {
    transferFeeConfigAuthority: authority, withdrawWithheldAuthority: NOBODY, withheldAmount: 0n, olderTransferFee: one, newerTransferFee: one,
  });
};

test.each<[string, Reply, string | null]>([
  ['as it should be', mintOf(6), null],
  ['whose fee is none for ever', mintOf(6, [fee(0)]), null],
  ['with a fee', mintOf(6, [fee(100)]), 'takes a fee'],
  ['whose owner may set a fee', mintOf(6, [fee(0, MINT as Address)]), 'may take one later'],
  ['with a hook', mintOf(6, [extension('TransferHook', { authority: NOBODY, programId: MINT as Address })]), 'calls another program'],
  ['with nine decimals', mintOf(9), 'has 9 decimals'],
  ['of the older program', mintOf(6, [], CHAIN.TOKEN_LEGACY), 'is no token of the program'],
  ['that is not there', { result: { context: { slot: 1 }, value: null } }, 'is no token of the program'],
])('a token %s', async (_, mint, flaw) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const opened = openChain({ node: await nodeWith({ getAccountInfo: mint }), mint: MINT });
  if (flaw) await expect(opened).rejects.toThrow(flaw);
  else expect((await opened)?.token.mint).toBe(MINT);
  vi.restoreAllMocks();
});

test('while the node is silent the token is not believed either', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const replies: Record<string, Reply> = { getAccountInfo: { status: 500, text: '' }, getBlockHeight: { result: 7 } };
  const chain = await openChain({ node: await nodeWith(replies), mint: MINT });
  await expect(chain!.rpc.getBlockHeight().send()).rejects.toThrow('500');
  replies['getAccountInfo'] = mintOf(9);
  await expect(chain!.rpc.getBlockHeight().send()).rejects.toThrow('has 9 decimals');
  vi.restoreAllMocks();
});

const preflight = (err: unknown): Reply => ({ error: { code: -32002, message: 'simulation failed at ?api-key=SECRET', data: { err, logs: ['SECRET'] } } });

test.each<[string, Reply, object]>([
  ['too many requests', { status: 429, text: 'key SECRET: slow down' }, { code: -32005, message: 'The chain is busy. Try again in a moment.' }],
  ['too many, in its own way', { error: { code: -32429, message: 'Rate limit of SECRET' } }, { code: -32005, message: 'The chain is busy. Try again in a moment.' }],
  ['a closed account', { status: 403, error: { code: 403, message: 'SECRET is not paid' } }, { code: -32603, message: 'The server did not answer. Try again in a moment.' }],
  ['a page in place of an answer', { text: '<html>SECRET' }, { code: -32603, message: 'The server did not answer. Try again in a moment.' }],
  ['a payment that came before', preflight('AlreadyProcessed'), { code: -32002, message: 'Already processed.' }],
  ['a wallet without SOL', preflight('InsufficientFundsForFee'), { code: -32002, message: 'Your wallet does not have enough SOL for the fee.' }],
  ['a payment that fails', preflight({ InstructionError: [0, { Custom: 1 }] }), { code: -32002, message: 'The chain did not take this payment; nothing was paid.' }],
])("pages hear of a node's trouble in our words: %s", async (_, reply, error) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const chain = await openChain({ node: await nodeWith({ getAccountInfo: mintOf(6), sendTransaction: reply }), mint: MINT });
  expect(await chain!.answer({ id: 5, method: 'sendTransaction', params: [] })).toEqual({ jsonrpc: '2.0', id: 5, error });
  vi.restoreAllMocks();
});

test.each<[Reply, string]>([
  [{ status: 403, text: '{}' }, '403 Forbidden, as to a wrong access key'],
  [{ status: 429, text: '{}' }, '429 Too Many Requests'],
  [{ text: 'SECRET is not paid' }, 'is not valid JSON'],
  [{ error: { code: -32429, message: 'key SECRET: slow down' } }, 'key …: slow down'],
  [preflight('AccountNotFound'), 'simulation failed at'],
])('the log tells what is wrong in words, without the key: %o', async (reply, words) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.stubEnv('NODE_ENV', 'production');
  const chain = await openChain({ node: await nodeWith({ getAccountInfo: mintOf(6), getBlockHeight: reply }), mint: MINT });
  const error = await chain!.rpc.getBlockHeight().send().catch((error: Error) => error);
  expect(String(error)).toContain(words);
  expect(String(error) + (error as Error).stack).not.toMatch(/SECRET|localhost/);
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test("without the treasury's key, or SOL for its fees, nothing is sold that it may have to pay for", async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const boards = [{ pista: 'seoul', indice: 0, categoria: 'starter' } as never];
  const chain = await openServer({ boards });
  const site = await serve(0, 'public', chain);
  onTestFinished(() => site.close());
  const { token, treasury } = chain.game.chain!;
  const keyless = await openServer({ boards, node: site.address, mint: token.mint, treasury });
  const player = await Player.join(chain);
  await player.signIn(keyless);
  expect((await player.ask(keyless, readSponsorTracks, {})).venda).toBe('fechada');
  const held = player.ask(keyless, holdBoards, { slotIds: ['seoul-00'], dias: 1, moeda: 'USDT' } as never);
  await expect(held).rejects.toMatchObject({ code: 'CHAIN_UNAVAILABLE' });
  expect((await player.ask(chain, readSponsorTracks, {})).venda).toBe('aberta');

  // With a key, and nothing to pay fees from.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const { publicKey, privateKey } = generateKeyPairSync('ed25519');
  const [seed, rest] = [privateKey, publicKey].map((key) => key.export({ format: 'jwk' })).map(({ d, x }) => Buffer.from(d ?? x!, 'base64url'));
  const treasuryKey = getBase58Decoder().decode(Buffer.concat([seed!, rest!]));
  const poor = await openServer({ boards, node: site.address, mint: token.mint, treasuryKey, page: { wagers: true } });
  await player.signIn(poor);
  const isOpen = async () => [(await player.ask(poor, readSponsorTracks, {})).venda, (await player.ask(poor, readTableModes, {})).apostaLigada];
  expect(await isOpen()).toEqual(['fechada', false]);
  await expect(player.ask(poor, takeSeat, { modo: 'duel', piloto: 'luna' })).rejects.toThrow('No table open right now.');
  expect(log.mock.calls).toEqual([[expect.stringContaining(`${poor.game.chain!.treasury} has 0 SOL, and needs 0.01 for the fees`)]]);
  await chain.game.chain!.answer({ method: 'requestAirdrop', params: [poor.game.chain!.treasury, 0] });
  pass(11_000);
  expect(await isOpen()).toEqual(['aberta', true]);
  vi.restoreAllMocks();
});
