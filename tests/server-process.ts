// A game server in a process of its own, for tests that end it. Prints its address.
import { run } from '../server/run.ts';
import { readSetup } from '../server/setup.ts';

await run({ ...readSetup(process.env), finality: 1, laps: 1 }, 'public', {});
