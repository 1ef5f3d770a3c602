// What the tab remembers of its table's race, so that a reload changes nothing of it, and an end that was missed is told.
import { session } from '../../ui/store.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { renderer } from '../picture.ts';
import { state } from '../state.ts';

const KEY = 'znk.corrida';

interface KeptRace {
  mesa: string;
  wallet: string | null;
  /** The kind of table. */
  mode: string;
  /** Name of its weather here, and whether it is night. */
  clima?: string;
  noite?: boolean;
}

const kept = (): Partial<KeptRace> => Object(session.getJson(KEY));

/** The table whose race the player was in on this tab, and has seen no end of. */
export function raceOfTab(): string | null {
  const { mesa, wallet } = kept();
  return mesa && wallet === playerAddress() ? mesa : null;
}

/** "Race again" means such a table, also on a page that was loaded anew since the player came by the doors. */
export function rememberDoors(): void {
  const { mode } = kept();
  if (mode) Object.assign(state, { apostaReal: true, arcade: false, mode });
}

let worn = false;

/** Whoever comes back finds the weather of before. */
export function rememberRace(mesa: string): void {
  const last = kept().mesa === mesa ? kept() : {};
  // A page that was loaded anew doesn't know the door.
  session.setJson(KEY, { ...last, mesa, wallet: playerAddress(), mode: state.apostaReal ? state.mode : last.mode });
  const { clima, noite } = last;
  if (!clima) return;
  worn = true;
  Object.assign(globalThis, { ZNK_CLIMA: clima, ZNK_NOITE: noite });
}

/** Once its place is built. */
export function rememberWeather(): void {
  const weather = renderer.cena?.clima;
  if (weather) session.setJson(KEY, { ...kept(), clima: weather.nome, noite: weather.noite === true });
}

export const forgetRace = (): void => session.remove(KEY);

/** The next race has its own. */
export function forgetWeather(): void {
  if (worn) globalThis.ZNK_CLIMA = globalThis.ZNK_NOITE = undefined;
  worn = false;
}
