// What the page's address asks for, applied when everything stands.
import { content } from '../content/content.ts';
import { toU32 } from '../maths/numbers.ts';
import { armMenuMusic, quandoOciosa } from '../screens/menu-music.ts';
import { unlockSeason } from '../race/profile.ts';
import { startRace } from '../race/start.ts';
import { state } from '../race/state.ts';
import { inTurn } from '../ui/load-order.ts';
import { parametro } from '../ui/parameter.ts';

const OWN_MACHINE = ['localhost', '127.0.0.1', ''];

/** Unknown cities, drivers and modes are ignored: nobody may pay for a race that cannot start. */
export function applyAddress(): void {
  const known = (key: string, ids: readonly string[]): string | undefined => ids.find((id) => id === parametro(key));
  state.stage = known('stage', content.SEASON) ?? state.stage;
  state.driver = known('driver', content.DRIVERS.map(({ id }) => id)) ?? state.driver;
  state.mode = known('mode', Object.keys(content.MODES)) ?? state.mode;
  if (parametro('unlockall') && OWN_MACHINE.includes(location.hostname)) unlockSeason();
  if (parametro('seed')) state.pendingSeed = toU32(Number(parametro('seed')));
  if (parametro('auto')) startRace();
  // Opening the sound takes a moment that the title needs.
  else void inTurn('quiet', async () => quandoOciosa(armMenuMusic));
}
