// Who brought this player, and the links by which this player brings others. The server alone pays for it.
import { parametro } from '../../ui/parameter.ts';
import { local } from '../../ui/store.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { settings } from '../../wallet/solana-config.ts';
import { heldProfile } from './held-profile.ts';

const KEY = 'znk2_ref';
/** Whole tokens for each player that somebody brings. */
const BONUS = 10_000;
const ADDRESS = /^[1-9A-HJ-NP-Za-km-z]{32,44}$/;
const NICK = /^[\w-]{3,16}$/;

interface ReferralRecord {
  /** Nickname or address. */
  ref: string;
  /** ISO 8601, as is `usedAt`. */
  at: string;
  /** Declared in a paid entry, with this signature. */
  used: boolean;
  sig: string | null;
  usedAt?: string;
}

const isAddress = (value: unknown): boolean => typeof value === 'string' && ADDRESS.test(value);
const isRef = (value: unknown): boolean => isAddress(value) || (typeof value === 'string' && NICK.test(value));

function stored(): ReferralRecord | null {
  const record = local.getJson(KEY) as ReferralRecord | null;
  return record?.ref ? record : null;
}

/** Where shared links lead: the page's own address helps nobody else when it is a file or inside an app. */
const JOGO = settings.game || (globalThis.location ? location.origin + location.pathname : '');

export const ref = {
  BONUS,
  /** One level deep: whoever brought the one who brought a player gets nothing. */
  LEVELS: 1,
  JOGO,
  isAddress,
  isRef,
  /** Takes the referral out of the page's address. The first valid one stays for good. */
  capture(): ReferralRecord | null {
    const known = stored();
    const asked = parametro('ref')?.replaceAll('+', ' ').trim();
    if (known || !asked || !isRef(asked)) return known;
    const record = { ref: asked, at: new Date().toISOString(), used: false, sig: null };
    local.setJson(KEY, record);
    return record;
  },
  /** What a paid entry declares; nobody brings themselves. */
  forMemo(payer?: string | null): string | null {
    const record = stored();
    return record && !record.used && record.ref !== payer ? record.ref : null;
  },
  markUsed(signature: string | null = null): void {
    const record = stored();
    if (record) local.setJson(KEY, { ...record, used: true, sig: signature, usedAt: new Date().toISOString() });
  },
  linkFor(referral: string, base = JOGO): string | null {
    return isRef(referral) ? `${base.replace(/[?#].*/s, '').replace(/index\.html$/, '')}?ref=${encodeURIComponent(referral)}` : null;
  },
  status() {
    const { ref: referral = null, used = false, sig: signature = null } = stored() ?? {};
    return { ref: referral, used, signature, bonus: BONUS, levels: 1 };
  },
};
export type Referral = typeof ref;

/** By nickname, else by wallet; without either it brings players but no bonus. */
export function playerLink(): string {
  const own = heldProfile()?.nick || playerAddress();
  return (own && ref.linkFor(own)) || JOGO;
}
