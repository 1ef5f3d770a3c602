// Ranked races: only what the server saw counts, and once; a winner's post is paid for.
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { build as Build } from 'esbuild';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { content } from '../content/content.ts';
import { readStyleBoard } from '../protocol/boards.ts';
import { issueRace, readBonus, sendRace, sharePost, type RankedRace } from '../protocol/ranked.ts';
import { readProfile } from '../protocol/profile.ts';
import { openApi, type Api } from '../server/api.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { drive, openServer, Player } from './server-fixture.ts';

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

const issue = (player: Player, api: Api) => player.ask(api, issueRace, { track: 'seoul', driver: 'luna', field: 4 });
const send = (player: Player, api: Api, { raceId }: RankedRace, log: RaceLog) => player.ask(api, sendRace, { raceId, log });

test.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('a race counts once, on %s', async (_, database) => {
  const api = await openServer({ database: await database() });
  const [player, other] = [await Player.race(api, 'Luna'), await Player.race(api, 'Whale')];
  const race = await issue(player, api);
  expect(race.race).toMatchObject({ track: 'seoul', driver: 'luna', field: 4, laps: 3, upgrades: { engine: 0 } });
  const { log, place } = drive(race);

  await expect(send(other, api, race, log)).rejects.toThrow('issued to another player');
  const sent = await Promise.allSettled([1, 2, 3].map(() => send(player, api, race, log)));
  const answers = sent.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
  expect(answers).toMatchObject([{ contabilizada: true, place, pontos: [8, 2, 1, 0][place - 1] }]);
  await expect(send(player, api, race, log)).rejects.toMatchObject({ code: 'JA_ENVIADA', message: /ja foi enviada/ });
  // Whoever lost the answer finds it here.
  expect(await player.ask(api, readBonus, { raceId: race.raceId })).toMatchObject({ ...answers[0], compartilhado: false });

  const { arcade } = await player.ask(api, readProfile, { wallet: player.wallet });
  expect(arcade).toMatchObject({ corridas: 1, pontos: answers[0]!.pontos });
  const { volta, geral } = await player.ask(api, readStyleBoard, {});
  expect([volta, geral]).toMatchObject([[{ nick: 'Luna', valor: 1 }], [{ wallet: player.wallet }]]);
});

describe('in words', () => {
  let api: Api;
  let player: Player;
  let race: RankedRace;
  let log: RaceLog;
  beforeAll(async () => {
    api = await openApi({});
    player = await Player.race(api, 'Luna');
    race = await issue(player, api);
    log = drive(race).log;
  });
  afterAll(() => api.close());

  test.each<[string, (log: RaceLog) => RaceLog | Promise<RaceLog>, string]>([
    ['another seed', (sent) => ({ ...sent, h: { ...sent.h, seed: sent.h.seed + 1 } }), 'not the race that was issued'],
    ['a smaller field', (sent) => ({ ...sent, h: { ...sent.h, field: 1 } }), 'not the race that was issued'],
    ['bought levels', (sent) => ({ ...sent, h: { ...sent.h, upgrades: { ...sent.h.upgrades, engine: 5 } } }), 'not the race that was issued'],
    ['seats with levels', (sent) => ({ ...sent, h: { ...sent.h, humans: ['luna'], upgradesPorVaga: [{ ...sent.h.upgrades, engine: 5 }] } }), 'not the race that was issued'],
    ["another race's log", async () => drive(await issue(player, api)).log, 'not the race that was issued'],
    ['other rules', (sent) => ({ ...sent, h: { ...sent.h, v: 19 } }), 'Reload the page'],
    ['one tick', (sent) => ({ ...sent, n: 1 }), 'did not cross the line'],
    ['a last corner missing', (sent) => ({ ...sent, n: sent.n - 200 }), 'did not cross the line'],
    ['more ticks than input', (sent) => ({ ...sent, n: 43_200 }), 'is broken'],
    ['no log at all', () => ({}) as RaceLog, 'Reload the page'],
    ['a million of everything', (sent) => ({ ...sent, h: { ...sent.h, humans: Array(100_000).fill('luna') } }), 'not the race that was issued'],
  ])('a log with %s is refused', async (_, change, message) => {
    await expect(send(player, api, race, await change(log))).rejects.toThrow(message);
  });

  test('a race that was never issued, a car that is not owned, a track that is not there', async () => {
    await expect(send(player, api, { ...race, raceId: 'x'.repeat(100) }, log)).rejects.toThrow('not issued');
    await expect(player.ask(api, issueRace, { track: 'seoul', driver: 'mev' })).rejects.toThrow('a vehicle you own');
    await expect(player.ask(api, issueRace, { track: 'nowhere', driver: 'luna' })).rejects.toThrow('no such track');
    await expect(issue(await Player.join(api), api)).rejects.toThrow('Create your driver profile first');
    await expect(player.ask(api, sendRace, { raceId: 'y'.repeat(900), log })).rejects.toThrow(/^.{0,60}$/);
  });

  test('whoever sends many logs keeps nobody else waiting', async () => {
    const crowd = await Player.race(api, 'Crowd');
    const races = await Promise.all(Array.from({ length: 24 }, () => issue(crowd, api)));
    const told: string[] = [];
    const judged = () => told.filter((words) => words === 'Your car did not cross the line.').length;
    const all = races.map(({ raceId, race: { seed } }) =>
      send(crowd, api, { raceId, race: race.race }, { ...log, h: { ...log.h, seed }, n: log.n - 200 }).catch((error: Error) => told.push(error.message)),
    );
    await expect(send(player, api, race, { ...log, n: 1 })).rejects.toThrow('did not cross the line');
    expect(judged()).toBeLessThan(4);
    await Promise.all(all);
    // What waits fills the memory.
    expect([judged(), told.length]).toEqual([20, 24]);
  });

  test('a log with an altered tick counts as the race that it now is, whatever was refused before', async () => {
    const change = (alter: (tick: number, at: number) => number): RaceLog => {
      const ticks = Buffer.from(log.i!, 'base64').map(alter);
      return { ...log, i: Buffer.from(ticks).toString('base64') };
    };
    const released = change((tick, at) => (at < 400 ? tick : 0));
    await expect(send(player, api, race, released)).rejects.toThrow('did not cross the line');
    const altered = change((tick, at) => (at < log.n - 60 ? tick : tick ^ replay.BIT.fire));
    const { heroPosition, cars } = replay.replay(sim, content, altered);
    expect(cars[0]!.finished).toBe(true);
    expect(await send(player, api, race, altered)).toMatchObject({ contabilizada: true, place: heroPosition });
  });
});

test('a thread that could not be built is built for the next race', async () => {
  const { build } = await vi.importActual<{ build: typeof Build }>('esbuild');
  vi.resetModules();
  vi.doMock('esbuild', () => ({ build: vi.fn(build).mockRejectedValueOnce(new Error('out of memory')) }));
  const { judged } = await import('../server/ranked/threads.ts');
  const nothing = { issued: {}, log: {} } as never;
  await expect(judged('luna', nothing)).rejects.toThrow('out of memory');
  expect(await judged('luna', nothing)).toMatchObject({ no: /Reload the page/ });
});

test('a post with the code is paid for, once, and only the share networks are asked', async () => {
  const seen: string[] = [];
  let post = '';
  const network = createServer((request, response) => {
    seen.push(request.url!);
    if (request.url!.includes('moved')) response.writeHead(302, { location: 'http://169.254.0.1/' }).end();
    else response.end(post + decodeURIComponent(decodeURIComponent(request.url!)));
  }).listen(0);
  onTestFinished(() => void network.close());
  await once(network, 'listening');
  const reader = `http://127.0.0.1:${(network.address() as AddressInfo).port}/?url=`;
  const api = await openServer({ networks: { 'posts.example': reader } });
  const player = await Player.race(api, 'Luna');
  const won = async (code: string): Promise<string> => {
    const { raceId } = await issue(player, api);
    const win = `update ranked_races set place = 1, points = 8, bonus = '5000000000', code = $1 where id = $2`;
    await api.game.database.atomic((query) => query(win, code, raceId));
    return raceId;
  };
  const [A, B, C, D] = ['A', 'B', 'C', 'D'].map((letter) => `ZNK${letter.repeat(10)}`) as [string, string, string, string];
  const raceId = await won(A);
  const claim = (url: string, race = raceId) => player.ask(api, sharePost, { raceId: race, url });

  for (const link of ['', 'http://posts.example/1', 'https://elsewhere.example/1', 'https://not-posts.example/1', 'https://posts.example:444/1', 'file:///etc/passwd', 'https://x@posts.example/1']) {
    expect(await claim(link)).toMatchObject({ ok: false, motivo: /Could not open/ });
  }
  expect(seen).toEqual([]);
  expect(await claim('https://posts.example/moved')).toMatchObject({ ok: false });
  for (const link of ['1', A, `%5A${A.slice(1)}`, `1?${A}`, `1#${A}`]) {
    expect(await claim(`https://posts.example/${link}`)).toMatchObject({ ok: false, motivo: expect.stringContaining(A) });
  }
  const second = await won(B);
  post = `I just won ${A} ${B}`;
  for (const race of [raceId, second]) expect(await claim('https://posts.example/1', race)).toMatchObject({ ok: false, motivo: /One post for each race/ });
  post = `${'x'.repeat(100_000)} I just won ${A}, ${A}`;
  const before = seen.length;
  const [first, again] = await Promise.all([claim('https://posts.example/1'), claim('https://www.posts.example/1/?s=20')]);
  expect([first, again]).toMatchObject([{ ok: true }, { ok: true, ja: true }]);
  // However many claims a player sends at once, one post is read at a time.
  expect(seen.length).toBe(before + 1);
  post = B;
  expect(await claim('https://posts.example/s/1', second)).toMatchObject({ ok: false, motivo: /ja foi usado/ });
  expect(await player.ask(api, readBonus, { raceId })).toMatchObject({ compartilhado: true, estado: 'pago', shareCode: '' });
  const owed = await api.game.database.atomic((query) => query('select wallet, amount from payouts'));
  expect(owed).toEqual([{ wallet: player.wallet, amount: '5000000000' }]);
  // Networks that number their posts show one under every name, and some under a second address.
  const [third, fourth] = [await won(C), await won(D)];
  post = C;
  expect(await claim('https://posts.example/luna/status/7', third)).toMatchObject({ ok: true });
  post = D;
  for (const link of ['luna/status/7/photo/1', 'rita/status/7']) {
    expect(await claim(`https://posts.example/${link}`, fourth)).toMatchObject({ ok: false, motivo: /ja foi usado/ });
  }
  await expect((await Player.join(api)).ask(api, sharePost, { raceId, url: 'https://posts.example/1' })).rejects.toThrow('no bonus');
});
