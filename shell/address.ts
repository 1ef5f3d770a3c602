// What the page's address asks for, applied when everything stands.
import { content } from '../content/content.ts';
import { toU32 } from '../maths/numbers.ts';
import { armMenuMusic, quandoOciosa } from '../screens/menu-music.ts';
import { unlockSeason } from '../race/profile.ts';
import { startRace } from '../race/start.ts';
import { state } from '../race/state.ts';

const OWN_MACHINE = ['localhost', '127.0.0.1', ''];

/** Unknown cities, drivers and modes are ignored: nobody may pay for a race that cannot start. */
export function applyAddress(): void {
  const query = new URLSearchParams(location.search);
  const known = (key: string, ids: readonly string[]): string | undefined => ids.find((id) => id === query.get(key));
  state.stage = known('stage', content.SEASON) ?? state.stage;
  state.driver = known('driver', content.DRIVERS.map(({ id }) => id)) ?? state.driver;
  state.mode = known('mode', Object.keys(content.MODES)) ?? state.mode;
  if (query.get('unlockall') && OWN_MACHINE.includes(location.hostname)) unlockSeason();
  if (query.get('seed')) state.pendingSeed = toU32(Number(query.get('seed')));
  if (query.get('auto')) startRace();
  else quandoOciosa(armMenuMusic);
}
