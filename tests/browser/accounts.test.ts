// Players with a name: they make a profile, race for the ranking, and see each other on its boards. Wallets, server and chain
// are real, all of them on this machine.
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { RankedRace } from '../../protocol/ranked.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { pass } from '../server-fixture.ts';
import { signUpSite } from '../sign-up-site.ts';
import { openGame, takeTheWheel, until } from './drive.ts';
import { holdBack, openPage } from './page.ts';
import { connect, openSite } from './server.ts';

/** A page whose wallet agrees to everything. */
async function enter(site: string, open = openPage): Promise<Page> {
  const page = await open(site);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await page.evaluate(() => sessionStorage.setItem('test-wallet.answer', 'approve'));
  return page;
}

/** By keys alone. */
async function makeProfile(page: Page, nick: string): Promise<void> {
  const field = page.locator('#pf [name=nick]');
  await field.waitFor();
  await expect.poll(() => field.evaluate((input) => input === document.activeElement)).toBe(true);
  await page.keyboard.type(nick);
  await page.keyboard.press('Tab');
  await page.keyboard.type('JP');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.locator('#pf .licence .me', { hasText: 'PHOTO' }).waitFor();
}

const claimCar = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${ZNK_SESSAO!.token()}` };
    const body = JSON.stringify({ piloto: ZNK_GAME.state.driver });
    return (await fetch('/api/queima/veiculo/gratis', { method: 'POST', headers, body })).status;
  });

test('a player takes a name, races for the ranking by keys, and another one sees it', { timeout: 600_000 }, async () => {
  const { api, site } = await openSite();
  const page = await enter(site, openGame);
  await connect(page);
  await makeProfile(page, 'Nine_Lives');
  expect(await claimCar(page)).toBe(200);
  await page.keyboard.press('Escape');

  // The fastest car there is, so that some points are sure.
  let issues = 0;
  await page.route('**/arcade/emitir', async (route) => {
    issues++;
    const issued = (await (await route.fetch()).json()) as RankedRace;
    const race = { ...issued.race, upgrades: { engine: 5, tires: 5, armor: 5, nitro: 5 } };
    const header = JSON.stringify({ v: RULES_VERSION, ...race });
    await api.game.database.atomic((query) => query('update ranked_races set header = $1 where id = $2', header, issued.raceId));
    await route.fulfill({ json: { ...issued, race } });
  });
  let sent!: { raceId: string; log: RaceLog };
  page.on('request', (request) => {
    if (request.url().endsWith('/arcade/enviar')) sent = request.postDataJSON();
  });
  await page.keyboard.press('Enter');
  await page.locator('#modo .sel:focus').waitFor();
  await page.keyboard.press('2');
  for (const screen of ['s-garage', 's-stage']) {
    await page.keyboard.press('Enter');
    await page.waitForFunction((id) => ZNK_GAME.state.screen === id, screen);
  }
  for (let press = 0; press < 3; press++) await page.keyboard.press('Enter');
  await page.waitForFunction(() => ZNK_GAME.state.running);
  expect(issues).toBe(1);
  await takeTheWheel(page, 'keys');
  // The page's clock runs faster than the server's.
  pass(15 * 60_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await until(page, () => ZNK_GAME.state.screen === 's-results', 900);
  const told = page.locator('.ui-toast', { hasText: 'RANKING: +' });
  const [, points] = /^RANKING: \+([1-8]) PTS \(P[1-3]\)$/.exec((await told.textContent())!)!;

  const rival = await enter(site);
  await connect(rival);
  await makeProfile(rival, 'Rita');
  await rival.getByRole('tab', { name: 'ARCADE' }).click();
  const row = rival.locator('#pf .tr', { hasText: 'Nine_Lives' });
  expect((await row.innerText()).split(/\s+/)).toEqual(expect.arrayContaining(['1', 'Nine_Lives', points!, 'LEADER']));
  await row.press('Enter');
  await rival.locator('#pf .licence', { hasText: 'Nine_Lives' }).waitFor();
  expect(await rival.locator('#pf .ui-dialog > .body').innerText()).toContain(`#1 · ${points} PTS`);

  // The server has seen this race, and nobody else's game helps.
  const refused = (by: Page, raceId: string, log: RaceLog): Promise<string> =>
    by.evaluate(([id, sentLog]) => ZNK_PERFIL!.enviarArcade(id, sentLog).then(() => 'counted', (error: Error) => error.message), [raceId, log] as const);
  expect(await refused(page, sent.raceId, sent.log)).toContain('ja foi enviada');
  expect(await refused(rival, sent.raceId, sent.log)).toContain('ja foi enviada');
  expect(await refused(page, 'never', sent.log)).toContain('did not start this race');
});

test('an outage keeps nobody from the game; only the server makes a nickname a must, and nothing typed is lost', async () => {
  const { site } = await openSite();
  const page = await enter(site);
  await page.route('**/api/perfil?*', (route) => route.abort());
  await connect(page);
  await page.waitForFunction(() => ZNK_PERFIL!.perfil()?.offline);
  const dialog = page.locator('#pf');
  await page.locator('#wav').click();
  await dialog.locator('[name=nick]').waitFor();
  await page.keyboard.press('Escape');
  expect(await dialog.count()).toBe(0);

  await page.unroute('**/api/perfil?*');
  const field = dialog.locator('[name=nick]');
  await field.waitFor();
  await page.keyboard.press('Escape');
  await dialog.getByText('Choose your nickname and country to continue.').waitFor();
  expect(await dialog.getByRole('tab', { name: 'ARCADE' }).isDisabled()).toBe(true);

  await field.fill('Half');
  await page.keyboard.press('ArrowLeft');
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await dialog.getByText('CRIE SEU PILOTO').waitFor();
  await page.keyboard.type('_');
  expect(await field.inputValue()).toBe('Hal_f');
  // Whoever lets go of the wallet is free as well.
  await page.evaluate(() => document.getElementById('b-connect')!.click());
  await dialog.waitFor({ state: 'detached' });
});

test('another nickname is burned for after a question, once, and by the wallet that was asked', async () => {
  const { site } = await openSite();
  const page = await enter(site);
  const quotes: string[] = [];
  page.on('request', (request) => void (request.url().endsWith('/perfil/troca') && quotes.push(request.postDataJSON().nick)));
  await connect(page);
  await makeProfile(page, 'Before');
  const question = page.locator('#pf-burn');
  const field = page.locator('#pf [name=novo]');
  const held = (): Promise<string> => page.evaluate(() => document.activeElement!.textContent);

  await field.fill('After');
  await field.press('Enter');
  expect(await question.innerText()).toMatch(/^Burn 1,000,000 \$MUZZO forever to change your nickname to After\?\s+1,000,000 \$MUZZO\s+Once burned, nobody can bring it back\./);
  expect(await held()).toBe('CANCEL');
  await page.keyboard.press('Escape');
  expect([await question.count(), await field.inputValue()]).toEqual([0, 'After']);

  await field.press('Enter');
  await question.waitFor();
  await page.evaluate(() => document.getElementById('b-connect')!.click());
  await question.waitFor({ state: 'detached' });

  await connect(page);
  await page.waitForFunction(() => ZNK_PERFIL!.perfil());
  await page.locator('#wav').click();
  await field.fill('After');
  // The second half of a double click, beside the question. In one go: the profile may come again, and be painted anew.
  await page.evaluate(() => {
    document.querySelector<HTMLInputElement>('#pf [name=novo]')!.form!.requestSubmit();
    document.elementFromPoint(5, 5)!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  });
  expect([await held(), quotes]).toEqual(['CANCEL', []]);
  await question.getByRole('button', { name: 'BURN 1M' }).evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await page.locator('#pf .aviso', { hasText: 'Nickname changed.' }).waitFor();
  expect(await page.locator('#pf h2').innerText()).toContain('After');
  expect(quotes).toEqual(['After']);
});

test('whoever races by the time that page has come is not asked for a nickname on the road', async () => {
  const { site } = await openSite();
  const opened = await openPage('about:blank');
  const late = await holdBack(opened, 'Choose your nickname');
  const page = await enter(site, async (address) => {
    await opened.goto(address!);
    return opened;
  });
  await connect(page);
  await page.waitForFunction(() => ZNK_PERFIL!.perfil());
  await page.evaluate(() => ZNK_GAME.startRace());
  const came = page.waitForEvent('requestfinished', (request) => late.holds(request.url()));
  late.deliver();
  await came;
  await page.waitForTimeout(500);
  expect(await page.locator('#pf').count()).toBe(0);
});

test('a photo is cut and shrunk before it leaves the device, and markup in a name stays text', async () => {
  const { site } = await openSite();
  const page = await enter(site);
  await connect(page);
  await makeProfile(page, 'Luna');
  const choose = (mimeType: string, buffer: Buffer): Promise<void> => page.locator('#pf [type=file]').setInputFiles({ name: 'photo', mimeType, buffer });
  const notice = page.locator('#pf .aviso');
  for (const [type, file, words] of [
    ['image/gif', Buffer.from('GIF89a'), 'Use a PNG, JPG or WEBP image.'],
    ['image/png', Buffer.from('no picture'), 'Could not read this image.'],
    ['image/png', Buffer.alloc(15_728_641), 'Image too large.'],
  ] as const) {
    await choose(type, file);
    await notice.getByText(words).waitFor();
  }
  const wide = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: 400, height: 300 });
    const g = canvas.getContext('2d')!;
    g.fillStyle = '#f00';
    g.fillRect(0, 0, 400, 300);
    g.fillStyle = '#00f';
    g.fillRect(50, 0, 300, 300);
    return canvas.toDataURL().split(',')[1]!;
  });
  await choose('image/png', Buffer.from(wide, 'base64'));
  await notice.getByText('Photo updated.').waitFor();
  const photo = page.locator('#pf .licence img');
  const corner = await photo.evaluate(async (image: HTMLImageElement) => {
    await image.decode();
    const canvas = document.createElement('canvas');
    const g = canvas.getContext('2d')!;
    g.drawImage(image, 0, 0);
    const [red, , blue] = g.getImageData(2, 2, 1, 1).data;
    return [image.naturalWidth, image.naturalHeight, red! < 30, blue! > 220];
  });
  expect(corner).toEqual([192, 192, true, true]);
  expect(await page.locator('#wav img').count()).toBe(1);

  const name = '<img src=x onerror=alert(1)>';
  const row = { pos: 1, wallet: 'x', nick: name, pais: name, foto: '', pontos: 1 };
  await page.route(/ranking/, (route) => route.fulfill({ json: { linhas: [row], geral: [row], drift: [{ ...row, valor: 1 }] } }));
  for (const tab of ['GLOBAL $MUZZO', 'ARCADE', 'STYLE', 'AFFILIATES']) {
    await page.getByRole('tab', { name: tab }).click();
    await page.locator('#pf .podium', { hasText: name }).waitFor();
    expect(await page.locator('#pf img[src=x]').count()).toBe(0);
  }
});

test('where an account of another site is wanted, a player signs up, takes a name and goes on', async () => {
  const { site } = await openSite({ signUp: await signUpSite() });
  const page = await enter(site);
  await page.waitForFunction(() => ZNK_SIGNUP!.estado().carregado);
  await page.keyboard.press('Enter');
  const dialog = page.locator('#znksu');
  const signIn = dialog.getByRole('button', { name: 'Sign in with Site' });
  expect(await signIn.isDisabled()).toBe(true);
  await page.keyboard.press('Escape');

  const say = (origin: string, estado: string): Promise<boolean> =>
    page.evaluate((from) => dispatchEvent(new MessageEvent('message', { origin: from[0], data: { tipo: 'znk-cadastro', estado: from[1], leadId: 'l', nome: '', provider: '' } })), [origin, estado]);
  await say('https://elsewhere.example', 'ok');
  await say(site, 'cancelado');
  await dialog.getByText('sign-up cancelled').waitFor();
  expect(await page.evaluate(() => ZNK_SIGNUP!.lead())).toBeNull();

  await dialog.getByText('Yes').click();
  await signIn.click();
  await dialog.getByText('WELCOME, </SCRIPT>ANA').waitFor();
  const board = page.locator('#rk');
  await board.getByPlaceholder('your nickname').fill('Ana');
  await page.keyboard.press('Enter');
  await board.getByText('Saved.').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('#modo .sel:focus').waitFor();
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-garage');
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_RANKING?.eu()?.nick === 'Ana');
});

test.each([
  ['the other site cuts the tie to the game', true, () => undefined],
  ['the browser opens no windows', false, () => void (window.open = () => null)],
])('a player signs up though %s; nobody signs up for another', async (_, alone, prepare) => {
  const { site } = await openSite({ signUp: await signUpSite(alone) });
  const page = await enter(site);
  await page.waitForFunction(() => ZNK_SIGNUP!.estado().carregado);
  await page.evaluate(prepare);
  await page.keyboard.press('Enter');
  await page.locator('#znksu').getByText('Yes').click();
  await page.getByRole('button', { name: 'Sign in with Site' }).click();
  await page.locator('#rk').getByPlaceholder('your nickname').waitFor();
  await expect.poll(() => page.context().pages().length).toBe(1);
  expect([new URL(page.url()).hash, await page.evaluate(() => ZNK_SIGNUP!.lead()?.nome)]).toEqual(['', '</script>Ana']);

  // Whoever makes such a link would have others race for them.
  const foreign = JSON.stringify({ tipo: 'znk-cadastro', estado: 'ok', leadId: 'theirs', nome: 'Eve', provider: 'site', state: 'theirs' });
  await page.goto('about:blank');
  await page.goto(`${site}/#znk-cadastro=${encodeURIComponent(foreign)}`);
  await page.waitForFunction(() => !location.hash && ZNK_SIGNUP?.estado().carregado);
  expect(await page.evaluate(() => ZNK_SIGNUP!.lead()?.nome)).toBe('</script>Ana');
});
