// A race at a table on the page: with the real server, and with one that says only what a test wants.
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { content } from '../../content/content.ts';
import { REFUSED, TABLE_SOCKET, ticksOf, UNKNOWN, type SentByServer, type TableStartMessage } from '../../protocol/table-race.ts';
import { command } from '../../race/table/ticks.ts';
import { Room } from '../../server/tables/room.ts';
import { fingerprint } from '../../sim/fingerprint.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { BIT, encodeBytes } from '../../sim/input.ts';
import type { Race } from '../../sim/race.ts';
import { replay } from '../../sim/replay.ts';
import { sim } from '../../sim/sim.ts';
import { Player } from '../player.ts';
import { LINES } from '../table-fixture.ts';
import { takeTheWheel } from './drive.ts';
import { hostWith, openPage } from './page.ts';
import { openSite, unseen } from './server.ts';
import { fillTable, joinTable, slowLine } from './tables.ts';

/** Other work may share the machine. */
const soon = (check: () => unknown): Promise<unknown> => vi.waitFor(check, 120_000);

test('two pages and the server end with one race, also after a reload in the middle of it', async () => {
  /** The server's own race, tick by tick. */
  const prints = new Map<number, string>();
  const note = (race: Race): unknown => prints.set(race.ticks, fingerprint(race));
  const rooms: Room[] = [];
  const join = Room.prototype.join;
  vi.spyOn(Room.prototype, 'join').mockImplementationOnce(function (this: Room, ...who) {
    rooms.push(this);
    this.race.beforeTick.push(note);
    return join.apply(this, who);
  });
  const { api, site } = await openSite({ finality: 0, laps: 1 });
  const players = [await Player.join(api), await Player.join(api)];
  const mesaId = await fillTable(api, players);
  const pages = await Promise.all(
    players.map(async ({ token }, seat) => {
      const page = await openPage('about:blank', { reducedMotion: 'reduce' });
      await page.addInitScript(unseen);
      if (seat === 0) await slowLine(page, LINES['100 ms there and back']!);
      await page.goto(site);
      await joinTable(page, mesaId, token);
      return page;
    }),
  );
  const drive = async (page: Page): Promise<void> => {
    await page.waitForFunction(() => ZNK_GAME.state.running);
    await takeTheWheel(page, 'keys');
  };
  await Promise.all(pages.map(drive));
  const second = pages[1]!;
  await second.waitForFunction(() => ZNK_GAME.state.race!.time > 8);
  await second.reload();
  await joinTable(second, mesaId, players[1]!.token);
  await drive(second);
  expect(await second.evaluate(() => ZNK_GAME.state.race!.time)).toBeGreaterThan(8);

  await Promise.all(pages.map((page) => page.waitForFunction(() => ZNK_GAME.state.screen === 's-results')));
  note(rooms[0]!.race);
  const own: string[] = [];
  for (const page of pages) {
    const seen = await page.evaluate(() => ({
      ticks: ZNK_GAME.state.race!.ticks,
      print: ZNK2.fingerprint(ZNK_GAME.state.race!),
      own: document.querySelector('#res-table .me td:nth-child(2)')!.textContent,
    }));
    expect(seen.ticks).toBeGreaterThan(1000);
    expect(prints.get(seen.ticks)).toBe(seen.print);
    own.push(seen.own);
  }
  // Both drove the same car.
  expect(own.toSorted()).toEqual(['NEON LUNA 1', 'NEON LUNA 2']);
});

const START = {
  t: 'largar', mesa: 'T', track: 'los-angeles', seed: 7, humans: ['luna', 'luna', 'ronin'], field: 4, laps: 1, voce: 1,
} satisfies SentByServer;
const lane = (ticks: number, buttons = 0) => ({ i: encodeBytes(Array(ticks).fill(buttons)), s: encodeBytes(Array(ticks).fill(0)) });
const lanes = (count: number, ...buttons: number[]) => START.humans.map((_, seat) => lane(count, buttons[seat]));
const ticks = (de: number, count: number): SentByServer => ({ t: 'ticks', de, j: lanes(count) });

/** A page whose table's server is the test. */
async function sit(start: Partial<TableStartMessage> | null = {}) {
  const page = await openPage('about:blank');
  const heard: { t: string; i: number[] }[] = [];
  const server = { closed: false, refuse: (_reason: string): void => {}, say: (message: SentByServer): void => expect.fail(`nobody hears ${message.t}`) };
  await page.routeWebSocket((address) => address.pathname === TABLE_SOCKET, (line) => {
    server.say = (message) => line.send(JSON.stringify(message));
    server.refuse = (reason) => void line.close({ code: REFUSED, reason });
    line.onMessage((frame) => void heard.push(JSON.parse(String(frame))));
    line.onClose(() => void (server.closed = true));
  });
  await page.goto(await hostWith({ server: 'http://localhost:1' }));
  await joinTable(page, 'T', 'token');
  await soon(() => expect(heard).toEqual([{ t: 'entrar', token: 'token', mesa: 'T', regras: RULES_VERSION }]));
  if (start) {
    server.say({ ...START, ...start });
    await page.waitForFunction(() => ZNK_GAME.state.running);
  }
  const toasts = (): Promise<string[]> => page.locator('.ui-toast').allTextContents();
  const screen = (): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);
  return { page, heard, server, toasts, screen };
}

test('the room is told, and a page that has its place ready says so', async () => {
  const { page, heard, server, toasts } = await sit(null);
  server.say({ t: 'sala', jogadores: [{ ligado: true }, { ligado: false }, { ligado: false }], corrida: START });
  await soon(async () => expect(await toasts()).toEqual(['waiting for 2']));
  server.say({ t: 'sala', jogadores: [{ ligado: true }] });
  await soon(async () => expect(await toasts()).toEqual(['everyone is here']));
  await soon(() => expect(heard.filter(({ t }) => t === 'pronto')).toHaveLength(2));

  // Whatever the player looks at meanwhile makes way for the race, which is seen at once.
  await page.evaluate(() => {
    ZNK_CONFIG!.abrir();
    ZNK_GAME.renderer.firstViews = function* () {
      yield document.body.classList.add('painted-again');
    };
  });
  await page.locator('#cfg').waitFor();
  server.say(START);
  await page.waitForFunction(() => ZNK_GAME.state.running);
  await page.waitForFunction(() => ZNK_GAME.state.ready);
  expect(await page.locator('#cfg, .painted-again').count()).toBe(0);
});

test('whoever comes back finds the race as it is by now', async () => {
  const historico = lanes(900, BIT.throttle, BIT.throttle | BIT.left, BIT.throttle | BIT.fire);
  const { race, heroes } = replay.buildRace(sim, content, START);
  for (const tick of ticksOf(historico)) {
    command(heroes, tick);
    race.tick();
  }
  const { page } = await sit({ tick: 900, historico });
  const seen = await page.evaluate(() => {
    const { race, hero, mesa } = ZNK_GAME.state;
    return [ZNK2.fingerprint(race!), race!.cars.indexOf(hero!), mesa!.slot];
  });
  expect(seen).toEqual([fingerprint(race), START.voce, START.voce]);
});

test('the way out asks first; the race goes on behind the question, without its keys', async () => {
  const { page, server, screen, toasts } = await sit();
  const question = page.locator('#mesa-leave');
  const held = (): Promise<string> => page.evaluate(() => document.activeElement!.textContent);
  await page.keyboard.press('Escape');
  expect(await question.innerText()).toMatch(/^Leave the race\? Your \$MUZZO stays in the pot and goes to whoever finishes\./);
  expect(await held()).toBe('RESUME');
  await page.keyboard.down('KeyW');
  server.say(ticks(0, 60));
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks === 60);
  expect(await page.evaluate(() => [ZNK_GAME.state.paused, ZNK_GAME.state.mesa!.controls.input.throttle])).toEqual([false, 0]);
  await page.keyboard.up('KeyW');
  await page.keyboard.press('Escape');
  expect([await question.count(), await screen()]).toEqual([0, '']);

  await page.locator('#quitbtn').click();
  await page.locator('#quitbtn').click();
  await page.keyboard.press('Enter');
  // The handbrake presses no button.
  await page.keyboard.press('Space');
  expect([await question.count(), await screen()]).toEqual([0, '']);

  await page.keyboard.press('Escape');
  await page.keyboard.press('Tab');
  expect(await held()).toBe('QUIT');
  await page.keyboard.press('Enter');
  expect([await screen(), await toasts()]).toEqual(['s-garage', ['You left the race.']]);
  await soon(() => expect(server.closed).toBe(true));
  expect(await page.locator('#quitbtn, #mesa-leave').filter({ visible: true }).count()).toBe(0);
});

test('whoever still drives reads how long the race goes on; whoever is home may leave, and loses nothing', async () => {
  const { page, server, screen, toasts } = await sit();
  server.say(ticks(0, 240));
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks === 240);
  const sign = page.locator('#mesa-ends');
  expect(await sign.isVisible()).toBe(false);
  await page.evaluate(() => {
    const { race, hero } = ZNK_GAME.state;
    const other = race!.cars.find((car) => car !== hero)!;
    race!.results.push(Object.assign(other, { finished: true, finishTime: race!.time - 18 }));
  });
  await expect.poll(() => sign.innerText()).toBe('The race ends in 42 s');
  await page.evaluate(() => Object.assign(ZNK_GAME.state.hero!, { finished: true, finishTime: 30 }));
  await expect.poll(() => sign.isVisible()).toBe(false);
  await page.keyboard.press('Escape');
  expect([await screen(), await toasts()]).toEqual(['s-garage', ['You left after the flag: your place and your prize stay yours.']]);
  await soon(() => expect(server.closed).toBe(true));
});

test('with few pictures a second each shows all ticks that have come', async () => {
  const { page, server } = await sit();
  server.say(ticks(0, 240));
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks === 240);
  await page.evaluate(() => {
    globalThis.requestAnimationFrame = (paint) => (Object.assign(globalThis, { paint }), 0);
  });
  await page.waitForFunction(() => 'paint' in globalThis);
  const shown: number[] = [];
  for (let frame = 0; frame < 12; frame++) {
    server.say(ticks(240 + 5 * frame, 5));
    await page.waitForFunction((confirmed) => ZNK_MESA!.estado().confirmados === confirmed, 245 + 5 * frame);
    // Twelve of them a second.
    shown.push(await page.evaluate(() => {
      (globalThis as unknown as { paint(now: number): void }).paint(ZNK_GAME.state.last + 1000 / 12);
      return ZNK_GAME.state.race!.ticks;
    }));
  }
  expect(shown.map((tick, frame) => 245 + 5 * frame - tick).every((behind) => behind <= 3)).toBe(true);
});

test('a player who is home waits for the others, and then sees what the server says', async () => {
  const { page, heard, server, toasts } = await sit();
  server.say(ticks(0, 1));
  await page.evaluate(() => Object.assign(ZNK_GAME.state.hero!, { finished: true, finishTime: 30 }));
  await soon(async () => expect(await toasts()).toEqual(['Waiting for the other players…']));
  expect(heard.filter(({ t }) => t === 'fim')).toHaveLength(1);
  const row = { piloto: 'luna', tempoMs: 61_230, premioRaw: '0' };
  server.say({
    t: 'fim',
    resultado: {
      boloRaw: '20000000000', taxaRaw: '1000000000',
      classificacao: [
        { ...row, slot: 1, posicao: 1, premioRaw: '19000000000' },
        { ...row, slot: 0, posicao: 2 },
        { slot: 2, piloto: 'ronin', posicao: 3, abandonou: true },
      ],
    },
  });
  await page.locator('#s-results.on').waitFor();
  const text = (selector: string): Promise<string[]> => page.locator(selector).allInnerTexts();
  expect(await text('#res-title, #res-prize, #res-driver, #res-note')).toEqual([
    'WINNER', '+19.0K $MUZZO', expect.not.stringContaining('TOOK IT'),
    'Pot 20.0K · fee 1.0K · prizes are recorded and paid by the treasury signer.',
  ]);
  expect(await text('#res-table tr')).toEqual([
    '#\tDRIVER\tTIME\t$MUZZO', '1\tNEON LUNA 1\t1:01.23\t19.0K', '2\tNEON LUNA 2\t1:01.23\t—', expect.stringMatching(/^3\t.*\tquit\t—$/),
  ]);
  expect(await text('#res-table .me')).toEqual([expect.stringContaining('NEON LUNA 1')]);
  expect(await toasts()).toEqual([]);

  // From left to right, by place.
  const blocks = ['NEON LUNA 2\n1:01.23', 'NEON LUNA 1\nYOU\n1:01.23\n19.0K', expect.stringMatching(/RONIN\nquit$/)];
  await soon(async () => expect(await text('.ra-block')).toEqual(blocks));
  // It comes in once: what begins anew rejects.
  await page.evaluate(async () => {
    const entrances = document.getElementById('res-aaa')!.getAnimations({ subtree: true }).filter(({ effect }) => effect!.getTiming().iterations === 1);
    await Promise.all(entrances.map(({ finished }) => finished));
  });
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await soon(async () => expect(await text('.ra-podium h2, .ra-block:last-child .ui-num, .ra-you')).toEqual(['PÓDIO', 'VOCÊ', 'saiu']));
  // A race against the computer leaves none of it.
  await page.evaluate(() => ZNK_GAME.startRace());
  await page.evaluate(() => ZNK_GAME.finishRace());
  expect(await page.locator('#s-results.aaa:not(.at-table) #res-aaa').count()).toBe(1);
});

test('"race again" means a table after a reload, too', async () => {
  const { page, heard, server, toasts } = await sit(null);
  await page.evaluate(() => Object.assign(ZNK_GAME.state, { apostaReal: true, mode: 'street' }));
  server.say(START);
  await page.waitForFunction(() => ZNK_GAME.state.running);
  await page.reload();
  await joinTable(page, 'T', 'token');
  await soon(() => expect(heard.filter(({ t }) => t === 'entrar')).toHaveLength(2));
  server.say({ t: 'fim', resultado: { boloRaw: '0', taxaRaw: '0', classificacao: [{ slot: 1, piloto: 'luna', posicao: 1, tempoMs: 61_230, premioRaw: '0' }] } });
  await page.locator('#s-results.on').waitFor();
  await page.locator('#b-again').click();
  await soon(async () => expect(await toasts()).toContain('No table open right now.'));
  expect(await page.evaluate(() => ZNK_GAME.state.running)).toBe(false);
});

test('a race is forgotten when the server has said twice that there is no such table', async () => {
  const { page, heard, server, screen } = await sit();
  server.refuse('Something broke here. Try again.');
  await soon(async () => expect(await screen()).toBe('s-garage'));
  for (const [reason, stays] of [['Something broke here. Try again.', true], ['Something broke here. Try again.', true], [UNKNOWN, true], [UNKNOWN, false]] as const) {
    heard.length = 0;
    await page.evaluate(() => ZNK_ENTRAR_MESA!('T', 'token', 'visivel'));
    await soon(() => expect(heard).toHaveLength(1));
    server.refuse(reason);
    await soon(() => expect(server.closed).toBe(true));
    const isKept = (): Promise<boolean> => page.evaluate(() => ZNK_MESA!.estado().erro !== null && sessionStorage.getItem('znk.corrida') !== null);
    await soon(async () => expect([reason, await isKept()]).toEqual([reason, stays]));
  }
});

test.each<[string, SentByServer, string[]]>([
  ['a race without a result', { t: 'fim', resultado: null, erro: 'x' }, ['No result: the $MUZZO goes back — x']],
  ['a line that cannot be read', { t: 'ticks', de: 0, j: [{}] as never }, ['connection: lote invalido do servidor']],
])('%s ends with its line', async (_, message, told) => {
  const { page, server, screen, toasts } = await sit();
  await page.keyboard.press('Escape');
  server.say(message);
  await soon(async () => expect([await screen(), await toasts()]).toEqual(['s-garage', told]));
  expect(await page.locator('#mesa-leave').count()).toBe(0);
  await soon(() => expect(server.closed).toBe(true));
});

test('a line that stands still is told of until it moves again', async () => {
  const { server, toasts } = await sit();
  server.say(ticks(0, 30));
  await soon(async () => expect(await toasts()).toEqual(['No signal. Hold the wheel…']));
  server.say(ticks(30, 30));
  await soon(async () => expect(await toasts()).toEqual([]));
});

test('hands answer at once, and the race waits for the server', async () => {
  const { page, server } = await sit();
  server.say(ticks(0, 240));
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks === 240 && ZNK_GAME.state.ready);
  const race = (): Promise<unknown> => page.evaluate(() => [ZNK2.fingerprint(ZNK_GAME.state.race!), ZNK_GAME.state.hero!.steerSmooth]);
  const before = await race();
  await page.evaluate(() => {
    const { renderer } = ZNK_GAME;
    const draw = renderer.draw.bind(renderer);
    renderer.draw = (shown, hero, dt) => {
      document.title = `${hero.steerSmooth} ${hero.input.throttle}`;
      draw(shown, hero, dt);
    };
  });
  await page.keyboard.down('KeyD');
  await page.keyboard.down('KeyW');
  await page.waitForFunction(() => document.title === '1 1');
  expect(await race()).toEqual(before);
});
