// Boards: the right order and places, prizes once, friends that count.
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { readAffiliates, readArcadeBoard, readGlobalBoard, readStyleBoard } from '../protocol/boards.ts';
import { readProfile } from '../protocol/profile.ts';
import { boards } from '../server/boards/boards.ts';
import { placeOf } from '../server/boards/places.ts';
import { enterRace, rankOf, standingOf } from '../server/boards/standings.ts';
import { enterStyle } from '../server/boards/style.ts';
import { enterTokenRace } from '../server/boards/token-race.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  test('a championship goes by points, then wins, then fewer races, then who was first', async () => {
    const api = await openServer({ database: await database() });
    const luna = await Player.race(api, 'Luna');
    expect(await luna.ask(api, readArcadeBoard, {})).toEqual({ linhas: [], premios: [100_000, 100_000, 100_000] });
    const race = (player: string, ...places: number[]) =>
      api.game.database.atomic(async (query) => {
        for (const place of places) await enterRace(query, 'arcade', player, { place, field: 4 });
      });
    await race('first', 1);
    await race('second', 2, 2, 2, 2);
    await race('slower', 1, 4);
    await race('later', 1);
    await race('nothing', 4, 4);
    await race(luna.wallet, 1, 3);
    const { linhas } = await luna.ask(api, readArcadeBoard, {});
    expect(linhas.map(({ pos, wallet, pontos }) => [pos, wallet, pontos])).toEqual([
      [1, luna.wallet, 9], [2, 'first', 8], [3, 'later', 8], [4, 'slower', 8], [5, 'second', 8],
    ]);
    expect(linhas[0]).toMatchObject({ nick: 'Luna', pais: 'BR', foto: '', vitorias: 1, corridas: 2 });
    expect((await luna.ask(api, readArcadeBoard, { n: 2 })).linhas).toHaveLength(2);
    expect((await luna.ask(api, readProfile, { wallet: luna.wallet })).arcade).toMatchObject({ pos: 1, podios: 2 });
  });

  test('a place among thousands is the one that counting gives', async () => {
    const api = await openServer({ database: await database() });
    const { database: db } = api.game;
    const rows = Array.from({ length: 7000 }, (_, n) => {
      const player = { player: `w${n}`, points: n % 90, wins: n % 7, races: 7 };
      return `('arcade', '${player.player}', ${player.points}, ${player.wins}, 0, 7, '0', '${rankOf(player)}')`;
    });
    await db.atomic((query) => query(`insert into championships values ${rows.join()}`));
    const order = await db.read<{ player: string }>('select player from championships where points > 0 order by points desc, wins desc, rank');
    for (const index of [0, 1, 1999, 2000, 2001, 4321, order.length - 1]) {
      const standing = await standingOf(db.read, 'arcade', order[index]!.player);
      expect(await placeOf(api.game, 'arcade', standing)).toBe(index + 1);
    }
    expect(await placeOf(api.game, 'arcade', await standingOf(db.read, 'arcade', 'w90'))).toBe(0);
  });

  test('a week ends with one champion of style, who is paid once', async () => {
    const api = await openServer({ database: await database() });
    const [luna, whale] = [await Player.race(api, 'Luna'), await Player.race(api, 'Whale')];
    const ride = { track: 'seoul', driftTime: 12.34, bestLap: 40, takedowns: 2, wipeouts: 0 };
    await api.game.database.atomic(async (query) => {
      await enterStyle(query, luna.wallet, ride);
      await enterStyle(query, luna.wallet, { ...ride, wipeouts: 1, bestLap: 39.5 });
      await enterStyle(query, luna.wallet, ride);
      await enterStyle(query, whale.wallet, { ...ride, takedowns: 9, driftTime: 0, bestLap: 39.9 });
      await enterStyle(query, whale.wallet, { ...ride, takedowns: 0, driftTime: 0, bestLap: null });
    });
    const board = await luna.ask(api, readStyleBoard, {});
    const shown = (list: typeof board.drift) => list.map(({ nick, valor }) => [nick, valor]);
    expect([board.drift, board.volta, board.destruidor, board.imortal].map(shown)).toEqual([
      [['Luna', 37]], [['Luna', 1]], [['Whale', 9], ['Luna', 6]], [['Whale', 2], ['Luna', 1]],
    ]);
    expect(board.geral).toMatchObject([
      { pos: 1, nick: 'Luna', pontos: 34, drift_s: 37, takedowns: 6, sequencia: 1, recordes: 1 },
      { pos: 2, nick: 'Whale', pontos: 20, drift_s: 0, recordes: 0 },
    ]);

    const close = (): Promise<void> => boards.jobs![0]!.run(api.game);
    const owed = () => api.game.database.atomic((query) => query('select wallet, amount from payouts'));
    await close();
    expect(await owed()).toEqual([]);
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Number(board.fecha) + 3_600_000);
    await Promise.all([close(), close()]);
    await close();
    expect(await owed()).toEqual([{ wallet: luna.wallet, amount: '300000000000' }]);
    expect((await luna.ask(api, readStyleBoard, {})).geral).toEqual([]);
    clock.mockRestore();
  });

  test('a friend counts with the first race for tokens; a prize takes more than ten of them', async () => {
    const api = await openServer({ database: await database() });
    const [star, other] = [await Player.race(api, 'Star'), await Player.race(api, 'Other')];
    const friends = Array.from({ length: 21 }, (_, n) => `friend${n}`);
    await api.game.database.atomic(async (query) => {
      for (const [index, friend] of friends.entries()) {
        const insert = `insert into profiles (wallet, nick, country, made_at, referrer) values ($1, $1, 'BR', 0, $2)`;
        await query(insert, friend, index < 11 ? star.wallet : other.wallet);
        for (const place of [1, 2]) await enterTokenRace(query, friend, { place, field: 4, won: 5n });
      }
    });
    const board = await star.ask(api, readAffiliates, {});
    expect(board).toMatchObject({ minimo: 10, bonusRaw: 10_000_000_000n, premioPorVencedorRaw: 250_000_000_000n });
    expect(board.linhas).toMatchObject([{ nick: 'Star', validadas: 11, elegivel: true }, { nick: 'Other', validadas: 10, elegivel: false }]);
    const { indicacao } = await star.ask(api, readProfile, { wallet: star.wallet });
    expect(indicacao).toMatchObject({ total: 11, aguardando: 0, pagas: 11, ganhoRaw: 110_000_000_000n });
    expect((await star.ask(api, readGlobalBoard, { n: 1 })).linhas).toMatchObject([{ pontos: 10, vitorias: 1, corridas: 2, premioRaw: 10n }]);

    const clock = vi.spyOn(Date, 'now').mockReturnValue(board.fim + 120_000);
    await boards.jobs![0]!.run(api.game);
    const prizes = `select wallet, amount from payouts where memo like 'affiliates%'`;
    expect(await api.game.database.atomic((query) => query(prizes))).toEqual([{ wallet: star.wallet, amount: '250000000000' }]);
    clock.mockRestore();
  });
});
