// Who races for the ranking: players with a profile, else those who signed up with an account of another site. Their own
// board is loaded when it is opened.
import { PAISES } from '../../protocol/countries.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { bandeira, paisProvavel } from './countries.ts';
import { storedLead, type Lead } from './lead.ts';

const board = () => import('./lead-board.ts');
const calls = () => import('../../race/ranked/calls.ts');

let eu = storedLead();

export const ranking = {
  PAISES,
  bandeira,
  paisProvavel,
  abrir: (): void => void board().then(({ abrir }) => abrir()),
  fechar: (): void => void board().then(({ fechar }) => fechar()),
  /** Asks for the nickname that a new account still needs, then goes on. */
  pedirNick(next: () => void): void {
    if (!eu || eu.nick) next();
    else board().then(({ pedirNick }) => pedirNick(next), next);
  },
  emitir: async (track: string, driver: string, field: number) => (await calls()).emitir(track, driver, field),
  enviar: async (raceId: string, log: RaceLog) => (await calls()).enviar(raceId, log),
  temConta: (): boolean => Boolean(globalThis.ZNK_PERFIL?.nick() || eu?.nick),
  eu: (): Lead | null => eu,
  definirLead(leadId: string, nick = '', pais = ''): void {
    eu = leadId ? { leadId, nick, pais } : null;
  },
};
export type Ranking = typeof ranking;
