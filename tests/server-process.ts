// A game server in a process of its own, for tests that end it. Prints its address.
import { openApi } from '../server/api.ts';
import { serve } from '../server/serve.ts';
import { readSetup } from '../server/setup.ts';

const api = await openApi({ ...readSetup(process.env), finality: 1 });
const site = await serve(Number(process.env['PORT']), 'public', api);
console.log(site.address);
