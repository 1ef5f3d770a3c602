// Players share a race: the card, the ways to post it, and the bonus that the server pays for the post.
import { createRequire } from 'node:module';
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import type { Api } from '../../server/api.ts';
import type { Setup } from '../../server/setup.ts';
import { standIn } from '../stand-in.ts';
import { expectSafe } from './broken-line.ts';
import { hostWith, openPage } from './page.ts';
import { connect, openSite } from './server.ts';

declare const jsQR: (pixels: Uint8ClampedArray, width: number, height: number) => { data: string } | null;

const DECODER = createRequire(import.meta.url).resolve('jsqr');
const GAME = 'https://game.example/play/';
const BONUS = 5_000_000_000n;
const CARD = { titulo: '', cor: '', vencedor: 'LUNA', pista: 'Monza', sub: 'Autodromo', premio: '', minhaPos: 3, meuNome: 'Rita', bonus: null };

async function open(address: string, stored: object | null = null): Promise<Page> {
  const page = await openPage('about:blank');
  await page.addInitScript((bonus) => {
    sessionStorage.setItem('test-wallet.answer', 'approve');
    if (bonus && !localStorage.getItem('znk_bonus_pendente')) localStorage.setItem('znk_bonus_pendente', JSON.stringify({ ...bonus, t: Date.now() }));
  }, stored);
  await page.goto(address);
  await page.waitForFunction(() => globalThis.ZNK_SHARE);
  return page;
}

test('the card stands as designed, its code leads to the game, and a photo that nobody may export stays out', async () => {
  const page = await open(await hostWith({ game: GAME }));
  await page.addScriptTag({ path: DECODER });
  const foreign = `${inject('site')}/apple-touch-icon.png`;
  const seen = await page.evaluate(async ([card, photo]) => {
    const lines: [string, number, number][] = [];
    const write = CanvasRenderingContext2D.prototype.fillText;
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
      lines.push([text, x, y]);
      write.call(this, text, x, y);
    };
    const image = new Image();
    image.src = photo;
    await image.decode();
    const tainted = Object.assign(document.createElement('canvas'), { width: 300, height: 300 });
    tainted.getContext('2d')!.drawImage(image, 0, 0);
    // A line that brings no typeface holds the card up for a while only.
    document.fonts.load = () => new Promise(() => {});
    const canvas = await ZNK_SHARE!.cartao({ ...card, rosto: tainted, quadro: tainted });

    const png = await new Promise<Blob | null>((done) => canvas.toBlob(done));
    const read = async (blob: Blob, scale: number): Promise<string | undefined> => {
      const picture = await createImageBitmap(blob);
      const [width, height] = [picture.width * scale, picture.height * scale];
      const g = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
      g.drawImage(picture, 0, 0, width, height);
      return jsQR(g.getImageData(0, 0, width, height).data, width, height)?.data;
    };
    const jpeg = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.6));
    const white = (x: number, y: number): boolean => canvas.getContext('2d')!.getImageData(x, y, 1, 1).data.every((part) => part === 255);
    return {
      size: [canvas.width, canvas.height],
      plate: [white(1046, 580), white(1233, 580), white(1140, 486), white(1140, 673), white(1045, 580), white(1234, 580), white(1140, 485), white(1140, 674)],
      codes: [await read(png!, 1), await read(jpeg!, 0.75)],
      lines,
    };
  }, [CARD, foreign] as const);
  expect(seen.size).toEqual([1280, 720]);
  expect(seen.plate).toEqual([true, true, true, true, false, false, false, false]);
  // Also as a network serves it: smaller, and packed once more.
  expect(seen.codes).toEqual([GAME, GAME]);
  expect(seen.lines).toEqual([
    ['ZINKO VIREZ OVIV', 56, 82],
    ['MUZZO CAT · $MUZZO · SOLANA', 58, 112],
    ['game.example', 58, 664],
    ['WINNER', 404, 258],
    ['LUNA', 404, 330],
    ['Monza · Autodromo', 404, 376],
    ['Rita · P3', 404, 426],
    ['RACE WITH MY LINK', 1028, 566],
    ['game.example/play/', 1028, 604],
  ]);
});

test('each race is posted with its own text, and a press opens the network and puts the picture on the clipboard', async () => {
  const page = await open('/');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate(() => {
    const opened: string[] = [];
    Object.assign(globalThis, { opened });
    globalThis.open = (address) => {
      opened.push(String(address));
      return null;
    };
  });
  for (const [place, shareCode] of [[1, 'ZNK1'], [2, 'ZNK2']] as const) {
    await page.evaluate(([card, minhaPos, code]) => ZNK_SHARE!.abrirCartao({ ...card, minhaPos, bonus: { raceId: code, shareCode: code, qtdMuzzo: '5' } }), [CARD, place, shareCode] as const);
    await page.locator('#znk-share [data-way=x]').click();
  }
  await page.locator('#znk-share [data-way=x]', { hasText: 'IMAGE COPIED' }).waitFor();
  await page.locator('#znk-share [data-way=x]', { hasText: /^X$/ }).waitFor();
  const posts = await page.evaluate(() => (globalThis as unknown as { opened: string[] }).opened.map((address) => new URL(address).searchParams.get('text')));
  expect(posts.map((post) => /(won|P2) on.* (ZNK\d)$/.exec(post!)?.slice(1))).toEqual([['won', 'ZNK1'], ['P2', 'ZNK2']]);
  expect(await page.evaluate(async () => (await navigator.clipboard.read())[0]!.types)).toEqual(['image/png']);
  const [file] = await Promise.all([page.waitForEvent('download'), page.locator('#znk-share [data-way=baixar]').click()]);
  expect(file.suggestedFilename()).toBe('zinko-virez-oviv.png');
});

test('a bonus brings its card back until the player closes it; a race is never covered', async () => {
  const page = await open('/?nointro=1', { raceId: 'r1', shareCode: 'ZNK1', qtdMuzzo: '5,000', vencedor: 'LUNA', minhaPos: 1 });
  const card = page.locator('#znk-share.on.travado');
  const claim = page.locator('#znk-resgate');
  await card.locator('img').waitFor();
  await page.keyboard.press('Escape');
  await page.mouse.click(5, 300);
  expect(await card.count()).toBe(1);

  // Its words may come after the card.
  const typed = card.locator('.claim input');
  await typed.fill('my post');
  const picture = await card.locator('img').getAttribute('src');
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await card.locator('.hint', { hasText: 'Baixe a imagem' }).waitFor();
  expect([await card.locator('header span').textContent(), await typed.inputValue()]).toEqual(['COMPARTILHE SUA CORRIDA', 'my post']);
  expect(await card.locator('img').getAttribute('src')).not.toBe(picture);
  await page.evaluate(() => ZNK_I18N!.definir('en'));
  await card.locator('.hint', { hasText: 'Download' }).waitFor();

  // Whatever starts a race, a table's server for one.
  await page.evaluate(() => ZNK_GAME.startRace());
  await card.waitFor({ state: 'detached' });
  await page.waitForTimeout(1500);
  expect([await card.count(), await claim.isVisible()]).toEqual([0, false]);
  await page.evaluate(() => {
    ZNK_GAME.state.running = false;
    ZNK_GAME.show('s-title');
  });
  await card.locator('img').waitFor();

  await card.getByRole('button', { name: 'CLOSE' }).click();
  await page.reload();
  await claim.waitFor();
  await page.waitForTimeout(1500);
  expect(await claim.textContent()).toBe('🏆 CLAIM +5,000 $MUZZO');
  expect(await card.count()).toBe(0);
  await claim.click();
  await card.waitFor();
});

/** A network whose posts hold what `posts` says. Its reader stands on this machine. */
async function network(read: (post: string) => string | Promise<string>): Promise<Setup> {
  const reader = await standIn(async (request, response) => {
    const link = new URL(request.url!, 'http://localhost').searchParams.get('url')!;
    response.end(await read(new URL(link).pathname.slice(1)));
  });
  return { networks: { 'posts.example': `${reader}/?url=` } };
}

/** Whoever makes a profile has won a race with it. */
const PRIZE = `create trigger won after insert on profiles begin
  insert into ranked_races (id, player, header, issued_at, place, points, bonus, code)
  values ('won ' || new.wallet, new.wallet, '{}', new.made_at, 1, 8, '${BONUS}', 'ZNK' || new.wallet); end`;

const paidTo = (api: Api, wallet: string): Promise<{ amount: string }[]> => api.game.database.read('select amount from payouts where wallet = $1', wallet);

const SECRET = 'test-wallet.secret';

/** Signs up with the page's wallet, which is new. */
async function signUp(page: Page): Promise<{ wallet: string; key: string }> {
  await page.locator('#pf [name=nick]').fill(`Nine${Math.trunc(Math.random() * 1e6)}`);
  await page.keyboard.press('Enter');
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await page.keyboard.press('Escape');
  return page.evaluate((name) => ({ wallet: ZNK_GAME.wallet.address!, key: localStorage.getItem(name)! }), SECRET);
}

/** The page comes back with another wallet, which is connected at once. */
async function change(page: Page, key: string | null): Promise<void> {
  await page.evaluate(([name, secret]) => (secret ? localStorage.setItem(name, secret) : localStorage.removeItem(name)), [SECRET, key] as const);
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME?.wallet.address);
}

test('a winner posts the race, pastes the link and is paid; another wallet takes nothing away', async () => {
  const posts = new Map([['old', 'nothing of that race']]);
  const { api, site } = await openSite(await network((post) => posts.get(post) ?? ''));
  const page = await open(site);
  await connect(page);
  const winner = await signUp(page);

  // Nobody plays the race: the server's answer is that to a winner.
  const [raceId, shareCode] = ['race-1', 'ZNK42'];
  const race = { track: 'sao-paulo', seed: 7, driver: 'luna', field: 4, laps: 1, upgrades: { engine: 0, tires: 0, armor: 0, nitro: 0 } };
  await page.route('**/arcade/emitir', (route) => route.fulfill({ json: { raceId, race } }));
  await page.route('**/arcade/enviar', async (route) => {
    const won = `insert into ranked_races (id, player, header, issued_at, place, points, bonus, code) values ($1, $2, '{}', $3, 1, 8, $4, $5)`;
    await api.game.database.atomic((query) => query(won, raceId, winner.wallet, Date.now(), String(BONUS), shareCode));
    await route.fulfill({ json: { contabilizada: true, pontos: 8, place: 1, bonusMuzzoRaw: String(BONUS), shareCode } });
  });
  await page.evaluate(() => ZNK_CORRER_RANKING!());
  await page.waitForFunction(() => ZNK_GAME.state.running);
  await page.evaluate(() => {
    ZNK_INTRO!.fechar();
    // On the grid the camera is on its way.
    ZNK_GAME.state.race!.state = 'racing';
    ZNK_GAME.state.hero!.finished = true;
    ZNK_GAME.state.endBeat = 0.1;
  });

  const card = page.locator('#znk-share');
  const link = card.getByRole('textbox');
  const told = card.getByRole('status');
  await card.locator('img').waitFor();
  // The car stands where the card has no words.
  const [across, down] = await page.evaluate(() => {
    const { heroScreen, W, H } = ZNK_GAME.renderer;
    return [heroScreen!.x / W, heroScreen!.y / H];
  });
  expect(across).toBeCloseTo(0.85, 1);
  expect(down).toBeCloseTo(0.42, 1);
  await link.press('Enter');
  await expect.poll(() => told.textContent()).toBe('Paste the link to your post first.');
  // Keys in a link are no shortcuts of the results below.
  await link.pressSequentially('https://posts.example/old');
  await link.press('Enter');
  await expect.poll(() => told.textContent()).toBe(`This post does not hold the code ${shareCode}.`);
  expect(await page.evaluate(() => ZNK_GAME.state.screen)).toBe('s-results');
  await card.getByRole('button', { name: 'CLOSE' }).click();

  // A session that ends is no reason to ask for a signature in the background, nor to ask the server without end.
  const asked: string[] = [];
  page.on('request', (request) => void asked.push(new URL(request.url()).pathname));
  await page.route('**/arcade/bonus?*', (route) => route.fulfill({ status: 401, json: { error: 'SESSION_INVALID', detail: 'Sign in again.' } }));
  await change(page, winner.key);
  const calls = (): string[] => asked.filter((path) => /auth|bonus/.test(path));
  await expect.poll(() => calls().length).toBe(2);
  await page.waitForTimeout(4000);
  expect(calls()).toEqual(Array(2).fill('/api/perfil/arcade/bonus'));
  await page.unroute('**/arcade/bonus?*');

  await change(page, null);
  await signUp(page);
  const claim = page.locator('#znk-resgate');
  await page.waitForTimeout(1500);
  expect(await claim.isVisible()).toBe(false);

  await change(page, winner.key);
  await claim.click();
  posts.set('new', `I just won ${shareCode}`);
  await link.fill('https://posts.example/new');
  // The answer takes its time, and meanwhile the page looks whether the bonus is still there.
  await page.route('**/arcade/compartilhar', async (route) => {
    const response = await route.fetch();
    await page.waitForResponse('**/arcade/bonus?*');
    await route.fulfill({ response });
  });
  // Without a wallet one is chosen first, and signs in: all of it over the card.
  await page.evaluate(() => {
    sessionStorage.removeItem('test-wallet.answer');
    document.getElementById('b-connect')!.click();
  });
  await card.getByRole('button', { name: 'VERIFY' }).click();
  await page.locator('#wpick', { hasText: 'it only proves the wallet is yours' }).getByText('Test Wallet').click();
  for (const asked of ['CONNECT', 'SIGN A TEXT']) await page.locator('.test-wallet', { hasText: asked }).getByText('APPROVE').click();
  await expect.poll(() => told.textContent()).toBe('Confirmed! Your $MUZZO is on its way.');
  expect(await paidTo(api, winner.wallet)).toEqual([{ amount: String(BONUS) }]);
  await page.keyboard.press('Escape');
  expect([await card.count(), await page.evaluate(() => ZNK_SHARE!.bonusGuardado())]).toEqual([0, null]);
  await claim.waitFor({ state: 'hidden' });
});

test('a bonus is paid once, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  let api: Api;
  const codes = async (): Promise<string> => (await api.game.database.read<{ code: string }>('select code from ranked_races')).map(({ code }) => code).join(' ');
  await expectSafe({
    setup: await network(codes),
    async prepare(opened) {
      api = opened;
      await api.game.database.atomic((query) => query(PRIZE));
    },
    own: /arcade/,
    moves: /compartilhar/,
    steps: [
      {
        done: () => ZNK_GAME.wallet.address !== null,
        act() {
          const rows = [...document.querySelectorAll<HTMLElement>('#wpick .w')];
          const wallet = rows.find((row) => row.textContent.includes('Test Wallet'));
          (wallet ?? document.getElementById('b-connect')!).click();
        },
      },
      {
        done: () => Boolean(ZNK_PERFIL!.nick()),
        act() {
          const nick = document.querySelector<HTMLInputElement>('#pf [name=nick]');
          if (!nick) return ZNK_PERFIL!.abrir('perfil');
          nick.value = ZNK_GAME.wallet.address!.slice(0, 9);
          nick.form!.requestSubmit();
        },
      },
      {
        done: () => localStorage.getItem('won') !== null,
        act() {
          const { address } = ZNK_GAME.wallet;
          const won = { raceId: `won ${address}`, shareCode: `ZNK${address}`, qtdMuzzo: '5,000' };
          ZNK_SHARE!.bonusGuardar({ ...won, pista: 'Monza', sub: '', vencedor: 'LUNA', minhaPos: 1 });
          localStorage.setItem('won', '1');
        },
      },
      {
        done: () => globalThis.ZNK_SHARE?.bonusGuardado() === null,
        act() {
          const form = document.querySelector<HTMLFormElement>('#znk-share .claim');
          if (!form) return document.getElementById('znk-resgate')?.click();
          form.querySelector('input')!.value = `https://posts.example/${ZNK_GAME.wallet.address}`;
          form.requestSubmit();
        },
      },
    ],
    async judge(page) {
      const wallet = await page.evaluate(() => ZNK_GAME.wallet.address!);
      expect(await paidTo(api, wallet)).toEqual([{ amount: String(BONUS) }]);
    },
  });
});
