// The server of `npm start`, in a process of its own: it is told where the pages lie, and tells its address.
import { lookup } from 'node:dns/promises';
import { openApi } from '../server/api.ts';
import { serve } from '../server/serve.ts';
import { complain, settings } from './settings.ts';

/** Free for non-commercial use only. */
const FORECASTS = 'https://api.open-meteo.com/v1/forecast';

// Whatever ends it, the next start finishes what it had begun.
process.on('disconnect', () => process.exit());
// A key press reaches it too.
process.on('SIGINT', () => {});
const setup = await settings();
setup.weather ??= FORECASTS;
const api = await openApi(setup).catch(complain);
// Small containers have no list of hosts.
const host = await lookup('localhost').then(() => 'localhost', () => '127.0.0.1');
const { address } = await serve(setup.port!, process.argv[2]!, api, { host }).catch(complain);
process.send!(address);
