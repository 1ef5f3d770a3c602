// `npm run build`: the finished site and the race core for servers, in dist/. An address or a folder behind `--` names the last release.
import { WrongSetting } from '../server/environment.ts';
import { buildSite } from './release.ts';
import { complain } from './settings.ts';

const { GAME_SERVER } = process.env;
// An empty one says that the server has none.
const unknown = ['TOKEN_MINT', 'TREASURY', 'WAGERS'].filter((name) => process.env[name] === undefined);
if (GAME_SERVER && unknown.length > 0) {
  complain(new WrongSetting('GAME_SERVER', `needs ${unknown.join(', ')} as that server has them: pages on another host know only what the build tells them`));
}
await buildSite(process.argv[2]).catch(complain);
