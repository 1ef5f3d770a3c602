// The week's championship of style: four categories, and a champion over all of them.
import { content } from '../../content/content.ts';
import { give } from '../chain/gifts.ts';
import type { Query } from '../database.ts';
import { faceOf, type Face } from '../profiles/face.ts';
import { weekOf, type Contest } from './periods.ts';
import { PRIZES, raw } from './prizes.ts';
import { addValue, best, setValue, valueOf, type Tally } from './tallies.ts';

/** By place in each category. */
const POINTS = [10, 7, 5, 3, 2, 1];
const HOUR = 3_600_000;

/** A car's race, as the server saw it. */
interface Ride {
  track: string;
  /** Seconds. */
  driftTime: number;
  bestLap: number | null;
  takedowns: number;
  wipeouts: number;
}

export async function enterStyle(query: Query, player: string, { track, driftTime, bestLap, takedowns, wipeouts }: Ride): Promise<void> {
  const week = weekOf(Date.now()).id;
  await addValue(query, week, player, 'drift', Math.round(driftTime * 1000));
  await addValue(query, week, player, 'takedowns', takedowns);
  const run = wipeouts ? 0 : (await valueOf(query, week, player, 'run')) + 1;
  await setValue(query, week, player, 'run', run);
  await raise(query, week, player, 'streak', run);
  // What a lap leaves of an hour: more is better here too.
  if (bestLap) await raise(query, week, player, `lap ${track}`, HOUR - Math.round(bestLap * 1000));
}

async function raise(query: Query, week: string, player: string, what: string, value: number): Promise<void> {
  if (value > (await valueOf(query, week, player, what))) await setValue(query, week, player, what, value);
}

type Ranked = Tally & Face;

async function categories(query: Query, week: string, count: number) {
  const [drift, takedowns, streak] = [
    await best(query, week, 'drift', count),
    await best(query, week, 'takedowns', count),
    await best(query, week, 'streak', count),
  ];
  const records = new Map<string, Ranked>();
  for (const { id } of content.TRACKS) {
    const [holder] = await best(query, week, `lap ${id}`, 1);
    if (holder) records.set(holder.player, { ...holder, value: (records.get(holder.player)?.value ?? 0) + 1 });
  }
  return { drift, takedowns, streak, records: [...records.values()].toSorted((a, b) => b.value - a.value) };
}

/** All with points, best first. Equals are told apart by the better place in a category, in the order of the categories. */
function overall(lists: Ranked[][]): (Face & { player: string; points: number })[] {
  const players = new Map<string, Face & { player: string; points: number }>();
  for (const list of lists) {
    POINTS.slice(0, list.length).forEach((points, place) => {
      const row = list[place]!;
      players.set(row.player, { ...row, points: (players.get(row.player)?.points ?? 0) + points });
    });
  }
  return [...players.values()].toSorted((a, b) => b.points - a.points);
}

export const styleContest: Contest = {
  name: 'style',
  periodOf: weekOf,
  async award(query, week) {
    const [champion] = overall(Object.values(await categories(query, week, POINTS.length)));
    if (champion) await give(query, 'style', week, champion.player, raw(PRIZES.style));
  },
};

export async function styleBoard(query: Query, count: number) {
  const { id: week, ends } = weekOf(Date.now());
  const { drift, takedowns, streak, records } = await categories(query, week, Math.max(count, POINTS.length));
  const champions = [];
  for (const { player, points, ...face } of overall([drift, takedowns, streak, records]).slice(0, count)) {
    champions.push({
      pos: champions.length + 1,
      wallet: player,
      ...faceOf(face),
      pontos: points,
      drift_s: seconds(await valueOf(query, week, player, 'drift')),
      takedowns: await valueOf(query, week, player, 'takedowns'),
      sequencia: await valueOf(query, week, player, 'streak'),
      recordes: records.find((row) => row.player === player)?.value ?? 0,
    });
  }
  return {
    premio: PRIZES.style,
    fecha: ends,
    pontos: POINTS,
    geral: champions,
    drift: rows(drift, count, seconds),
    volta: rows(records, count),
    destruidor: rows(takedowns, count),
    imortal: rows(streak, count),
  };
}

const seconds = (milliseconds: number): number => Math.round(milliseconds / 100) / 10;

function rows(list: Ranked[], count: number, shown = (value: number): number => value) {
  return list.slice(0, count).map((row, index) => ({ pos: index + 1, ...faceOf(row), valor: shown(row.value) }));
}
