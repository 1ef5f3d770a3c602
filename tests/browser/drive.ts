// Plays the game in the page: a computer holds the player's keys or thumbs, and the clock runs as fast as the machine.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { content } from '../../content/content.ts';
import { replay } from '../../sim/replay.ts';
import { sim } from '../../sim/sim.ts';
import { openPage } from './page.ts';

/** The game on a clock that `until` moves. Races have one lap: enough to see one end. */
export async function openGame(address = '/', options: Parameters<typeof openPage>[1] = {}): Promise<Page> {
  const page = await openPage('about:blank', options);
  await page.clock.install();
  await page.goto(address);
  await page.evaluate(() => {
    for (const track of ZNK_CONTENT.TRACKS) track.laps = 1;
  });
  return page;
}

/**
 * Lets the page's own time pass until the condition holds; a second at a time at first. It hardly moves while a race is
 * being loaded: the line keeps real time, and a race begins with what it has after a while.
 */
export async function until(page: Page, condition: () => boolean, mostSeconds = 300): Promise<void> {
  const loads = (): boolean => {
    const state = globalThis.ZNK_GAME?.state;
    return Boolean(state?.running && !state.ready);
  };
  for (let past = 0; past < mostSeconds; ) {
    if (await page.evaluate(condition)) return;
    const loading = await page.evaluate(loads);
    const seconds = loading ? 0.01 : past < 5 ? 1 : 5;
    await page.clock.runFor(1000 * seconds);
    if (!loading) past += seconds;
  }
  throw new Error(`still not so after ${mostSeconds} s: ${condition}`);
}

export const raceIsOver = (): boolean => ZNK_GAME.state.screen === 's-results';

/** Runs the page's log again and compares it with what the page itself saw and shows. */
export async function expectHonestLog(page: Page): Promise<void> {
  const seen = await page.evaluate(() => {
    const { race, recorder } = ZNK_GAME.state;
    const names = document.querySelectorAll('#res-table tbody tr td:nth-child(2)');
    return {
      log: recorder!.toLog(),
      fingerprint: ZNK2.fingerprint(race!),
      order: race!.order.map((car) => car.id),
      table: Array.from(names, (cell) => cell.textContent),
    };
  });
  // The pages race one lap; what a log says about that stands in its header.
  const { race, heroId } = replay.replay(sim, content, seen.log, { keepRace: true });
  // The log ends with the player's own race.
  race!.playOut();
  expect([heroId, sim.fingerprint(race!), race!.order.map((car) => car.id)]).toEqual(['muzzo', seen.fingerprint, seen.order]);
  expect(seen.table).toEqual(seen.order.map((id) => content.DRIVERS.find((driver) => driver.id === id)!.name));
}

/** From now on the player does what the car needs, once a frame, and only one picture of so many is painted: none unless given. */
export async function takeTheWheel(page: Page, by: 'keys' | 'thumbs', painted = Infinity): Promise<void> {
  await page.evaluate(([means, every]) => {
    const { state, renderer } = ZNK_GAME;
    const paint = renderer.draw.bind(renderer);
    let frames = 0;
    let pilot: InstanceType<typeof ZNK2.AiDriver> | null = null;

    const held = new Set<string>();
    const key = (code: string, down: boolean): void => {
      if (held.has(code) === down) return;
      if (down) held.add(code);
      else held.delete(code);
      dispatchEvent(new KeyboardEvent(down ? 'keydown' : 'keyup', { code }));
    };

    const fingers = new Map<string, Touch>();
    const finger = (selector: string, down: boolean, x = 0): void => {
      const target = document.querySelector(selector)!;
      const was = fingers.get(selector);
      if (!down && !was) return;
      const box = target.getBoundingClientRect();
      const at = { clientX: box.x + box.width / 2 + x, clientY: box.y + box.height / 2 };
      const touch = new Touch({ identifier: selector.length, target, ...at });
      if (down) fingers.set(selector, touch);
      else fingers.delete(selector);
      const type = !down ? 'touchend' : was ? 'touchmove' : 'touchstart';
      target.dispatchEvent(new TouchEvent(type, { touches: [...fingers.values()], changedTouches: [touch], bubbles: true }));
    };

    renderer.draw = (shown, car, dt) => {
      if (++frames % every === 0) paint(shown, car, dt);
      const { race, hero } = state;
      if (!race || !hero || state.paused) return;
      if (pilot?.v !== hero) pilot = new ZNK2.AiDriver(hero, 0.94, new ZNK2.Rng(1));
      const input = { ...hero.input };
      const drives = race.state === 'racing' && !hero.finished;
      if (drives) pilot.think(race.time, race.order[0]!.progress, race);
      const { steer, throttle, brake } = hero.input;
      Object.assign(hero.input, input);
      if (means === 'keys') {
        key('KeyW', throttle > 0.5);
        key('KeyS', brake > 0.5);
        key('KeyA', steer < -0.3);
        key('KeyD', steer > 0.3);
      } else {
        // What it touches while the stick isn't there, it never holds.
        finger('#stick', drives, steer * 42);
        finger('#touch [data-k="brake"]', brake > 0.5);
      }
    };
  }, [by, painted] as const);
}
