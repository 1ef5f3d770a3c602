// The profile of the connected wallet, as the page knows it. Only what the server says of that very wallet is held.
import { TROCA_NICK_RAW } from '../../content/prices.ts';
import type { AccountProfile } from '../../protocol/profile.ts';
import { semErro } from '../../ui/attempt.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { solana } from '../../wallet/solana-config.ts';

/** `offline`: stands in for the profile until the server answers. */
export type HeldProfile = AccountProfile & { offline?: boolean };

/** Milliseconds until a server that did not answer is asked again. */
const AGAIN = 5000;
const NOTHING = { pontos: 0, vitorias: 0, podios: 0, corridas: 0 };

let held: HeldProfile | null = null;
/** Counts questions and changes: an answer that something newer has overtaken is no news. */
let newest = 0;
let again: ReturnType<typeof setTimeout> | undefined;
const listeners: (() => void)[] = [];

export const heldProfile = (): HeldProfile | null => held;

/** The server knows of no nickname for this wallet: nothing goes on without one. */
export const obrigatorio = (): boolean => held !== null && !held.nick && !held.offline;

/** Called whenever the held profile has changed. */
export function onProfile(listener: () => void): void {
  listeners.push(listener);
}

export function hold(profile: HeldProfile | null): void {
  if (profile && profile.wallet !== playerAddress()) return;
  newest++;
  held = profile;
  for (const listener of listeners) semErro(listener);
}

/** Asks the server. While it stays silent, what was known of this wallet goes on counting. */
export async function carregarPerfil(): Promise<HeldProfile | null> {
  const address = playerAddress();
  clearTimeout(again);
  if (!address || !solana.SERVER) {
    if (held) hold(null);
    return null;
  }
  const mine = ++newest;
  const profile = await import('./profile-call.ts').then(({ profileOf }) => profileOf(address)).catch(() => null);
  if (mine !== newest || playerAddress() !== address) return held;
  if (profile) {
    hold(profile);
  } else {
    if (held?.wallet !== address) hold(standIn(address));
    again = setTimeout(carregarPerfil, AGAIN);
  }
  return held;
}

const standIn = (wallet: string): HeldProfile => ({
  wallet,
  nick: null,
  pais: '',
  foto: '',
  stats: { ...NOTHING, premioRaw: 0n, queimadoRaw: 0n },
  arcade: { ...NOTHING, pos: 0 },
  indicacao: { bonusRaw: 0n, total: 0, aguardando: 0, pagas: 0, ganhoRaw: 0n },
  trocaRaw: BigInt(TROCA_NICK_RAW),
  offline: true,
});
