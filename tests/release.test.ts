// One release after another: what open pages still need, and how they hear of it.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, test } from 'vitest';
import { serve } from '../server/serve.ts';
import { BUILD } from '../shell/version.ts';
import { follow, lastRelease, moveIn, SERVED } from '../tools/last-release.ts';

const folder = mkdtempSync(join(tmpdir(), 'released-'));
const [site, next] = [join(folder, 'dist'), join(folder, 'next')];
beforeEach(() => rmSync(site, { recursive: true, force: true }));
afterAll(() => rmSync(folder, { recursive: true }));

/** Builds a site with these parts where the last one stands. */
async function release(parts: string[], from?: string, rules = 1): Promise<void> {
  const last = await lastRelease(site, from);
  rmSync(next, { recursive: true, force: true });
  mkdirSync(join(next, 'parts'), { recursive: true });
  writeFileSync(join(next, 'version.json'), JSON.stringify({ build: BUILD }));
  for (const part of parts) writeFileSync(join(next, 'parts', `${part}.js`), part);
  writeFileSync(join(next, `rules-${rules}.html`), '');
  await follow(next, last);
  moveIn(next, site);
}
const parts = (): string => readdirSync(join(site, 'parts')).filter((file) => file.endsWith('.js')).map((file) => file[0]).join('');
/** From now on players have a page of this build open. */
const open = (build: number): void => {
  writeFileSync(join(site, SERVED), '');
  writeFileSync(join(site, 'version.json'), JSON.stringify({ build: String(build) }));
};

test('parts stay for two more releases, however often one is built', async () => {
  for (const [own, all] of [['AB', 'AB'], ['BC', 'ABC'], ['BC', 'ABC'], ['CD', 'ABCD'], ['DE', 'BCDE'], ['EF', 'CDEF']] as const) {
    await release([...own]);
    expect(parts()).toBe(all);
  }
});

test('with the parts stays the page that shows races by the last rules', async () => {
  await release(['A']);
  await release(['B'], undefined, 2);
  expect(readdirSync(site).filter((file) => file.endsWith('.html')).toSorted()).toEqual(['rules-1.html', 'rules-2.html']);
});

test('a release that open pages would never hear of is refused, and changes nothing', async () => {
  await release(['A']);
  // Nobody but the developer has seen that one.
  await release(['B']);
  open(Number(BUILD));
  await release(['B']);
  open(Number(BUILD));
  await expect(release(['C'])).rejects.toThrow(`BUILD in shell/version.ts must be larger than ${BUILD}`);
  expect([parts(), existsSync(join(site, SERVED))]).toEqual(['AB', true]);
  open(Number(BUILD) - 1);
  await release(['C']);
  expect(parts()).toBe('ABC');
});

test('a fresh clone follows the running site', async () => {
  await release(['A']);
  open(Number(BUILD) - 1);
  const running = join(folder, 'running');
  moveIn(site, running);
  const { address, close } = await serve(0, running);
  rmSync(site, { recursive: true });
  await release(['B'], address);
  expect(parts()).toBe('AB');
  await expect(release(['C'], `${address}/nothing`)).rejects.toThrow('/nothing/ holds no whole release of the game (version.json: 404)');
  await close();
});

test('pages for another host are not built without what they must know', () => {
  const env = { PATH: process.env['PATH'], GAME_SERVER: 'https://api.game.example', TREASURY: '' };
  // Should it build all the same, there is no last release to follow.
  const { status, stderr } = spawnSync(process.execPath, ['tools/run.mjs', 'build', folder], { env });
  expect([status, String(stderr)]).toEqual([1, expect.stringMatching(/^GAME_SERVER needs TOKEN_MINT, WAGERS as that server has them.*\.\n$/)]);
});
