// A backup that is restored still owes what was paid after it, and doesn't know what has come since. The chain knows both.
import { setTimeout as pause } from 'node:timers/promises';
import { address, type Signature } from '@solana/kit';
import { accountOf } from '../protocol/transactions.ts';
import { movedBy } from './chain/arrivals.ts';
import type { Chain, Currency } from './chain/chain.ts';
import { tenAtOnce } from './chain/node.ts';
import { heightOf, wentBack } from './chain/payment.ts';
import { owe, type Owed } from './chain/payout.ts';
import type { Database, Query } from './database.ts';
import { chainOf, type Game } from './game.ts';
import { forgetChat } from './tables/chat.ts';
import { cancel, feeOf } from './tables/ends.ts';
import { isSeatAt, seatsOf, SHARED, type Seat, type Table } from './tables/records.ts';

/** Milliseconds. */
const SECOND = 1000;
/** The most that a node lists in one answer. */
const PAGE = 1000;
/** How often one question is asked, a second apart: nodes answer only so many at once. */
const TRIES = 60;

/** What every payment names that a server has asked for. */
const ASKED = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/;

/** A payment to the treasury, or from it. */
export interface Move {
  signature: Signature;
  slot: number;
  memo: string;
  /** The other side. */
  wallet: string;
  /** Base units that have come; below zero those that have left. */
  amount: bigint;
  currency: Currency;
}

interface Books {
  /** What has left the treasury since the backup. */
  sent: Move[];
  /** What players get once a server runs. */
  owed: Owed[];
  /** What has come since for something that nobody knows any more. */
  unknown: Move[];
  /** Tables of which a prize has left, and less than they had to pay: what still waited has left no trace on the chain. */
  short: { table: string; amount: bigint; wallets: string[] }[];
}

/** Before a server opens the database. All tables that it takes for open are over: won and paid, or every entry goes back. */
export async function reconcile(game: Game): Promise<Books> {
  const { database } = game;
  const chain = chainOf(game);
  // Of those that a server has sent itself: asked once more, this finds the same as before.
  const [last] = await database.read<{ paid: number }>('select paid from payouts where last_height is not null order by paid desc limit 1');
  const since = last?.paid ?? 0;
  // What a node has forgotten would be paid again.
  if (Number(await chain.rpc.getFirstAvailableBlock().send()) > since) {
    throw new Error('This node has forgotten some of what was paid since the backup. For this once, have SOLANA_RPC name one that keeps everything.');
  }
  await needSilence(database, chain);
  const moves = await movesSince(chain, since);
  const sent = moves.filter(({ amount }) => amount < 0n);
  const prizes = sent.flatMap(({ memo }) => /^prize (.+)/.exec(memo)?.[1] ?? []);
  return database.atomic(async (query) => {
    for (const move of sent) await writeDown(query, move);
    const open = `select * from stake_tables where status in ('aberta', 'negociando', 'cobrando', 'correndo')`;
    for (const table of await query<Table>(open)) {
      const seats = await seatsOf(query, table);
      if (prizes.some((prize) => isSeatAt(table.id, prize) || seats.some(({ id }) => id === prize))) {
        await query(`update stake_tables set status = 'encerrada' where id = $1`, table.id);
        await forgetChat(query, table.id);
      } else await cancel(query, table);
    }
    const unknown: Move[] = [];
    const entries = new Set<string>();
    const back = new Set(sent.map(({ memo }) => memo));
    // The largest first: anybody can send a crumb with the memo of an entry, and the entry would pass for a second one.
    const largest = moves.filter(({ signature }) => !back.has(`refund ${signature}`)).sort((a, b) => Number(b.amount - a.amount));
    for (const move of largest) {
      const id = ASKED.exec(move.memo)?.[0];
      if (move.amount < 0n || !id || (await isAwaited(query, id))) continue;
      if (!move.memo.startsWith('{"mesa":')) unknown.push(move);
      // A wallet may have been asked twice.
      else if (entries.has(id)) await owe(query, `refund ${move.signature}`, move.wallet, move.amount, move.currency);
      else if (!prizes.some((prize) => isSeatAt(id, prize))) await owe(query, `refund ${id}`, move.wallet, move.amount, move.currency);
      entries.add(id);
    }
    const short = [];
    for (const table of new Set(prizes.map((prize) => prize.slice(0, SHARED)))) {
      const lack = await lackOf(query, table, largest);
      if (lack.amount > 0n) short.push(lack);
    }
    return { sent, owed: await query<Owed>('select * from payouts where paid = 0 and gift is null order by memo'), unknown, short };
  });
}

/** What a table that was won had to pay beyond its prizes that are known, and who has paid there. */
async function lackOf(query: Query, table: string, largest: Move[]): Promise<Books['short'][number]> {
  const entries = new Map<string, Pick<Move, 'wallet' | 'amount'>>();
  const known = await query<Seat>(`select * from stake_seats where id like $1 and status <> 'reservado'`, `${table}%`);
  for (const { id, wallet, amount } of known) entries.set(id, { wallet, amount: BigInt(amount!) });
  for (const move of largest) {
    const id = ASKED.exec(move.memo)?.[0];
    if (move.amount > 0n && id?.startsWith(table) && !entries.has(id)) entries.set(id, move);
  }
  let paid = 0n;
  for (const { memo, amount } of await query<Owed>('select * from payouts where memo like $1 or memo like $2', `prize ${table}%`, `refund ${table}%`)) {
    if (memo.startsWith('prize')) paid += BigInt(amount);
    else entries.delete(memo.replace('refund ', ''));
  }
  // Whoever had given up the seat gets the entry back as soon as a server finds it.
  for (const { id, status } of known) if (status === 'saiu') entries.delete(id);
  const pot = [...entries.values()].reduce((sum, { amount }) => sum + amount, 0n);
  return { table, amount: pot - feeOf(pot) - paid, wallets: [...entries.values()].map(({ wallet }) => wallet) };
}

/** What was sent last has arrived by then, or never will. A server that runs races meanwhile has not been stopped. */
async function needSilence({ read }: Database, chain: Chain): Promise<void> {
  const signs = async (): Promise<string> => JSON.stringify(await read(`select id, alive_at from stake_tables where status = 'correndo' order by id`));
  const before = await signs();
  const { value } = await chain.rpc.getLatestBlockhash({ commitment: 'confirmed' }).send();
  while ((await heightOf(chain)) <= value.lastValidBlockHeight) await pause(SECOND);
  if ((await signs()) !== before) throw new Error('A server works on this database. Stop it first.');
}

/** The oldest first. What names no purpose is nobody's business here. */
async function movesSince(chain: Chain, slot: number): Promise<Move[]> {
  const { rpc, tokens, treasury } = chain;
  const moves: Move[] = [];
  for (const currency of ['MUZZO', 'USDT'] as const) {
    const account = await accountOf(address(treasury), tokens[currency]);
    let before: Signature | undefined;
    do {
      const part = { commitment: 'finalized' as const, limit: PAGE, ...(before && { before }) };
      const page = await insist(() => rpc.getSignaturesForAddress(account, part).send());
      const since = page.filter((entry) => entry.slot > slot);
      before = since.length === PAGE ? since.at(-1)!.signature : undefined;
      await tenAtOnce(since.filter(({ memo, err }) => memo && !err), async ({ signature, slot: at, memo }) => {
        const moved = await insist(() => movedBy(chain, signature, tokens[currency]));
        const amount = moved.get(treasury) ?? 0n;
        const other = [...moved].find(([, change]) => change * amount < 0n);
        if (other) moves.push({ signature, slot: Number(at), memo: memo!.replace(/^\[\d+\] /, ''), wallet: other[0], amount, currency });
      });
    } while (before);
  }
  return moves.sort((a, b) => a.slot - b.slot);
}

async function insist<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 1; tries < TRIES; tries++) {
    try {
      return await ask();
    } catch {
      await pause(SECOND);
    }
  }
  return ask();
}

async function writeDown(query: Query, { memo, wallet, amount, currency, slot, signature }: Move): Promise<void> {
  const write = `insert into payouts (memo, wallet, amount, currency, paid, signature) values ($1, $2, $3, $4, $5, $6)
    on conflict (memo) do update set paid = $5, signature = $6, last_height = null`;
  await query(write, memo, wallet, String(-amount), currency, slot, signature);
  // Whoever paid twice has one of both back: the server may still look for them, and must take the other one for the entry.
  const [, second] = /^refund (\w+)$/.exec(memo) ?? [];
  if (second) await query('insert into payments (signature, memo) values ($1, $2) on conflict do nothing', second, wentBack(second));
  // Its group's payment may still be found, and must not rent it.
  await query('update sponsor_orders set refunded = 1 where id = $1', memo.replace(/^refund /, ''));
}

/** Whether the server will find out by itself what has come of it: it knows that it has asked for this. */
async function isAwaited(query: Query, id: string): Promise<boolean> {
  const find = `select id from stake_seats where id = $1 and state is not null union all
    select id from sponsor_groups where id = $1 union all select id from solo_entries where id = $1`;
  return (await query(find, id)).length > 0;
}
