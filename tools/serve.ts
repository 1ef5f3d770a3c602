// `npm run serve`: the built game with its API, for the world.
import { existsSync } from 'node:fs';
import { run } from '../server/run.ts';
import { complain, settings } from './settings.ts';

const PAGES = 'dist';

if (!existsSync(`${PAGES}/index.html`)) {
  console.error(`There is no ${PAGES}/ with the game beside server.mjs: \`npm run build\` makes both.`);
  process.exit(1);
}
const setup = await settings();
await run(setup, PAGES, { host: setup.host ?? null, whole: true }).catch(complain);
