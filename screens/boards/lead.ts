// The player's account from another site, as this device remembers it.
import { local } from '../../ui/store.ts';

const KEY = 'znk.cadastro.v1';

export interface Lead {
  leadId: string;
  /** First name, and the site that told it. */
  nome?: string;
  provider?: string;
  /** Empty until chosen. */
  nick: string;
  pais: string;
}

export function storedLead(): Lead | null {
  const found = local.getJson(KEY) as Partial<Lead> | null;
  return found?.leadId ? { ...found, leadId: String(found.leadId), nick: found.nick ?? '', pais: found.pais ?? '' } : null;
}

/** Keeps it, or with null forgets it. */
export function storeLead(lead: Partial<Lead> | null): void {
  if (lead) local.setJson(KEY, lead);
  else local.remove(KEY);
}

/** Another window of the game has stored one, or changed it. */
export function onLeadElsewhere(listener: (lead: Lead) => void): void {
  addEventListener('storage', ({ key }) => {
    const lead = key === KEY && storedLead();
    if (lead) listener(lead);
  });
}
