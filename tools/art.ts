// `npm run art -- NAME …`: renders the pictures or sounds of art/NAME again.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';

const [name = '', ...words] = process.argv.slice(2);
const workshops = readdirSync('art').filter((folder) => existsSync(`art/${folder}/build.sh`));
if (workshops.includes(name)) {
  process.exitCode = spawnSync('sh', [`art/${name}/build.sh`, ...words], { stdio: 'inherit' }).status ?? 1;
} else {
  console.error(`npm run art -- NAME, where NAME is one of ${workshops.join(', ')}`);
  process.exitCode = 2;
}
