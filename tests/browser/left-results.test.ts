// Pages that are closed at the flag, and opened again days later: points and prize arrive, once.
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { claimVehicle } from '../../protocol/burns.ts';
import { createProfile, readProfile } from '../../protocol/profile.ts';
import { issueRace, sendRace, type RankedRace } from '../../protocol/ranked.ts';
import type { Api } from '../../server/api.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { drive, pass, Player } from '../server-fixture.ts';
import { openGame, takeTheWheel, until } from './drive.ts';
import { connect, openSite } from './server.ts';

const DAY = 24 * 60 * 60_000;
/** The fastest car there is, on a road where it can't miss all the tokens. */
const SURE = { seed: 0, track: 'ibiza', laps: 2, upgrades: { engine: 5, tires: 5, armor: 5, nitro: 5 } };
const TOKENS = 19_000_000_000;

/** From now on the page wins what the server issues. */
async function makeSure(page: Page, api: Api): Promise<void> {
  for (const [call, table, id] of [['arcade/emitir', 'ranked_races', 'id'], ['entrada/correr', 'solo_entries', 'race_id']]) {
    await page.route(`**/${call}`, async (route) => {
      const { raceId, race } = (await (await route.fetch()).json()) as RankedRace;
      const issued = { ...race, ...SURE };
      const write = `update ${table} set header = $1 where ${id} = $2`;
      await api.game.database.atomic((query) => query(write, JSON.stringify({ v: RULES_VERSION, ...issued }), raceId));
      await route.fulfill({ json: { raceId, race: issued } });
    });
  }
}

/** The player has the flag, and not one more picture comes. */
async function raceToTheFlag(page: Page): Promise<void> {
  await page.waitForFunction(() => ZNK_GAME.state.running);
  await page.evaluate(() => {
    const write = Storage.prototype.setItem;
    Storage.prototype.setItem = function (key, text) {
      write.call(this, key, text);
      if (key.startsWith('znk.resultado.')) ZNK_GAME.state.running = false;
    };
  });
  await takeTheWheel(page, 'keys');
  await until(page, () => !ZNK_GAME.state.running, 900);
  expect(await page.evaluate(() => [ZNK_GAME.state.hero!.pos, ZNK_GAME.state.screen])).toEqual([1, '']);
  // The page's clock runs faster than the server's.
  pass(15 * 60_000);
}

test('a ranked and a paid race whose page is closed at the flag count three days later, once', async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  const { api, site } = await openSite({ finality: 0 });
  const page = await openGame(`${site}/?nointro=1`);
  const context = page.context();
  await page.evaluate(() => sessionStorage.setItem('test-wallet.answer', 'approve'));
  await connect(page);
  const { token, wallet } = await page.evaluate(async () => {
    const { provider, address } = ZNK_GAME.wallet;
    return ZNK_SESSAO!.entrar({ adaptador: provider as never, endereco: address });
  });
  const elsewhere = Object.assign(await Player.join(api), { token });
  await elsewhere.ask(api, createProfile, { nick: 'Nine_Lives', pais: 'JP' });
  await elsewhere.ask(api, claimVehicle, { piloto: 'muzzo' });
  await page.evaluate(() => ZNK_PERFIL!.recarregar());
  await page.keyboard.press('Escape');
  await makeSure(page, api);
  const sending = /\/api\/(settle|perfil\/arcade\/enviar)/;
  await context.route(sending, (route) => route.abort());

  await page.evaluate(() => ZNK_CORRER_RANKING!());
  await raceToTheFlag(page);
  await page.evaluate(() => {
    globalThis.ZNK_MESA_ESTADO = { apostaLigada: true, pagamentoAoVivo: true };
    const abrir = ({ base, aoFechar }: Parameters<NonNullable<typeof ZNK_BID>['abrir']>[0]): void => aoFechar(base);
    Object.assign(globalThis, { ZNK_BID: { TETO_MULT: 1, abrir } });
    ZNK_GAME.show('s-stake');
    ZNK_GAME.state.mode = 'duel';
    document.getElementById('b-race')!.click();
  });
  await raceToTheFlag(page);
  await page.close();

  // The same player on another device.
  const between = await elsewhere.ask(api, issueRace, { track: 'seoul', driver: 'muzzo' });
  const { pontos } = await elsewhere.ask(api, sendRace, { raceId: between.raceId, log: drive(between).log });
  pass(3 * DAY);
  await context.clock.setSystemTime(Date.now());
  await context.unroute(sending);

  const told: string[] = [];
  await context.exposeFunction('tell', (text: string) => told.push(text));
  await context.addInitScript(() => {
    const { tell } = globalThis as unknown as { tell(text: string | null): void };
    const look = (node: Node): void => void (node instanceof Element && node.matches('.ui-toast') && tell(node.textContent));
    new MutationObserver((changes) => changes.forEach(({ addedNodes }) => addedNodes.forEach(look))).observe(document, { childList: true, subtree: true });
  });
  // The browser brings back two tabs at once, and later one more.
  const tabs = [await context.newPage(), await context.newPage()];
  await Promise.all(tabs.map((tab) => tab.goto(site)));
  const all = ['RANKING: +8 PTS (P1)', '+19.0K $MUZZO · Paid on chain.'];
  await expect.poll(() => told).toEqual(all);
  await tabs[0]!.locator('#znk-share', { hasText: /claim \+\d00 \$MUZZO/ }).waitFor();
  await tabs[0]!.reload();
  await tabs[0]!.locator('#znk-share').waitFor();
  expect([told, await tabs[0]!.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('znk.resultado.')))]).toEqual([all, []]);

  const { arcade } = await elsewhere.ask(api, readProfile, { wallet });
  expect(arcade).toMatchObject({ corridas: 2, pontos: 8 + pontos });
  // By then the week of the style champion may have ended, too.
  expect(await api.game.database.read('select wallet, amount from payouts where gift is null')).toEqual([{ wallet, amount: String(TOKENS) }]);
});
