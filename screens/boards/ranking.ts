// Who races for the ranking: players with a profile, else those who signed up with an account of another site. Their own
// board is loaded when it is opened.
import { PAISES } from '../../protocol/countries.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { T } from '../../ui/translate.ts';
import { bandeira, paisProvavel } from './countries.ts';
import { storedLead, type Lead } from './lead.ts';

const board = () => import('./lead-board.ts');
const calls = () => import('../account/calls.ts');

let eu = storedLead();
/** A race is sent the way on which it was issued; one that an earlier page has left goes either way. */
let modoPerfil = !eu;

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
  async emitir(track: string, driver: string, field: number) {
    modoPerfil = Boolean(globalThis.ZNK_PERFIL?.nick());
    if (modoPerfil) return globalThis.ZNK_PERFIL!.emitirArcade(track, driver, field);
    if (!eu?.nick) throw new Error(T('Choose a nickname first.'));
    return (await calls()).issueForLead(eu.leadId, track, driver, field);
  },
  async enviar(raceId: string, log: RaceLog) {
    const { bonusDe, sendForLead } = await calls();
    try {
      if (modoPerfil && globalThis.ZNK_PERFIL) return await globalThis.ZNK_PERFIL.enviarArcade(raceId, log);
      return await sendForLead(raceId, log);
    } catch (error) {
      if (!(error as Error).message.includes('ja foi enviada')) throw error;
      // An earlier attempt has arrived and only its answer was lost: the server tells it once more.
      return bonusDe(raceId);
    }
  },
  temConta: (): boolean => Boolean(globalThis.ZNK_PERFIL?.nick() || eu?.nick),
  eu: (): Lead | null => eu,
  definirLead(leadId: string, nick = '', pais = ''): void {
    eu = leadId ? { leadId, nick, pais } : null;
  },
};
export type Ranking = typeof ranking;
