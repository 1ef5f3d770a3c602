// `npm start`: builds the game and serves it, with a test economy of its own; the pages follow their sources.
import { openApi } from '../server/api.ts';
import { serve } from '../server/serve.ts';
import { complain, settings } from './settings.ts';
import { buildPages } from './site.ts';

const PAGES = 'node_modules/.cache/start';

/** Free for non-commercial use only. */
const FORECASTS = 'https://api.open-meteo.com/v1/forecast';

const setup = await settings();
setup.weather ??= FORECASTS;
const [api] = await Promise.all([openApi(setup).catch(complain), buildPages(PAGES, true)]);
const site = await serve(setup.port!, PAGES, api).catch(complain);
console.log(`The game is ready: ${site.address}`);
