// `npm start`: builds the game and serves it, with a test economy of its own; the pages follow their sources.
import { openApi } from '../server/api.ts';
import { serve } from '../server/serve.ts';
import { readSetup } from '../server/setup.ts';
import { buildPages } from './site.ts';

const PAGES = 'node_modules/.cache/start';

const [api] = await Promise.all([openApi(readSetup(process.env)), buildPages(PAGES, true)]);
const site = await serve(Number(process.env['PORT'] ?? 8787), PAGES, api).catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? 'The port is taken: set another one in PORT.' : error.message);
  process.exit(1);
});
console.log(`The game is ready: ${site.address}`);
