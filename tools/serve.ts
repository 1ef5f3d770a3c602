// `npm run serve`: the built game with its API, for the world.
import { existsSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { WrongSetting } from '../server/environment.ts';
import { run } from '../server/run.ts';
import { sitesOf } from '../server/setup.ts';
import { SERVED } from './last-release.ts';
import { complain, settings } from './settings.ts';

const PAGES = 'dist';

if (!existsSync(`${PAGES}/index.html`)) {
  console.error(`There is no ${PAGES}/ with the game beside server.mjs: \`npm run build\` makes both.`);
  process.exit(1);
}
const setup = await settings();
if (setup.node && !sitesOf(setup).length) complain(new WrongSetting('GAME_ADDRESS', 'must name the site of the game, or GAME_ORIGINS its sites: wallets with real tokens sign in to them'));
await run(setup, PAGES, { host: setup.host ?? null, whole: true }).catch(complain);
// Real players have it open from now on, and the next build heeds them. Where nothing can be written, nothing is built.
if (setup.node) await writeFile(`${PAGES}/${SERVED}`, '').catch(() => {});
