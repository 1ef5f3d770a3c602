// Profiles: one nickname for one wallet, a change that is paid and never lost, photos that are nothing but photos.
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { confirmNick, createProfile, quoteNick, readProfile, savePhoto } from '../protocol/profile.ts';
import { confirmBurn } from '../protocol/burns.ts';
import { openApi, type Api } from '../server/api.ts';
import { countReferral } from '../server/boards/affiliates.ts';
import { enterRace } from '../server/boards/standings.ts';
import { PHOTOS } from '../server/profiles/face.ts';
import { forget } from '../server/profiles/forget.ts';
import { ART } from '../server/sponsors/offer.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

const create = (player: Player, api: Api, nick: string, ref = '') => player.ask(api, createProfile, { nick, pais: 'PT', ref });
const nickOf = async (player: Player, api: Api) => (await player.ask(api, readProfile, { wallet: player.wallet })).nick;

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  test('a nickname has one owner', async () => {
    const api = await openServer({ database: await database() });
    const [one, other] = [await Player.join(api), await Player.join(api)];
    expect(await nickOf(one, api)).toBe(null);
    const made = await Promise.allSettled([create(one, api, ' Gato '), create(other, api, 'gato')]);
    expect(made.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
    const [owner, late] = made[0].status === 'fulfilled' ? [one, other] : [other, one];
    const nick = (await nickOf(owner, api))!;
    expect(await create(owner, api, nick)).toMatchObject({ nick, pais: 'PT', trocaRaw: 1_000_000_000_000n });
    await expect(create(owner, api, 'Another')).rejects.toThrow('nickname already');
    // By nickname, by address, and never oneself.
    expect((await create(late, api, 'Late', nick.toUpperCase())).wallet).toBe(late.wallet);
    const third = await Player.join(api);
    await create(third, api, 'Third', third.wallet);
    expect((await owner.ask(api, readProfile, { wallet: owner.wallet })).indicacao).toMatchObject({ total: 1, aguardando: 1, pagas: 0 });
    expect((await third.ask(api, readProfile, { wallet: third.wallet })).indicacao.total).toBe(0);
  });

  test('another nickname is kept for whoever pays for it', async () => {
    const api = await openServer({ database: await database() });
    const [player, rival] = [await Player.join(api), await Player.join(api)];
    await expect(player.ask(api, quoteNick, { nick: 'Free' })).rejects.toThrow('create your profile');
    await create(player, api, 'Old');
    const quote = await player.ask(api, quoteNick, { nick: 'New' });
    expect(quote).toMatchObject({ rawAmount: 1_000_000_000_000n, trocaId: quote.queimaId });
    await expect(create(rival, api, 'new')).rejects.toThrow('taken');
    const assinatura = await player.burn(api, quote);
    const changed = await player.ask(api, confirmNick, { trocaId: quote.trocaId, assinatura });
    expect(changed).toMatchObject({ nick: 'New', stats: { queimadoRaw: 1_000_000_000_000n } });
    // Links with the old name go round: it stays the player's, and still brings others.
    await expect(create(rival, api, 'old')).rejects.toThrow('taken');
    await create(rival, api, 'Rival', 'Old');
    expect((await player.ask(api, readProfile, { wallet: player.wallet })).indicacao.total).toBe(1);
    const back = await player.ask(api, quoteNick, { nick: 'Old' });
    expect(await player.ask(api, confirmNick, { trocaId: back.trocaId, assinatura: await player.burn(api, back) })).toMatchObject({ nick: 'Old' });
  });
});

test('who wants to be forgotten is, and payments stay', async () => {
  const api = await openServer();
  const { database } = api.game;
  const [friend, player] = [await Player.race(api, 'Friend'), await Player.join(api)];
  /** A race for tokens, and what the friend is paid for bringing the player. */
  const race = (): Promise<void> =>
    database.atomic(async (query) => {
      await enterRace(query, 'global', player.wallet, { place: 1, field: 2 });
      await countReferral(query, player.wallet);
    });
  await create(player, api, 'Gato', 'Friend');
  const { foto } = await player.ask(api, savePhoto, { foto: url('webp', webp) });
  const [guest, rival] = [await Player.join(api), await Player.join(api)];
  await create(guest, api, 'Guest', 'Gato');
  await race();
  await database.atomic((query) =>
    query(`insert into leads (id, provider, subject, consent, name, nick, key, made_at) values ('L1', 'site', '7', '1', 'Ana', 'gato', 'gato', 0)`),
  );
  const places = () => database.read(`select player from championships where board = 'global' union all select id from leads`);

  // Two players may be called the same.
  expect(await forget(database, 'GATO')).toEqual(['L1', player.wallet]);
  expect(await places()).toHaveLength(2);
  for (const one of ['L1', player.wallet]) expect(await forget(database, one)).toEqual([one]);
  expect([await forget(database, 'Gato'), await places(), await nickOf(player, api)]).toEqual([[], [], null]);
  expect((await api.fetch(new Request(`http://game.test${foto}`))).status).toBe(404);

  // The name stays taken, by nobody: its old links would bring players to whoever had it.
  for (const one of [player, rival]) await expect(create(one, api, 'gato')).rejects.toThrow('taken');
  await create(rival, api, 'Rival', 'Gato');
  expect(await database.read(`select * from names where key = 'gato'`)).toEqual([]);
  // Whoever comes back begins anew, but is brought only once.
  expect((await create(player, api, 'Gato2', 'Friend')).indicacao.total).toBe(0);
  await race();
  await database.atomic((query) => countReferral(query, guest.wallet));
  expect(await database.read('select wallet from payouts')).toEqual([{ wallet: friend.wallet }]);
});

test('a paid nickname that was lost to an outage arrives with a number', async () => {
  const api = await openServer();
  const [player, rival] = [await Player.join(api), await Player.join(api)];
  await create(player, api, 'Old');
  const quote = await player.ask(api, quoteNick, { nick: 'Sixteen_letters_' });
  await player.burn(api, quote);
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * 60 * 60_000);
  await create(rival, api, 'sixteen_letters_');
  await player.ask(api, confirmBurn, { queimaId: quote.queimaId });
  clock.mockRestore();
  expect(await nickOf(player, api)).toBe('Sixteen_letters2');
});

/** As a browser's canvas gives them. */
const webp = readFileSync('tests/photos/transparent.webp');
const jpeg = readFileSync('tests/photos/blue.jpg');
const inWebp = (...chunks: Buffer[]): Buffer => Buffer.concat([webp.subarray(0, 12), ...chunks]);
const lossy = inWebp(webp.subarray(webp.indexOf('VP8 ')));
const lossless = inWebp(Buffer.from('VP8L\0\0\0\0/\xbf\xc0\x2f\0', 'latin1'), Buffer.alloc(20));
const scan = jpeg.indexOf(Buffer.from([0xff, 0xda]));
/** Browsers see 23,000 × 23,000 pixels: the harmless size lies in a comment, behind a marker that has no length. */
const size = jpeg.indexOf(Buffer.from([0xff, 0xc0]));
const bomb = Buffer.concat([
  jpeg.subarray(0, 2), Buffer.from('ffd00006fffe0015', 'hex'), jpeg.subarray(size, size + 19),
  jpeg.subarray(2, size + 5), Buffer.from('59d859d8', 'hex'), jpeg.subarray(size + 9),
]);
const changed = (bytes: Buffer, at: number, value: number): Buffer => Buffer.from(bytes).fill(value, at, at + 1);
const url = (kind: string, bytes: Buffer): string => `data:image/${kind};base64,${bytes.toString('base64')}`;

describe('a photo', () => {
  let api: Api;
  let player: Player;
  beforeAll(async () => {
    api = await openApi({});
    player = await Player.race(api, 'Luna');
  });
  afterAll(() => api.close());

  test('is shown as what it is, until it is removed', async () => {
    for (const [kind, bytes] of [['webp', webp], ['webp', lossy], ['webp', lossless], ['jpeg', jpeg]] as const) {
      const { foto } = await player.ask(api, savePhoto, { foto: url(kind, bytes) });
      const shown = await api.fetch(new Request(`http://game.test${foto}`));
      expect([shown.status, shown.headers.get('content-type')]).toEqual([200, `image/${kind}`]);
      expect(shown.headers.get('cache-control')).toContain('immutable');
      expect(shown.headers.get('x-content-type-options')).toBe('nosniff');
      expect(shown.headers.get('access-control-allow-origin')).toBe('*');
      expect(Buffer.from(await shown.arrayBuffer())).toEqual(bytes);
      expect((await api.fetch(new Request(`http://game.test${foto!.replace(PHOTOS, ART)}`))).status).toBe(404);
      // One from before it was refused.
      await api.game.database.atomic((query) => query(`update pictures set kind = 'jpeg', data = $1`, bomb.toString('base64')));
      expect((await api.fetch(new Request(`http://game.test${foto}`))).status).toBe(404);
      expect((await player.ask(api, savePhoto, { foto: null })).foto).toBe('');
      expect((await api.fetch(new Request(`http://game.test${foto}`))).status).toBe(404);
    }
  });

  test('is kept once for all who are taking it', async () => {
    const { foto } = await player.ask(api, savePhoto, { foto: url('webp', webp) });
    const lines = await Promise.all(Array.from({ length: 9 }, () => api.fetch(new Request(`http://game.test${foto}`))));
    const parts = await Promise.all(lines.map(async ({ body }) => (await body!.getReader().read()).value!));
    expect(new Set(parts.map(({ buffer }) => buffer)).size).toBe(1);
    expect(new Set(parts.map(({ byteOffset }) => byteOffset)).size).toBe(1);
  });

  test.each([
    ['a page', 'data:text/html;base64,PGI+'],
    ['a drawing that can hold scripts', url('svg+xml', Buffer.from('<svg/>'))],
    ['a page that calls itself a picture', url('webp', Buffer.from('<script>alert(1)</script>'.repeat(3)))],
    ['a picture of another kind', url('jpeg', webp)],
    ['a picture that unpacks to a gigabyte', url('webp', changed(webp, 25, 0x3f))],
    ['one that hides its size', url('jpeg', bomb)],
    ['one that is painted over thousands of times', url('jpeg', Buffer.concat([jpeg.subarray(0, -2), ...Array(2000).fill(jpeg.subarray(scan, scan + 10)), jpeg.subarray(-2)]))],
    ['a film', url('webp', changed(webp, 20, 2))],
    ['a cut one', url('jpeg', jpeg.subarray(0, 300))],
    ['an address', 'https://elsewhere.example/me.webp'],
    ['too much', url('webp', Buffer.concat([webp, Buffer.alloc(200_000)]))],
  ])('is not %s', async (what, foto) => {
    await expect(player.ask(api, savePhoto, { foto })).rejects.toThrow(what === 'too much' ? what : /image/i);
  });
});
