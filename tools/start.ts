// `npm start`: builds the game and serves it; the pages follow their sources.
import { serve } from '../server/serve.ts';
import { buildPages } from './site.ts';

const PAGES = 'node_modules/.cache/start';

await buildPages(PAGES, true);
const site = await serve(Number(process.env['PORT'] ?? 8787), PAGES).catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? 'The port is taken: set another one in PORT.' : error.message);
  process.exit(1);
});
console.log(`The game is ready: ${site.address}`);
