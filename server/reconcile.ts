// A backup that is restored still owes what was paid after it, and doesn't know what has come since. The chain knows both.
import { setTimeout as pause } from 'node:timers/promises';
import { address, type Signature } from '@solana/kit';
import { accountOf } from '../protocol/transactions.ts';
import { movedBy } from './chain/arrivals.ts';
import type { Chain, Currency } from './chain/chain.ts';
import { tenAtOnce } from './chain/node.ts';
import { heightOf } from './chain/payment.ts';
import { owe, type Owed } from './chain/payout.ts';
import type { Database, Query } from './database.ts';
import { chainOf, type Game } from './game.ts';
import { forgetChat } from './tables/chat.ts';
import { cancel } from './tables/ends.ts';
import { isSeatAt, seatsOf, type Table } from './tables/records.ts';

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
}

/** Before a server opens the database. All tables that it takes for open are over: won and paid, or every entry goes back. */
export async function reconcile(game: Game): Promise<Books> {
  const { database } = game;
  const chain = chainOf(game);
  await needSilence(database, chain);
  const [last] = await database.read<{ paid: number }>('select paid from payouts order by paid desc limit 1');
  const moves = await movesSince(chain, last?.paid ?? 0);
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
    for (const move of moves) {
      const id = ASKED.exec(move.memo)?.[0];
      if (move.amount < 0n || !id || (await isAwaited(query, id))) continue;
      if (!move.memo.startsWith('{"mesa":')) unknown.push(move);
      // A wallet may have been asked twice.
      else if (entries.has(id)) await owe(query, `refund ${move.signature}`, move.wallet, move.amount);
      else if (!prizes.some((prize) => isSeatAt(id, prize))) await owe(query, `refund ${id}`, move.wallet, move.amount);
      entries.add(id);
    }
    return { sent, owed: await query<Owed>('select * from payouts where paid = 0 and gift is null order by memo'), unknown };
  });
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
    on conflict (memo) do update set paid = $5, signature = $6`;
  await query(write, memo, wallet, String(-amount), currency, slot, signature);
  // Its group's payment may still be found, and must not rent it.
  await query('update sponsor_orders set refunded = 1 where id = $1', memo.replace(/^refund /, ''));
}

/** Whether the server will find out by itself what has come of it: it knows that it has asked for this. */
async function isAwaited(query: Query, id: string): Promise<boolean> {
  const find = `select id from stake_seats where id = $1 and state is not null union all
    select id from sponsor_groups where id = $1 union all select id from solo_entries where id = $1`;
  return (await query(find, id)).length > 0;
}
