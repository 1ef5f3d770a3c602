// `npm run art -- NAME …`: renders the pictures or sounds of art/NAME again.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';
import { CAST } from '../content/drivers.ts';

/** Whom the workshops make pictures of, whose voices ship, and what they say: a voice falls at a full stop, which a bubble needn't have. */
const DRIVERS = CAST.map(({ id }) => id).join(' ');
const SPEAKERS = CAST.filter(({ recorded }) => recorded).map(({ id }) => id).join(' ');
const LINES = JSON.stringify(Object.fromEntries(CAST.map(({ id, lines }) => [id, lines])), (_, text) => (typeof text === 'string' ? text.replace(/\w$/, '$&.') : text));

const [name = '', ...words] = process.argv.slice(2);
const workshops = readdirSync('art').filter((folder) => existsSync(`art/${folder}/build.sh`));
if (workshops.includes(name)) {
  process.exitCode = spawnSync('sh', [`art/${name}/build.sh`, ...words], { stdio: 'inherit', env: { ...process.env, DRIVERS, SPEAKERS, LINES } }).status ?? 1;
} else {
  console.error(`npm run art -- NAME, where NAME is one of ${workshops.join(', ')}`);
  process.exitCode = 2;
}
