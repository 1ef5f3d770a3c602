// Races against the computer for an entry: ordered, paid, issued, judged. One entry is one race and at most one prize.
import { randomInt, randomUUID } from 'node:crypto';
import type { InferOutput } from 'valibot';
import { content } from '../../content/content.ts';
import { MODES, RAKE_PCT, type ModeDef } from '../../content/modes.ts';
import { orderEntry, settleRace, startEntry } from '../../protocol/solo.ts';
import { normaliseHeader, type RaceHeader } from '../../sim/header.ts';
import { answer, type Family } from '../answers.ts';
import { garageOf } from '../burns/garage.ts';
import { owe } from '../chain/payout.ts';
import { notYet } from '../chain/payment.ts';
import { ignoreRefusal, LOOK_FIRST } from '../chain/seek.ts';
import { lastHeight, transfers, type Transfer } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { oneByOne } from '../one-by-one.ts';
import { decide } from '../ranked/verdicts.ts';
import { Refusal } from '../refusal.ts';

/** `meta` is what the payment says it is for; `race_id` is told to the player alone, where `id` stands on the chain. */
const ENTRIES = [
  `create table if not exists solo_entries ( -- new columns: changes.ts
    id text primary key,
    wallet text not null,
    meta text not null,
    asked text,
    amount text not null,
    state text not null,
    last_height bigint not null,
    made_at bigint not null,
    look_at bigint not null,
    signature text,
    race_id text unique,
    header text,
    started_at bigint,
    prize text
  )`,
  'create index if not exists solo_entries_of_wallet on solo_entries (wallet, started_at)',
  'create index if not exists solo_entries_to_look_for on solo_entries (state, look_at)',
];

interface Entry extends Transfer {
  /** Base units. */
  amount: string;
  meta: string;
  asked: string | null;
  race_id: string | null;
  header: string | null;
  /** When the race was asked for: first, and last. Whoever loads the page anew before the green light gets it again. */
  started_at: number | null;
  issued_at: number | null;
  prize: string | null;
}

type Wanted = InferOutput<typeof orderEntry.sends>;

/** The raise round goes up to so many times the entry. */
const HIGHEST = 5;
/** Milliseconds in which a lost answer to the start can be asked for again: a page insists for twelve minutes. */
const AGAIN = 15 * 60_000;

const { finish, find } = transfers<Entry>({
  table: 'solo_entries',
  held: `select amount from solo_entries where prize is null and signature is not null`,
  chargeOf: (_, { amount, meta }) => ({ amount: BigInt(amount), memo: meta }),
  arrive: async () => undefined,
});

export const solo: Family = {
  tables: ENTRIES,
  jobs: [find],
  answers: [
    answer(orderEntry, ({ pedido, recusada, ...wanted }, { game, wallet }) => order(game, wallet, wanted, pedido, recusada)),
    answer(startEntry, ({ id, piloto, assinatura }, { game, wallet }) =>
      game.database.atomic((query) => start(query, wallet, id, piloto, assinatura)),
    ),
    answer(settleRace, async ({ result: { prize, raceId, log } }, { game }) => {
      try {
        if (!raceId || !log) throw new Refusal('NOT_FOUND', 'race not verified');
        return { paid: Number(await oneByOne(raceId, () => judge(game, raceId, log))) };
      } catch (error) {
        const { code, message } = error as Refusal;
        if (code !== 'BAD_REQUEST' && code !== 'NOT_FOUND') throw error;
        return { pending: Number(prize), reason: message };
      }
    }),
  ],
};

async function order(game: Game, wallet: string, wanted: Omit<Wanted, 'pedido' | 'recusada'>, asked?: string, refused?: string) {
  const mode = MODES[wanted.mode]!;
  // For a real token nobody can win a race without rivals.
  const fair = chainOf(game).test && mode.entry > 0 && wanted.bet >= mode.entry && wanted.bet <= mode.entry * HIGHEST;
  if (!fair || !content.TRACKS.some(({ id }) => id === wanted.stage)) throw new Refusal('BAD_REQUEST', 'There is no such race.');
  const known = await unraced(game.database.read, wallet);
  if (known && !known.signature && known.asked !== asked && known.id !== refused) await finish(game, known).catch(ignoreRefusal);
  const height = await lastHeight(game);

  return game.database.atomic(async (query) => {
    if (refused) await query(`update solo_entries set state = 'over' where id = $1 and wallet = $2 and state = 'open'`, refused, wallet);
    const waiting = await unraced(query, wallet);
    if (waiting?.signature) return tell(waiting, true);
    if (waiting && waiting.asked !== asked) throw notYet('Your last payment may still arrive. One moment, so that you never pay twice.');
    const now = Date.now();
    if (waiting) {
      await query('update solo_entries set last_height = $1, made_at = $2 where id = $3', height, now, waiting.id);
      return tell(waiting, false);
    }
    const id = randomUUID();
    const insert = `insert into solo_entries (id, wallet, meta, asked, amount, state, last_height, made_at, look_at)
      values ($1, $2, $3, $4, $5, 'open', $6, $7, $8) returning *`;
    const values = [id, wallet, JSON.stringify({ ...wanted, id }), asked ?? null, String(wanted.bet), height, now, now + LOOK_FIRST];
    return tell((await query<Entry>(insert, ...values))[0]!, false);
  });
}

const tell = ({ meta }: Entry, paga: boolean) => ({ ...(JSON.parse(meta) as Wanted & { id: string }), paga });

/** The entry that a wallet has paid, or may have, without racing for it. */
async function unraced(query: Query, wallet: string): Promise<Entry | undefined> {
  const find = `select * from solo_entries where wallet = $1 and started_at is null and (state = 'open' or signature is not null)
    order by made_at limit 1`;
  return (await query<Entry>(find, wallet))[0];
}

async function start(query: Query, wallet: string, id: string, driver: string, signature: string | null) {
  const [entry] = await query<Entry>('select * from solo_entries where id = $1 and wallet = $2', id, wallet);
  if (!entry || !(entry.signature ?? signature)) throw new Refusal('BAD_REQUEST', 'This entry is not paid.');
  if (entry.started_at && Date.now() - entry.started_at > AGAIN) throw new Refusal('BAD_REQUEST', 'This entry was already used in a race.');
  const { stage, mode } = JSON.parse(entry.meta) as Wanted;
  const issued = entry.header ? (JSON.parse(entry.header) as RaceHeader) : normaliseHeader({
    track: stage, seed: randomInt(2 ** 32), driver, field: MODES[mode]!.field,
    laps: content.TRACKS.find(({ id: track }) => track === stage)!.laps, upgrades: (await garageOf(query, wallet))[driver],
  });
  const raceId = entry.race_id ?? randomUUID();
  const write = 'update solo_entries set race_id = $1, header = $2, started_at = coalesce(started_at, $3), issued_at = $3 where id = $4';
  await query(write, raceId, JSON.stringify(issued), Date.now(), id);
  const { track, seed, field, laps, upgrades } = issued;
  return { raceId, race: { track, seed, driver: issued.driver, field, laps, upgrades } };
}

type Log = NonNullable<InferOutput<typeof settleRace.sends>['result']['log']>;

/** Base units that the race has won. */
async function judge(game: Game, raceId: string, log: Log): Promise<bigint> {
  const find = async (): Promise<Entry | undefined> =>
    (await game.database.read<Entry>('select * from solo_entries where race_id = $1', raceId))[0];
  const entry = await find();
  if (!entry || !chainOf(game).test) throw new Refusal('NOT_FOUND', 'race not verified');
  if (entry.prize !== null) return BigInt(entry.prize);
  if (!entry.signature) await finish(game, entry);
  // A payment is booked for one entry, and pays for no other.
  if (!entry.signature && !(await find())!.signature) throw new Refusal('BAD_REQUEST', 'This entry is not paid.');

  const { mode, bet } = JSON.parse(entry.meta) as Wanted;
  const issued = { id: raceId, player: entry.wallet, issuedAt: entry.issued_at ?? entry.started_at!, header: JSON.parse(entry.header!) as RaceHeader };
  return decide(game.database, issued, log, async (query, { place }) => {
    const prize = prizeOf(MODES[mode]!, bet, place);
    const write = 'update solo_entries set prize = $1 where id = $2 and prize is null returning id';
    const first = await query(write, String(prize), entry.id);
    if (first.length && prize) await owe(query, `solo ${entry.id}`, entry.wallet, prize);
    return prize;
  });
}

/** As the results show it: whoever raised the entry has raised the pot. */
function prizeOf({ field, payout }: ModeDef, bet: number, place: number): bigint {
  const pot = bet * field;
  return BigInt(Math.round((pot - Math.round((pot * RAKE_PCT) / 100)) * (payout?.[place - 1] ?? 0)));
}
