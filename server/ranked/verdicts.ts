// Decides what a race was worth, for every kind of race that a server issues and a player sends back as a log. A player
// races one at a time, by the server's clock, and is told the same however often they ask.
import { clamp, DT, toI32 } from '../../maths/numbers.ts';
import { RULES_VERSION, type RaceHeader } from '../../sim/header.ts';
import { MAX_TICKS, type RaceLog } from '../../sim/recorder.ts';
import type { Database, Query } from '../database.ts';
import { oneByOne } from '../one-by-one.ts';
import { Refusal } from '../refusal.ts';
import type { Ride } from './judge.ts';
import { judged } from './threads.ts';

/** `refusal` is why it doesn't count; null for a race that does. */
export const VERDICTS = [
  `create table if not exists verdicts ( -- new columns: changes.ts
    race text primary key,
    player text not null,
    began_at bigint not null,
    ended_at bigint not null,
    refusal text
  )`,
  'create index if not exists verdicts_of_player on verdicts (player, ended_at)',
  'create index if not exists verdicts_by_age on verdicts (ended_at)',
];

/** Milliseconds by which two servers' clocks may differ. A page takes longer than its race: it loads it first. */
const SLACK = 5_000;
/** Milliseconds for which servers of two releases may work side by side. */
const RELEASE = 60 * 60_000;
/** How many races of a player are remembered that don't count, or not yet. */
export const FEW = 20;

export interface Issued {
  id: string;
  player: string;
  /** Milliseconds since 1970. */
  issuedAt: number;
  header: RaceHeader;
}

export type Ridden = Ride & { track: string; field: number; endedAt: number };

/** `count` runs once, in one piece with the verdict. Whatever doesn't count is refused. */
export const decide = <Result>(
  database: Database,
  race: Issued,
  log: RaceLog,
  count: (query: Query, ride: Ridden) => Promise<Result>,
): Promise<Result> =>
  oneByOne(race.player, async () => {
    const { id, player, issuedAt, header } = race;
    const endedAt = issuedAt + Math.round(clamp(toI32(log.n), 0, MAX_TICKS) * DT * 1000);
    const time: Time = { id, player, issuedAt, endedAt };
    await check(database.read, time);
    if (log.h?.v !== RULES_VERSION) {
      // During a release the next server may know it.
      const known = toI32(log.h?.v) > RULES_VERSION || issuedAt > Date.now() - RELEASE;
      throw new Refusal(known ? 'NOT_YET' : 'BAD_REQUEST', 'This race was driven in another version of the game. Reload the page.');
    }
    if (endedAt > Date.now() + SLACK) throw new Refusal('NOT_YET', 'This race is not over yet.');

    const verdict = await judged({ issued: header, log });
    if ('no' in verdict) {
      await database.atomic((query) => remember(query, time, verdict.no));
      throw new Refusal('BAD_REQUEST', verdict.no);
    }
    return database.atomic(async (query) => {
      // Another server may have judged one meanwhile.
      await check(query, time);
      await remember(query, time, null);
      return count(query, { ...verdict.ride, track: header.track, field: header.field, endedAt });
    });
  });

interface Time extends Omit<Issued, 'header'> {
  endedAt: number;
}

async function check(query: Query, { id, player, issuedAt, endedAt }: Time): Promise<void> {
  const [known] = await query<{ refusal: string | null }>('select refusal from verdicts where race = $1', id);
  if (known?.refusal) throw new Refusal('BAD_REQUEST', known.refusal);
  const other = 'select race from verdicts where player = $1 and race <> $2 and ended_at > $3 and began_at < $4 limit 1';
  const [meanwhile] = await query(other, player, id, issuedAt + SLACK, endedAt - SLACK);
  if (meanwhile) throw new Refusal('BAD_REQUEST', 'You were in another race at that time.');
}

async function remember(query: Query, { id, player, issuedAt, endedAt }: Time, refusal: string | null): Promise<void> {
  const insert = 'insert into verdicts (race, player, began_at, ended_at, refusal) values ($1, $2, $3, $4, $5) on conflict do nothing';
  await query(insert, id, player, issuedAt, endedAt, refusal);
  // The longest stay: they took most time to judge, and nobody may have that done again and again.
  const forget = `delete from verdicts where race in (
    select race from verdicts where player = $1 and refusal is not null order by ended_at - began_at desc limit 1000 offset ${FEW}
  )`;
  if (refusal) await query(forget, player);
}
