// Ranked races: issued once, accepted once. What counts is what the server sees when it runs the log again.
import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import { content } from '../../content/content.ts';
import { championshipPoints } from '../../content/points.ts';
import type { RankedRace } from '../../protocol/ranked.ts';
import { RULES_VERSION, type RaceHeader } from '../../sim/header.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import type { Job } from '../answers.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { oneByOne } from '../one-by-one.ts';
import { Refusal } from '../refusal.ts';
import type { Ride } from './judge.ts';
import { judged } from './threads.ts';

/** `player`: a wallet, or the lead of a sign-up. `place` is null until the race is accepted. */
export const RACES = [
  `create table if not exists ranked_races (
    id text primary key,
    player text not null,
    header text not null,
    issued_at bigint not null,
    place bigint,
    points bigint,
    bonus text,
    code text,
    post text unique
  )`,
  'create index if not exists ranked_races_by_age on ranked_races (issued_at)',
];

export interface Race {
  id: string;
  player: string;
  header: string;
  issued_at: number;
  place: number | null;
  points: number;
  /** Base units, paid for a post that holds `code`. */
  bonus: string;
  code: string | null;
  /** The post that it was paid for. */
  post: string | null;
}

const FIELD = 4;
const NO_UPGRADES = { engine: 0, tires: 0, armor: 0, nitro: 0 };
/** Milliseconds: for how long an issued race can be sent, and for how long its outcome is remembered. */
const OPEN = 24 * 60 * 60_000;
const REMEMBERED = 30 * OPEN;

export async function issue(query: Query, player: string, track: string, driver: string): Promise<RankedRace> {
  const laps = content.TRACKS.find(({ id }) => id === track)?.laps;
  if (!laps) throw new Refusal('BAD_REQUEST', 'There is no such track.');
  const race = { track, seed: randomInt(2 ** 32), driver, field: FIELD, laps, upgrades: NO_UPGRADES };
  const id = randomUUID();
  const insert = 'insert into ranked_races (id, player, header, issued_at) values ($1, $2, $3, $4)';
  await query(insert, id, player, JSON.stringify({ v: RULES_VERSION, ...race } satisfies RaceHeader), Date.now());
  return { raceId: id, race };
}

export interface Sender {
  game: Game;
  /** Of the players who send logs here, whose race it is. */
  mine(player: string): boolean;
  /** What it earns apart from points. */
  bonusOf(ride: Ride): bigint;
  /** Enters it on the boards, in one piece with its acceptance. */
  enter(query: Query, player: string, ride: Ride & { track: string; field: number }): Promise<void>;
}

/** A log that comes again waits for the outcome of the first one. */
export const accept = (sender: Sender, raceId: string, log: RaceLog): Promise<Race> =>
  oneByOne(raceId, () => check(sender, raceId, log));

async function check({ game: { database }, mine, bonusOf, enter }: Sender, raceId: string, log: RaceLog): Promise<Race> {
  const race = await raceOf(database.read, raceId);
  if (!race || (race.place === null && race.issued_at < Date.now() - OPEN)) {
    throw new Refusal('NOT_FOUND', 'This race was not issued, or too long ago.');
  }
  if (!mine(race.player)) throw new Refusal('BAD_REQUEST', 'This race was issued to another player.');
  if (race.place !== null) throw sentBefore();

  const issued = JSON.parse(race.header) as RaceHeader;
  const verdict = await judged(race.player, { issued, log });
  if ('no' in verdict) throw new Refusal('BAD_REQUEST', verdict.no);

  const { ride } = verdict;
  const bonus = bonusOf(ride);
  const code = bonus ? newCode() : null;
  const points = championshipPoints(ride.place, issued.field);
  return database.atomic(async (query) => {
    const score = `update ranked_races set place = $1, points = $2, bonus = $3, code = $4 where id = $5 and place is null returning *`;
    const [scored] = await query<Race>(score, ride.place, points, String(bonus), code, raceId);
    if (!scored) throw sentBefore();
    await enter(query, race.player, { ...ride, track: issued.track, field: issued.field });
    return scored;
  });
}

const newCode = (): string => `ZNK${randomBytes(5).toString('hex').toUpperCase()}`;
/** Finds all of them in a text. */
export const CODES = /ZNK[\dA-F]{10}/g;

export async function raceOf(query: Query, id: string): Promise<Race | undefined> {
  return (await query<Race>('select * from ranked_races where id = $1', id))[0];
}

export function resultOf({ place, points, bonus, code, post }: Race) {
  return { contabilizada: true, pontos: points, place, bonusMuzzoRaw: bonus, shareCode: (!post && code) || '' };
}

const sentBefore = (): Refusal => new Refusal('JA_ENVIADA', 'This race counts already: ja foi enviada.');

/** A few thousand at a time: others wait for the database. */
export const forgetOldRaces: Job = {
  pause: 60_000,
  async run({ database }) {
    const old = 'delete from ranked_races where id in (select id from ranked_races where issued_at < $1 limit 5000)';
    await database.atomic((query) => query(old, Date.now() - REMEMBERED));
  },
};
