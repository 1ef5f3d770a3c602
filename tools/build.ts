// `npm run build`: the finished site and the race core for servers, in dist/.
import { buildSite } from './release.ts';

await buildSite();
