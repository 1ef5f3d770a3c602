// What a race is worth, to whom, and what "race again" costs.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openPage } from './page.ts';

/** A race without frames, so that nothing happens but what the test does. */
async function open(address: string): Promise<Page> {
  // `address` is appended to the query, so it is either empty or begins with `&`.
  const page = await openPage(`/?nointro=1&seed=7${address}`);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // Nobody raises.
  await page.evaluate(() => {
    // Stands in for the raise round and closes at once with the base, so the entry stays at its
    // first amount and no dialog waits for a press.
    const abrir = ({ base, aoFechar }: Parameters<NonNullable<typeof ZNK_BID>['abrir']>[0]): void => aoFechar(base);
    Object.assign(globalThis, { ZNK_BID: { TETO_MULT: 1, abrir } });
  });
  return page;
}

/** Ends the race on the page with the player in front, and says what the results tell. */
const win = (page: Page) =>
  page.evaluate(async () => {
    const { race, hero } = ZNK_GAME.state;
    for (const car of race!.cars) car.finished = true;
    race!.state = 'finished';
    hero!.pos = 1;
    // The hero moves to the front, and the others keep their order, because they compare as equal
    // and the sort is stable.
    race!.order.sort((a, b) => Number(b === hero) - Number(a === hero));
    ZNK_GAME.finishRace();
    // Lets promises that are ready settle first, since note and credits may be written after
    // `finishRace` has returned.
    await new Promise((end) => setTimeout(end));
    const text = (id: string): string => document.getElementById(id)!.textContent;
    return { screen: ZNK_GAME.state.screen, title: text('res-title'), prize: text('res-prize'), note: text('res-note'), credits: localStorage.getItem('znk2_credits') };
  });

test('no entry, no prize; who paid one is paid by whoever took it, and pays again for another race', async () => {
  const page = await open('&mode=duel');
  // Started directly, past the stake screen, so no entry is taken and a win leaves the 1,000,000
  // credits as they were.
  await page.evaluate(() => ZNK_GAME.startRace());
  expect(await win(page)).toMatchObject({ screen: 's-results', title: 'WINNER', prize: '', note: '', credits: '1000000' });

  // The same race again is free as well.
  await page.locator('#b-again').click();
  expect(await win(page)).toMatchObject({ prize: '', credits: '1000000' });
  expect(await page.evaluate(() => ZNK_INTRO!.recorde(ZNK_GAME.state.stage))).toMatchObject({ corridas: 2, place: 1 });

  // Ten thousand go, nineteen thousand come.
  await page.evaluate(() => {
    ZNK_GAME.state.mode = 'duel';
    ZNK_GAME.show('s-stake');
    document.getElementById('b-race')!.click();
  });
  // Each round adds 9,000: 1,000,000 - 10,000 + 19,000 = 1,009,000, and the second ends at
  // 1,018,000. "Again" therefore has to take a new entry.
  for (const credits of ['1009000', '1018000']) {
    await page.waitForFunction(() => ZNK_GAME.state.running);
    expect(await win(page)).toMatchObject({ prize: '+19.0K $MUZZO', note: 'Practice credits paid out locally.', credits });
    await page.locator('#b-again').click();
  }
});

test('a race moves, ends and is left as its kind says; one that others keep running cannot be paused', async () => {
  const page = await open('');
  await page.evaluate(() => {
    const told: string[] = [];
    Object.assign(globalThis, { told });
    ZNK_GAME.startRace({
      treino: false,
      pausable: false,
      // The kind moves the race itself and stops at 20 ticks, which gives the test a fixed point
      // to wait for and to compare at the end.
      advance: (race) => void (race.ticks < 20 && race.tick()),
      flag: () => void told.push('flag'),
      leave: () => void told.push('leave'),
      end() {
        told.push('end');
        // Ending is up to the kind as well: the wait further down goes on until `running` is
        // false.
        ZNK_GAME.state.running = false;
      },
    });
  });
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks === 20);
  await page.keyboard.press('Escape');
  await page.evaluate(() => {
    // `hidden` is a getter inherited from the prototype, so a property of the document's own
    // covers it. The event then makes the page look.
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
    ZNK_GAME.state.hero!.finished = true;
  });
  await page.waitForFunction(() => !ZNK_GAME.state.running);
  // Escape asks the kind to leave instead of pausing, hiding the page adds nothing, and the
  // finished hero brings the flag before the end.
  expect(await page.evaluate(() => [ZNK_GAME.state.race!.ticks, ZNK_GAME.state.paused, ...(globalThis as unknown as { told: string[] }).told])).toEqual([
    20, false, 'leave', 'flag', 'end',
  ]);
});

test('the results stand whatever the sound does, and follow the language', async () => {
  const page = await open('');
  await page.evaluate(() => {
    ZNK_GAME.startRace();
    // Typed as never returning, so it fits in place of any of the sound functions.
    const fail = (): never => {
      throw new Error('no sound');
    };
    Object.assign(ZNK_AUDIO, { stopMusic: fail, stopEngine: fail, stopTyres: fail, suspende: fail, setMusic: fail });
    ZNK_AUDIO.sfx.win = fail;
  });
  expect(await win(page)).toMatchObject({ screen: 's-results', title: 'WINNER' });
  // The race is counted in the profile although the sound calls threw on the way to the results.
  expect(await page.evaluate(() => ZNK_GAME.profile.races)).toBe(1);
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await expect.poll(() => page.locator('#res-title').textContent()).toBe('VENCEDOR');
});

test('the last picture shows the race as its player left it, and goes before the next one is there', async () => {
  const page = await open('');
  // With this option `visibility: hidden` counts as not visible too; by default the check would
  // pass over it.
  const seen = () => page.evaluate(() => ['game', 'hud-tl'].map((id) => document.getElementById(id)!.checkVisibility({ visibilityProperty: true })));
  const ready = () => page.waitForFunction(() => ZNK_GAME.state.ready);
  await page.evaluate(() => ZNK_GAME.startRace());
  await ready();
  expect(await seen()).toEqual([true, true]);
  const [left, painted, over] = await page.evaluate(() => {
    const { renderer, state } = ZNK_GAME;
    const draw = renderer.draw.bind(renderer);
    const painted: number[] = [];
    // The wrapper notes the tick at which a picture is painted and then paints as before.
    renderer.draw = (race, hero, dt) => {
      painted.push(race.ticks);
      draw(race, hero, dt);
    };
    const { ticks } = state.race!;
    ZNK_GAME.finishRace();
    return [ticks, painted, state.race!.ticks];
  });
  // One picture, at the tick where the player left. `finishRace` then runs the race on, so `over`
  // is larger, but those later ticks must not be painted.
  expect(painted).toEqual([left]);
  expect(over).toBeGreaterThan(left);
  await page.evaluate(() => ZNK_GAME.startRace());
  // Read right after the start and before `ready`: the old picture and the display over it must be
  // hidden by then, or the last race would show under the new one.
  expect(await seen()).toEqual([false, false]);
  await ready();
  expect(await seen()).toEqual([true, true]);
});
