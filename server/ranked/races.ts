// Ranked races: issued once, accepted once. What counts is what the server sees when it runs the log again.
import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import { content } from '../../content/content.ts';
import { championshipPoints } from '../../content/points.ts';
import { MUZZO_BONUS } from '../../content/prices.ts';
import type { RankedRace } from '../../protocol/ranked.ts';
import { RULES_VERSION, type RaceHeader } from '../../sim/header.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import type { Job } from '../answers.ts';
import { weekOf } from '../boards/periods.ts';
import { enterRace } from '../boards/standings.ts';
import { enterStyle } from '../boards/style.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { oneByOne } from '../one-by-one.ts';
import { Refusal } from '../refusal.ts';
import type { Ride } from './judge.ts';
import { decide, FEW, VERDICTS, type Ridden } from './verdicts.ts';

/** `player`: a wallet, or the lead of a sign-up. `place` is null until the race is accepted. */
export const RACES = [
  `create table if not exists ranked_races ( -- new columns: changes.ts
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
  'create index if not exists ranked_races_of_player on ranked_races (player, issued_at)',
  ...VERDICTS,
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
const DAY = 24 * 60 * 60_000;
/** Milliseconds: for how long an issued race can be sent, and for how long its outcome is remembered. */
const OPEN = 7 * DAY;
const REMEMBERED = 30 * DAY;
/** Milliseconds after its end in which a week's last races still count for a prize: the next one's, as ever. */
const LATE = 60 * 60_000;

/** Stands before the id of a player who signed up without a wallet. */
const LEAD = 'lead ';
export const leadPlayer = (id: string): string => LEAD + id;
const isLead = (player: string): boolean => player.startsWith(LEAD);

export async function issue(query: Query, player: string, track: string, driver: string): Promise<RankedRace> {
  const laps = content.TRACKS.find(({ id }) => id === track)?.laps;
  if (!laps) throw new Refusal('BAD_REQUEST', 'There is no such track.');
  const race = { track, seed: randomInt(2 ** 32), driver, field: FIELD, laps, upgrades: NO_UPGRADES };
  const id = randomUUID();
  const forget = `delete from ranked_races where id in (
    select id from ranked_races where player = $1 and place is null order by issued_at desc limit 1000 offset ${FEW - 1}
  )`;
  await query(forget, player);
  const insert = 'insert into ranked_races (id, player, header, issued_at) values ($1, $2, $3, $4)';
  await query(insert, id, player, JSON.stringify({ v: RULES_VERSION, ...race } satisfies RaceHeader), Date.now());
  return { raceId: id, race };
}

/** Whoever knows its number may send a race: the page that raced it may have lost its session. */
export const accept = (game: Game, raceId: string, log: RaceLog): Promise<Race> =>
  // A log that comes again waits for the outcome of the first one.
  oneByOne(raceId, () => check(game, raceId, log));

async function check({ database, chain }: Game, raceId: string, log: RaceLog): Promise<Race> {
  const race = await raceOf(database.read, raceId);
  if (!race || (race.place === null && race.issued_at < Date.now() - OPEN)) {
    throw new Refusal('NOT_FOUND', 'The server did not start this race, or that was too long ago.');
  }
  if (race.place !== null) throw sentBefore();

  const { player, issued_at: issuedAt } = race;
  const header = JSON.parse(race.header) as RaceHeader;
  return decide(database, { id: raceId, player, issuedAt, header }, log, async (query, ride) => {
    const bonus = chain && !isLead(player) ? coinBonus(ride) : 0n;
    const code = bonus ? newCode() : null;
    const points = championshipPoints(ride.place, ride.field);
    const score = `update ranked_races set place = $1, points = $2, bonus = $3, code = $4 where id = $5 and place is null returning *`;
    const [scored] = await query<Race>(score, ride.place, points, String(bonus), code, raceId);
    if (!scored) throw sentBefore();
    await enter(query, player, ride);
    return scored;
  });
}

const newCode = (): string => `ZNK${randomBytes(5).toString('hex').toUpperCase()}`;
/** Finds all of them in a text. */
export const CODES = /ZNK[\dA-F]{10}/g;

/** For the winner alone. */
function coinBonus({ place, coins }: Ride): bigint {
  return place === 1 ? BigInt(Math.min(coins, MUZZO_BONUS.teto)) * BigInt(MUZZO_BONUS.porItemRaw) : 0n;
}

async function enter(query: Query, player: string, ride: Ridden): Promise<void> {
  if (isLead(player)) return enterRace(query, 'lead', player.slice(LEAD.length), ride);
  await enterRace(query, 'arcade', player, ride);
  // Nobody saves up a week of races for the next one's prize.
  if (weekOf(ride.endedAt).ends > Date.now() - LATE) await enterStyle(query, player, ride);
}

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
    const before = Date.now() - REMEMBERED;
    const races = 'delete from ranked_races where id in (select id from ranked_races where issued_at < $1 limit 5000)';
    const verdicts = 'delete from verdicts where race in (select race from verdicts where ended_at < $1 limit 5000)';
    for (const old of [races, verdicts]) await database.atomic((query) => query(old, before));
  },
};
