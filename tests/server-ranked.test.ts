// Ranked races: only what the server saw counts, and once; a winner's post is paid for.
import type { build as Build } from 'esbuild';
import { RULES_VERSION } from '../sim/header.ts';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { content } from '../content/content.ts';
import { readStyleBoard } from '../protocol/boards.ts';
import { issueRace, readBonus, sendRace, sharePost, type RankedRace } from '../protocol/ranked.ts';
import { readProfile } from '../protocol/profile.ts';
import { openApi, type Api } from '../server/api.ts';
import { weekOf } from '../server/boards/periods.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { drive, openServer, pass, Player } from './server-fixture.ts';
import { standIn } from './stand-in.ts';

const MINUTE = 60_000;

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

  // Whoever sends it: a page may have lost its session, or its wallet.
  const sent = await Promise.allSettled([other, player, other].map((sender) => send(sender, api, race, log)));
  const answers = sent.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
  expect(answers).toMatchObject([{ contabilizada: true, place, pontos: [8, 2, 1, 0][place - 1] }]);
  await expect(send(player, api, race, log)).rejects.toMatchObject({ code: 'JA_ENVIADA', message: /ja foi enviada/ });
  // Whoever lost the answer finds it here.
  expect(await other.ask(api, readBonus, { raceId: race.raceId })).toMatchObject({ ...answers[0], compartilhado: false });

  const next = await issue(player, api);
  drive(next);
  // The first race may have taken longer.
  pass(MINUTE);
  for (const _ of [1, 2]) await expect(send(player, api, next, log)).rejects.toThrow('not the race that the server started');

  const { arcade } = await player.ask(api, readProfile, { wallet: player.wallet });
  expect(arcade).toMatchObject({ corridas: 1, pontos: answers[0]!.pontos });
  const { volta, geral } = await player.ask(api, readStyleBoard, {});
  expect([volta, geral]).toMatchObject([[{ nick: 'Luna', valor: 1 }], [{ wallet: player.wallet }]]);
});

test('a race fills its time, and the next one does not end it', async () => {
  const api = await openServer();
  // A week's last day.
  pass(weekOf(Date.now()).ends - Date.now() - 24 * 60 * MINUTE);
  const player = await Player.race(api, 'Luna');
  const [first, beside] = [await issue(player, api), await issue(player, api)];
  const [{ log }, { log: logBeside }] = [drive(first), drive(beside)];
  const next = await issue(player, api);
  const { log: lastLog } = drive(next);
  pass(-10_000);
  await expect(send(player, api, next, lastLog)).rejects.toMatchObject({ code: 'NOT_YET' });
  pass(10_000);
  expect(await send(player, api, next, lastLog)).toMatchObject({ contabilizada: true });
  pass(6 * 24 * 60 * MINUTE);
  // By now the page has no session.
  player.token = '';
  expect(await send(player, api, first, log)).toMatchObject({ contabilizada: true });
  await expect(send(player, api, beside, logBeside)).rejects.toThrow('in another race at that time');
  // Nobody saves up races for the next week's prize.
  expect(await player.ask(api, readStyleBoard, {})).toMatchObject({ volta: [] });
});

describe('in words', () => {
  let api: Api;
  let player: Player;
  beforeAll(async () => {
    api = await openApi({});
    player = await Player.race(api, 'Luna');
  });
  afterAll(() => api.close());

  test.each<[string, (log: RaceLog) => RaceLog | Promise<RaceLog>, string]>([
    ['another seed', (sent) => ({ ...sent, h: { ...sent.h, seed: sent.h.seed + 1 } }), 'not the race that the server started'],
    ['a smaller field', (sent) => ({ ...sent, h: { ...sent.h, field: 1 } }), 'not the race that the server started'],
    ['bought levels', (sent) => ({ ...sent, h: { ...sent.h, upgrades: { ...sent.h.upgrades, engine: 5 } } }), 'not the race that the server started'],
    ['seats with levels', (sent) => ({ ...sent, h: { ...sent.h, humans: ['luna'], upgradesPorVaga: [{ ...sent.h.upgrades, engine: 5 }] } }), 'not the race that the server started'],
    ["another race's log", async () => drive(await issue(player, api)).log, 'not the race that the server started'],
    ['one tick', (sent) => ({ ...sent, n: 1 }), 'did not cross the line'],
    ['a last corner missing', (sent) => ({ ...sent, n: sent.n - 200 }), 'did not cross the line'],
    ['more ticks than input', (sent) => ({ ...sent, n: 43_200 }), 'is broken'],
    ['a thousand of everything', (sent) => ({ ...sent, h: { ...sent.h, humans: Array(1_000).fill('luna') } }), 'not the race that the server started'],
  ])('a log with %s is refused, and its race is over', async (_, change, message) => {
    const race = await issue(player, api);
    const { log } = drive(race);
    pass(12 * MINUTE);
    await expect(send(player, api, race, await change(log))).rejects.toThrow(message);
    await expect(send(player, api, race, log)).rejects.toMatchObject({ code: 'BAD_REQUEST', message: expect.stringContaining(message) });
  });

  test('a log of another version is left to other servers as long as there may be any', async () => {
    const race = await issue(player, api);
    const { log } = drive(race);
    const of = (v: unknown) => send(player, api, race, { ...log, h: { ...log.h, v: v as number } });
    for (const version of [RULES_VERSION - 1, RULES_VERSION + 1, undefined, { valueOf: 1, toString: 1 }]) await expect(of(version)).rejects.toMatchObject({ code: 'NOT_YET', message: /another version/ });
    pass(60 * MINUTE);
    await expect(of(RULES_VERSION - 1)).rejects.toMatchObject({ code: 'BAD_REQUEST', message: /another version/ });
    await expect(of(RULES_VERSION + 1)).rejects.toMatchObject({ code: 'NOT_YET' });
    expect(await of(RULES_VERSION)).toMatchObject({ contabilizada: true });
  });

  test('a race that was never issued, a car that is not owned, a track that is not there', async () => {
    const log = { m: 'ZNK1' } as RaceLog;
    await expect(player.ask(api, sendRace, { raceId: 'x'.repeat(100), log })).rejects.toThrow('did not start this race');
    await expect(player.ask(api, issueRace, { track: 'seoul', driver: 'mev' })).rejects.toThrow('a vehicle you own');
    await expect(player.ask(api, issueRace, { track: 'nowhere', driver: 'luna' })).rejects.toThrow('no such track');
    await expect(issue(await Player.join(api), api)).rejects.toThrow('Create your driver profile first');
    await expect(player.ask(api, sendRace, { raceId: 'y'.repeat(900), log })).rejects.toThrow(/^.{0,60}$/);
  });

  test('whoever sends many logs keeps nobody else waiting, and of races that never come the last twenty are kept', async () => {
    const [crowd, race] = [await Player.race(api, 'Crowd'), await issue(player, api)];
    const { log } = drive(race);
    const races: RankedRace[] = [];
    for (let i = 0; i < 24; i++) {
      races.push(await issue(crowd, api));
      pass(3 * MINUTE);
    }
    const told: string[] = [];
    const count = (words: string) => told.filter((message) => message.includes(words)).length;
    const all = races.map((issued) =>
      send(crowd, api, issued, { ...log, h: { ...log.h, seed: issued.race.seed }, n: log.n - 200 }).catch((error: Error) => told.push(error.message)),
    );
    await expect(send(player, api, race, { ...log, n: 1 })).rejects.toThrow('did not cross the line');
    expect(count('did not cross')).toBeLessThan(10);
    await Promise.all(all);
    expect([count('did not cross'), count('did not start this race')]).toEqual([20, 4]);
  });

  test('a log with an altered tick counts as the race that it now is', async () => {
    const race = await issue(player, api);
    const { log } = drive(race);
    const ticks = Buffer.from(log.i!, 'base64').map((tick, at) => (at < log.n - 60 ? tick : tick ^ replay.BIT.fire));
    const altered = { ...log, i: Buffer.from(ticks).toString('base64') };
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
  await expect(judged(nothing)).rejects.toThrow('out of memory');
  expect(await judged(nothing)).toMatchObject({ no: /not the race/ });
  // Nested so deeply that it can't be handed over.
  const log = JSON.parse('['.repeat(5000) + ']'.repeat(5000)) as never;
  expect(await judged({ issued: {} as never, log })).toMatchObject({ no: /is broken/ });
  expect(await judged(nothing)).toMatchObject({ no: /not the race/ });
});

test('a post with the code is paid for, once, and only the share networks are asked', async () => {
  const seen: string[] = [];
  let post = '';
  const network = await standIn((request, response) => {
    seen.push(request.url!);
    if (request.url!.includes('moved')) response.writeHead(302, { location: 'http://169.254.0.1/' }).end();
    else response.end(post + decodeURIComponent(decodeURIComponent(request.url!)));
  });
  const api = await openServer({ networks: { 'posts.example': `${network}/?url=` } });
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
