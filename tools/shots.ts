// `npm run shots`: pictures of every screen in any size and language, and of each circuit by day, in rain, at night and through each camera.
import { existsSync, mkdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { chromium, type BrowserContextOptions, type Page } from 'playwright-core';
import { content } from '../content/content.ts';
import type { Language } from '../i18n/languages.ts';
import { openApi } from '../server/api.ts';
import { serve } from '../server/serve.ts';
import { readSetup } from '../server/setup.ts';
import { findChromium } from './chromium.ts';
import { arePicturesEqual } from './compare-pictures.ts';
import { pretendCard } from './graphics-card.ts';
import { holdClock, runningClock, type Clock } from './held-page.ts';
import { buildPages } from './site.ts';
import { inEach, isPhone, tour, windowOf, type Size } from './tour.ts';

const HELP = `npm run shots -- [options] [words that a picture's name must have one of]
  --size 960x540    of the screens; may stand several times
  --language ru     the same
  --held            clock and dice stand still, so that equal code gives equal pictures; takes a choice of them
  --into FOLDER     shots, or with --held shots/held
  --against FOLDER  then says what differs from the pictures in there; implies --held
  --card            races as a graphics card shows them; into shots/card`;

const PAGES = 'node_modules/.cache/shots';
const SIZES = ['1920x1080', '1280x720', '844x390'];
/** Nothing arrives from beyond this machine, no picture is painted before it is decoded, and what changes is painted whole: its edges would tell when it changed. */
const HELD_BROWSER = ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost', '--disable-checker-imaging', '--disable-partial-raster'];
/** Pages open at once. */
const PAGES_AT_ONCE = 3;
/** Milliseconds for pictures to arrive and movements to end. */
const SETTLE = 1500;

/** What a held page shows without a server: each screen by its name and the way to it from the last one; the numbers are milliseconds. */
const WAY: [name: string, ...steps: (string | number)[]][] = [
  ['title'],
  ['modes', 700],
  ['drivers', 'Escape', 'Enter'],
  ['workshop', 'Enter'],
  ['city', 'Enter'],
  ['stake', 'Enter'],
  ['intro', 'Enter', 1500],
  ['start', 'Space', 1000],
  ['race', 8000],
  ['pause', 'Escape'],
  ['results'],
];

/** The ticks of a race at which a circuit is seen: the start, and three places of a lap. */
const PLACES = [300, 600, 900, 1500];
/** What the circuits are seen in. */
const WEATHER = { day: 'clima=sol&noite=0', rain: 'clima=chuva&noite=0', night: 'clima=sol&noite=1' };
/** The cameras beside the classic one, as a player chooses them. */
const VIEWS = ['cima', 'dentro', 'teto'];
/** What is enough to see whether anything has changed. */
const CHOICE = ['1280x720', '844x390', 'day-1', 'day-3', 'sao-paulo-rain-2', 'tokyo-night-2'];

const { values: options, positionals: words } = parseArgs({
  allowPositionals: true,
  options: {
    size: { type: 'string', multiple: true, default: SIZES },
    language: { type: 'string', multiple: true, default: ['en'] },
    held: { type: 'boolean' },
    into: { type: 'string' },
    against: { type: 'string' },
    card: { type: 'boolean' },
    help: { type: 'boolean' },
  },
});
if (options.help) {
  console.log(HELP);
  process.exit();
}
if (options.against !== undefined && !existsSync(options.against)) {
  console.error(`There is no folder ${options.against}.`);
  process.exit(2);
}
const compared = options.held || options.against !== undefined;
// Without a card what one draws takes so long that the game would leave some of it out, if time passed.
const held = compared || options.card;
const folder = options.into ?? (options.card ? 'shots/card' : held ? 'shots/held' : 'shots');
const wanted = words.length === 0 && compared ? CHOICE : words;
const sizes = options.size.map((size) => size.split('x').map(Number) as [number, number]);
const languages = options.language as Language[];

mkdirSync(folder, { recursive: true });
await buildPages(PAGES);
const site = await serve(0, PAGES);
const browser = await chromium.launch({ executablePath: findChromium(), args: held ? HELD_BROWSER : [] });
const jobs = [
  ...(held ? sizes.map((size) => () => takeScreens(size)) : [takeTours]),
  ...content.TRACKS.flatMap(({ id }) => Object.entries(WEATHER).map(([name, address]) => () => takeLap(id, name, address))),
  ...content.TRACKS.flatMap(({ id }) => VIEWS.map((view) => () => takeLap(id, view, WEATHER.day, view))),
];
await Promise.all(Array.from({ length: PAGES_AT_ONCE }, async () => {
  for (let job = jobs.shift(); job; job = jobs.shift()) await job();
}));
if (options.against !== undefined && !(await arePicturesEqual(browser, options.against, folder, isWanted))) process.exitCode = 1;
await browser.close();
site.close();

async function open(address: string, view: BrowserContextOptions, camera = ''): Promise<{ page: Page; clock: Clock }> {
  const page = await browser.newPage(view);
  if (options.card) await pretendCard(page);
  await page.addInitScript(([view, language]) => {
    if (view) localStorage.setItem('znk2_visao', view);
    localStorage.setItem('kq_lang_v2', language!);
  }, [camera, languages[0]!]);
  const clock = held ? await holdClock(page) : runningClock(page);
  await page.goto(`${site.address}/?seed=7&${address}`);
  return { page, clock };
}

/** Desktops first, then phones: they share the dice. */
async function takeTours(): Promise<void> {
  // It takes minutes, and shows nothing of what a track's name asks for.
  if (wanted.length > 0 && wanted.every((word) => content.TRACKS.some(({ id }) => word.includes(id)))) return;
  const random = Math.random;
  for (const some of [sizes.filter((size) => !isPhone(size)), sizes.filter(isPhone)]) {
    if (!some.length) continue;
    const api = await openApi({ ...readSetup({}), data: undefined, finality: 2, laps: 1 });
    const hall = await serve(0, PAGES, api);
    const page = await browser.newPage({ ...windowOf(some[0]!), reducedMotion: 'reduce' });
    const look = async (name: string): Promise<void> => {
      if (some.some((size) => isWanted(`${name}-${size.join('x')}`))) await inEach(page, some, languages, (ending) => take(page, name + ending));
    };
    await tour(page, hall.address, look, (value) => (Math.random = () => value));
    Math.random = random;
    await page.close();
    hall.close();
    await api.close();
  }
}

async function takeScreens(size: Size): Promise<void> {
  const ways = WAY.map(([name, ...steps]) => ({ name: `${name}-${size.join('x')}`, steps }));
  if (!ways.some(({ name }) => isWanted(name))) return;
  const { page, clock } = await open('clima=sol&noite=0', { ...windowOf(size), deviceScaleFactor: isPhone(size) ? 2 : 1 });
  for (const { name, steps } of ways) {
    // Without a server the way on leads past them.
    if (name.startsWith('modes')) await page.evaluate(() => ZNK_MODO!.abrir());
    for (const step of steps) {
      if (typeof step === 'number') await clock.pass(step);
      else await page.keyboard.press(step);
    }
    if (name.startsWith('results')) await endRace(page);
    await clock.pass(SETTLE);
    await take(page, name);
  }
  await page.close();
}

/** The rest of the race in a moment, driven by nobody. */
async function endRace(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  await page.evaluate(() => {
    ZNK_GAME.state.hero!.finished = true;
    ZNK_GAME.state.endBeat = 0.1;
  });
}

async function takeLap(track: string, weather: string, address: string, camera?: string): Promise<void> {
  const places = PLACES.slice(0, camera ? 2 : undefined).map((tick, place) => ({ tick, name: `race-${track}-${weather}-${place + 1}` })).filter(({ name }) => isWanted(name));
  if (places.length === 0) return;
  const { page, clock } = await open(`auto=1&stage=${track}&${address}`, { viewport: { width: 1280, height: 720 } }, camera);
  for (const { tick, name } of places) {
    await clock.passToTick(tick);
    await take(page, name);
  }
  await page.close();
}

function isWanted(name: string): boolean {
  return wanted.length === 0 || wanted.some((word) => name.includes(word));
}

async function take(page: Page, name: string): Promise<void> {
  if (!isWanted(name)) return;
  await page.screenshot({ path: `${folder}/${name}.png`, animations: held ? 'disabled' : 'allow' });
  console.log(`${folder}/${name}.png`);
}
