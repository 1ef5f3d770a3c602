// What players ask the server about profiles and ranked races.
import { readProfile } from '../../protocol/profile.ts';
import { issueLeadRace, issueRace, readBonus, sendLeadRace, sendRace, sharePost } from '../../protocol/ranked.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import type { RequestError } from '../../ui/request.ts';
import { ask } from '../../wallet/server.ts';

export const profileOf = (wallet: string) => ask(readProfile, { wallet });

export const emitirArcade = (track: string, driver: string, field: number) => ask(issueRace, { track, driver, field });
export const enviarArcade = (raceId: string, log: RaceLog) => ask(sendRace, { raceId, log });
export const confirmarCompartilhamento = (raceId: string, url: string) => ask(sharePost, { raceId, url });
export const bonusDe = (raceId: string) => ask(readBonus, { raceId });

export const issueForLead = (leadId: string, track: string, driver: string, field: number) =>
  ask(issueLeadRace, { leadId, sessionId: leadId, track, driver, field }).catch((error: RequestError) => {
    // Somebody had the account deleted: the next start asks for a new one.
    if (error.status === 404) globalThis.ZNK_SIGNUP?.sair();
    throw error;
  });
export const sendForLead = (raceId: string, log: RaceLog) => ask(sendLeadRace, { raceId, log });
