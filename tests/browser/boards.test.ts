// Boards as the server may send them: short, long, tied, with the player anywhere on them, or not at all.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { holdBack, hostWith, openPage } from './page.ts';

/**
 * The tests answer the game's requests from a map and read the boards as a player sees them.
 * `open` routes the server's address to that map, loads the game, gives it a wallet and returns
 * `show`, which opens a tab and waits for the words expected there. A test therefore changes
 * `answers` first and then opens or refreshes a tab, as an answer is looked up only when a request
 * comes. `rows` builds boards with even gaps, so the expected figures can be worked out by hand.
 */
const ME = 'M'.repeat(44);

/**
 * Other wallets start with a letter and the index, as in `B1xxx`, which a test finds again where a
 * nick is empty. The prize is in millionths: 1999999 must be shown as 1, not rounded up to 2.
 */
const row = (index: number, points: number, wallet = `${'ABCDEFGH'[index % 8]}${index}`.padEnd(44, 'x')) => ({
  pos: index + 1, wallet, nick: wallet === ME ? 'Luna' : `Cat${index + 1}`, pais: 'JP', pontos: points, vitorias: 2, corridas: 3, premioRaw: '1999999',
});
/** `me`: the player's place; none for 0. */
const rows = (count: number, me: number, points = (index: number): number => 500 - 7 * index) =>
  Array.from({ length: count }, (_, index) => row(index, points(index), index + 1 === me ? ME : undefined));

/** A page of a player with that wallet; `answers` holds what the server says by the end of the path, null when it is gone. */
async function open(page: Page | null = null): Promise<{ page: Page; answers: Map<string, object | null>; show(tab: string, ...said: string[]): Promise<void> }> {
  const answers = new Map<string, object | null>([['perfil', { wallet: ME, nick: 'Luna', pais: 'BR' }]]);
  page ??= await openPage('about:blank');
  // Set before the page is loaded, so that even its first requests meet the map.
  await page.route('http://localhost:1/**', (route) => {
    // Only the last part of the path counts. A name that is not in the map gives undefined and
    // fails like null does.
    const answer = answers.get(new URL(route.request().url()).pathname.split('/').at(-1)!);
    return answer ? route.fulfill({ json: answer, headers: { 'access-control-allow-origin': '*' } }) : route.abort();
  });
  await page.goto(await hostWith({ server: 'http://localhost:1', game: 'https://game.example/' }));
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // The wallet is set by hand, so the profile has to be loaded again afterwards for the game to
  // know the player.
  await page.evaluate((wallet) => void (ZNK_GAME.wallet.address = wallet), ME);
  await page.evaluate(() => ZNK_PERFIL!.recarregar());
  const body = page.locator('#pf .ui-dialog > .body');
  const show = async (tab: string, ...said: string[]): Promise<void> => {
    await page.evaluate((id) => ZNK_PERFIL!.abrir(id), tab);
    const missing = async (): Promise<string[]> => {
      // Cells and lines become one text with single spaces, so expected words may run across
      // several cells, as `9 = 2 3 1` does.
      const text = (await body.innerText()).replace(/\s+/g, ' ');
      // Returns what is missing rather than a yes or no, so a failed poll names the words.
      return said.filter((words) => !text.includes(words));
    };
    await expect.poll(missing).toEqual([]);
  };
  return { page, answers, show };
}

test('the championship tells each player where they stand', async () => {
  const { page, answers, show } = await open();
  // Points fall by 7 a place from 500: the second has 493, the third 486 and the fiftieth 500 −
  // 343 = 157. So the player in second place needs 7 to tie and is 7 ahead of the third. The
  // prizes 300,000, 200,000 and 1,500 add up to the 501,500 shown.
  const cases: [board: object, ...said: string[]][] = [
    [{ linhas: [] }, 'DRIVERS 0', '3M $MUZZO', 'OPEN SPOT waiting for a challenger', 'THE BATTLE HAS NOT STARTED', 'RACE NOW'],
    [{ linhas: rows(1, 1) }, 'DRIVERS 1', 'YOU LEAD THE CHAMPIONSHIP', 'OPEN SPOT', 'YOUR POSITION 🇧🇷 Luna', '#1 500 PTS LEADER'],
    [{ linhas: rows(2, 2, () => 9) }, 'TIED ON POINTS · tiebreak: wins, then fewer races', '9 = 2 3 1'],
    [{ linhas: rows(3, 2), premios: [300_000, 200_000, 1500] }, '501,500 $MUZZO', 'YOU NEED 7 PTS TO TIE WITH #1', '#3 is 7 PTS behind you'],
    [{ linhas: rows(50, 50) }, 'DRIVERS 50+', 'PRIZE LINE', '#50', '7 PTS to tie with #49'],
    [{ linhas: rows(50, 0) }, 'You are not on the board yet. The last place on the board has 157 PTS', 'Not ranked yet'],
    [{ linhas: rows(3, 0) }, 'Any point puts you on the board. 1st place = +8 PTS'],
  ];
  for (const [board, ...said] of cases) {
    answers.set('ranking', board);
    await show('global', ...said);
  }

  // Rows that are there stay when the line breaks; without any the player is told.
  answers.set('ranking', null);
  // Cat3 comes from the last of the cases, the request for this opening having failed.
  await show('global', 'Cat3');
  // Read aloud it is a table, and arrows go from one to the next.
  expect(await page.getByRole('row', { name: 'Cat3' }).getByRole('cell').count()).toBe(await page.getByRole('columnheader').count());
  // The arcade has no entry in `answers` yet, so moving there leads to the failure message and its
  // button.
  await page.getByRole('tab', { selected: true }).press('ArrowRight');
  // In one step: the tabs are painted anew with each answer.
  const held = (): Promise<unknown> => page.evaluate(() => [document.activeElement?.textContent, document.activeElement?.ariaSelected]);
  await expect.poll(held).toEqual(['ARCADE', 'true']);
  // The arrow has asked for it. Another answer under way would take the button off again.
  await page.getByText('Could not load the ranking right now.').waitFor();
  // The answer must be in place before the button asks again.
  answers.set('ranking-arcade', { linhas: rows(20, 15) });
  await page.getByRole('button', { name: 'TRY AGAIN' }).click();
  await page.getByRole('button', { name: 'FIND ME' }).click();
  // The button has to move the focus to the player's row, not merely scroll to it.
  expect(await page.evaluate(() => document.activeElement!.textContent)).toContain('Luna');
  // Cat14 fits a single row, while Cat1 would also fit Cat10 to Cat19.
  await page.locator('#pf .tr', { hasText: 'Cat14' }).focus();
  await page.keyboard.press('Space');
  await page.getByRole('heading', { name: 'PLAYER' }).waitFor();
});

test('style and affiliates by the figures that the server sends', async () => {
  const { page, answers, show } = await open();
  const player = (pos: number, valor: number) => ({ pos, nick: `Cat${pos}`, valor });
  // The lists differ in length on purpose: one entry and two, counts of 2 and 1 for plural and
  // singular, and an empty list for the open spot.
  answers.set('estilo', { pontos: [5], geral: [{ ...row(0, 5), drift_s: 12.5 }], drift: [player(1, 200), player(2, 3)], volta: [player(1, 1)], destruidor: [player(1, 2), player(2, 1)], imortal: [] });
  await show('estilo', '300K $MUZZO', 'CLOSES IN —', '1º 5 Points', '200s', '1 record Climb here', '2 takedowns', '1 takedown', 'OPEN SPOT waiting for a challenger', '12.5s');
  expect(await page.locator('#pf .cat s').first().getAttribute('style')).toContain('6%');
  answers.set('estilo', null);
  await show('estilo', 'No verified races this week yet.');

  const referrer = { ...row(0, 0, ME), validadas: 7 };
  // More than 10 means 11 at least, so the player with 7 lacks 4. The prize in millionths,
  // 250000000000, reads as 250,000. The second has no nick and goes by the start of the wallet.
  answers.set('ranking', { mes: '2027-01', minimo: 10, premioPorVencedorRaw: '250000000000', linhas: [referrer, { ...row(1, 0), nick: '', validadas: 15, elegivel: true, premiado: true }] });
  await show('afiliados', 'JANUARY 2027', 'MORE than 10 unique', '4 to qualify', '🏆 250,000 $MUZZO', 'B1xxx');
  // The bars measure against 11 as well: 7 of 11 is 64%, and 15 of 11 stops at 100%.
  expect(await page.locator('#pf .meter i').evaluateAll((bars) => bars.map((bar) => (bar as HTMLElement).style.width))).toEqual(['64%', '100%']);
  expect(await page.getByLabel('SHARE YOUR LINK').inputValue()).toBe('https://game.example/?ref=Luna');
});

test('the ways to share come to a board that was opened before them', async () => {
  const opened = await openPage('about:blank');
  // Has to happen before `open` loads the game, or the board would find the ways to share already
  // there.
  const kit = await holdBack(opened, 'COPIED — PASTE IT');
  const { page, show } = await open(opened);
  await show('perfil', 'INVITE & EARN');
  kit.deliver();
  // The tab is not opened again, so the board has to add the button by itself.
  await page.locator('#pf .ways [data-way="x"]').waitFor();
  // Exactly one: what arrives late must not add a second link beside the one there.
  expect(await page.locator('#pf').getByText('COPY LINK').count()).toBe(1);
});

test('a player who is called like a word of the game keeps that name in every language', async () => {
  const { page, answers, show } = await open();
  // `open` has already loaded the profile as Luna, so the new nick counts only after the reload
  // below.
  answers.set('perfil', { wallet: ME, nick: 'PAUSED', pais: 'BR' });
  answers.set('ranking', { linhas: rows(3, 2).map((line) => ({ ...line, nick: 'PAUSED' })) });
  await page.evaluate(() => ZNK_PERFIL!.recarregar());
  const expectOwnName = async (): Promise<void> => {
    // Runs the translation over a page that is already drawn, the moment at which a name could be
    // taken for a word.
    await page.evaluate(() => ZNK_I18N!.aplicar());
    // The `s` lets the dot cross line breaks, so the whole page is searched: PAUSADO must stand
    // nowhere and PAUSED somewhere.
    expect(await page.locator('body').innerText()).toMatch(/^(?!.*PAUSADO).*PAUSED/s);
  };
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await show('global', 'SUA POSIÇÃO');
  await expectOwnName();
  await page.keyboard.press('Escape');
  await page.evaluate(() => ZNK_MODO!.abrir());
  // Waits for a Portuguese word of this dialog, so that the check does not read it half drawn.
  await page.locator('#modo', { hasText: 'PILOTO' }).waitFor();
  await expectOwnName();
});

test('news change what is new: all else stays, with its photos', async () => {
  const { page, answers, show } = await open();
  const photo = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  // Only the second place varies. 493 is what the even gaps give anyway, so 494 later changes a
  // single figure.
  const board = (second: number) => ({ linhas: rows(5, 4, (index) => (index === 1 ? second : 500 - 7 * index)).map((line) => ({ ...line, foto: photo })) });
  answers.set('ranking', board(493));
  await show('global', 'Cat5');
  // A mark set on an element is lost when the element is replaced. The names returned are thus
  // those of parts that have survived.
  const stale = () => page.locator('#pf :is(.tr, .podium > *)').evaluateAll((parts) => parts.filter((part) => 'seen' in part).map((part) => /Cat\d|Luna/.exec(part.textContent)![0]));
  await page.locator('#pf :is(.tr, .podium > *)').evaluateAll((parts) => parts.forEach((part) => Object.assign(part, { seen: true })));
  await page.evaluate(() => ZNK_PERFIL!.recarregar());
  // Five rows and three places on the podium, all kept when the same answer comes again.
  expect(await stale()).toHaveLength(8);
  answers.set('ranking', board(494));
  await page.getByTitle('Refresh').click();
  await page.locator('#pf .tr', { hasText: '494' }).waitFor();
  // Of the second, the row has another figure in it and the podium another cat.
  expect((await stale()).toSorted()).toEqual(['Cat1', 'Cat1', 'Cat2', 'Cat3', 'Cat3', 'Cat5', 'Luna']);
  // Another page is a new one.
  answers.set('ranking-arcade', board(494));
  // The same board under another tab, so equal content alone must not carry old elements over.
  await show('arcade', 'Cat5');
  expect(await stale()).toEqual([]);
});
