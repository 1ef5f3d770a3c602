// What players ask the server about ranked races: it issues them, scores their logs, and pays for posts.
import { issueLeadRace, issueRace, readBonus, sendLeadRace, sendRace, sharePost } from '../../protocol/ranked.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import type { RequestError } from '../../ui/request.ts';
import { T } from '../../ui/translate.ts';
import { ask } from '../../wallet/server.ts';

export const emitirArcade = (track: string, driver: string, field: number) => ask(issueRace, { track, driver, field });
export const enviarArcade = (raceId: string, log: RaceLog) => ask(sendRace, { raceId, log });
export const confirmarCompartilhamento = (raceId: string, url: string) => ask(sharePost, { raceId, url });
export const bonusDe = (raceId: string) => ask(readBonus, { raceId });

const issueForLead = (leadId: string, track: string, driver: string, field: number) =>
  ask(issueLeadRace, { leadId, sessionId: leadId, track, driver, field }).catch((error: RequestError) => {
    // Somebody had the account deleted: the next start asks for a new one.
    if (error.status === 404) globalThis.ZNK_SIGNUP?.sair();
    throw error;
  });
const sendForLead = (raceId: string, log: RaceLog) => ask(sendLeadRace, { raceId, log });

/** A race is sent the way on which it was issued; one that an earlier page has left goes either way. */
let modoPerfil = !globalThis.ZNK_RANKING?.eu();

/** For players with a profile, else for those who signed up with an account of another site. */
export async function emitir(track: string, driver: string, field: number) {
  modoPerfil = Boolean(globalThis.ZNK_PERFIL?.nick());
  if (modoPerfil) return emitirArcade(track, driver, field);
  const lead = globalThis.ZNK_RANKING?.eu();
  if (!lead?.nick) throw new Error(T('Choose a nickname first.'));
  return issueForLead(lead.leadId, track, driver, field);
}

export async function enviar(raceId: string, log: RaceLog) {
  try {
    return await (modoPerfil ? enviarArcade : sendForLead)(raceId, log);
  } catch (error) {
    if (!(error as Error).message.includes('ja foi enviada')) throw error;
    // An earlier attempt has arrived and only its answer was lost: the server tells it once more.
    return bonusDe(raceId);
  }
}
