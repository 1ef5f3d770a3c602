// Players of the server's own, on a test chain alone: they fill a table, haggle, chat, and pay from wallets of their own by
// the road that everybody takes. What they do next follows from the table, so a restart doesn't confuse them.
import { address, getBase64EncodedWireTransaction, type KeyPairSigner } from '@solana/kit';
import { content } from '../../content/content.ts';
import { stakeMeta } from '../../protocol/tables.ts';
import { transactionOf } from '../../protocol/transactions.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import type { Job } from '../answers.ts';
import { purseOf } from '../chain/purse.ts';
import { ignoreRefusal } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { say } from './chat.ts';
import { charge, pay } from './entries.ts';
import { baseOf, modeOf, seatOf, seatsOf, type Seat, type Table } from './records.ts';
import { leave, sit } from './seats.ts';
import { answerOffer, propose } from './stake.ts';

/** How likely each is in a round of a second. */
const CHANCE = { sit: 0.4, propose: 0.03, answer: 0.5, pay: 0.4, talk: 0.5 };
/** Base units: what they carry, and no more than that will they race for. */
const MEANS = 1_000_000_000_000n;

const WORDS = {
  sit: ['is this seat taken?', 'evening, zinkos', 'warm engine, cold nose', 'deal me in', 'same grid as last night?'],
  propose: ['let us make it interesting', 'I smell tuna money', 'double or nap'],
  yes: ['I am in', 'fine by me. first corner is mine', 'my human pays for this'],
  no: ['base is enough for me', 'not with these tyres'],
  pay: ['paid. start the lights', 'my claws are on the wheel', 'tick tock zinko'],
};

const happens = (chance: number): boolean => Math.random() < chance;
const oneOf = <Thing>(things: readonly Thing[]): Thing => things[Math.floor(Math.random() * things.length)]!;

export const playRobots: Job = {
  pause: 1_000,
  async run(game) {
    const robots = game.chain?.robots;
    if (!robots?.size) return;
    const { read } = game.database;
    for (const table of await read<Table>(`select * from stake_tables where status in ('aberta', 'negociando', 'cobrando') and rules = $1`, RULES_VERSION)) {
      const seats = await seatsOf(read, table);
      const seated = seats.filter(({ wallet }) => robots.has(wallet));
      const alone = seated.length === seats.length;
      if (!alone && seats.length < modeOf(table).field && happens(CHANCE.sit)) await comeIn(game, table, seats).catch(ignoreRefusal);
      for (const seat of seated) {
        const act = alone ? (query: Query) => leave(query, table.id, seat.wallet) : haggle(table, seat);
        if (act) await game.database.atomic(act).catch(ignoreRefusal);
        const owes = table.status === 'cobrando' && seat.status === 'reservado' && !alone;
        if (owes && happens(CHANCE.pay)) await payEntry(game, table, seat, robots.get(seat.wallet)!).catch(ignoreRefusal);
      }
    }
  },
};

async function comeIn({ database, chain }: Game, table: Table, seats: Seat[]): Promise<void> {
  const free = content.DRIVERS.filter(({ id }) => seats.every(({ driver }) => driver !== id));
  for (const wallet of chain!.robots.keys()) {
    if (await seatOf(database.read, wallet)) continue;
    return database.atomic(async (query) => {
      const { table_id } = await sit(query, wallet, table.mode, oneOf(free).id);
      await talk(query, table_id, wallet, 'sit');
    });
  }
}

/** What it has to say about the stake, if anything. */
function haggle(table: Table, { wallet, answer }: Seat): ((query: Query) => Promise<void>) | null {
  if (table.status !== 'negociando') return null;
  if (!table.offer) {
    if (!happens(CHANCE.propose)) return null;
    return async (query) => {
      await propose(query, table.id, wallet, baseOf(table) * BigInt(oneOf([2, 2, 3, 5])));
      await talk(query, table.id, wallet, 'propose');
    };
  }
  if (answer !== null || !happens(CHANCE.answer)) return null;
  const accepts = BigInt(table.offer) <= MEANS;
  return async (query) => {
    await talk(query, table.id, wallet, accepts ? 'yes' : 'no');
    await answerOffer(query, table.id, wallet, accepts);
  };
}

async function payEntry(game: Game, table: Table, seat: Seat, robot: KeyPairSigner): Promise<void> {
  // It has paid, or a server ended before it could: then the chain tells.
  if (seat.state === 'open') return pay(game, table.id, seat.wallet, null);
  const { rpc, token, treasury } = chainOf(game);
  const charged = await charge(game, table.id, seat.wallet);
  await earn(game, robot, charged.rawAmount);
  const payment = { token, from: robot, to: address(treasury), amount: charged.rawAmount, memo: JSON.stringify(stakeMeta(charged)) };
  const transaction = await transactionOf(payment, (await rpc.getLatestBlockhash().send()).value.blockhash);
  await rpc.sendTransaction(getBase64EncodedWireTransaction(transaction), { encoding: 'base64' }).send();
  await game.database.atomic((query) => talk(query, table.id, seat.wallet, 'pay'));
}

async function earn(game: Game, { address: wallet }: KeyPairSigner, needed: bigint): Promise<void> {
  const chain = chainOf(game);
  const purse = (await purseOf(chain, wallet)) ?? 0n;
  if (purse < needed) await chain.answer({ method: 'requestAirdrop', params: [wallet, 0] });
}

async function talk(query: Query, id: string, wallet: string, about: keyof typeof WORDS): Promise<void> {
  if (happens(CHANCE.talk)) await say(query, id, wallet, oneOf(WORDS[about]));
}
