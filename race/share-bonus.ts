// The bonus of a ranked race that waits for its player to post the race. It is kept on the device: a wallet's own browser
// replaces the game with the network's page.
import { local } from '../ui/store.ts';
import { playerAddress } from '../wallet/connection.ts';

const KEY = 'znk_bonus_pendente';
/** Milliseconds. */
const KEPT = 7 * 24 * 60 * 60_000;

export interface ShareBonus {
  raceId: string;
  /** What the post has to hold. */
  shareCode: string;
  /** Whole tokens, grouped for reading. */
  qtdMuzzo: string;
}

/** What the card shows of the race, as far as it is known. */
export interface SharedRace {
  pista: string;
  sub: string;
  vencedor: string;
  minhaPos: number | null;
  premio?: string;
  meuNome?: string;
}

interface Marks {
  /** When it was stored first. */
  t: number;
  /** Whose bonus it is: nobody else can claim it. */
  wallet?: string | null;
  /** Its player has closed the card: it opens by itself no more. */
  dispensado?: boolean;
}

export type PendingShareBonus = ShareBonus & SharedRace & Marks;

const stored = (): PendingShareBonus | null => local.getJson(KEY) as PendingShareBonus | null;

/** Takes the place of any other race's; the same race keeps its age and its owner. */
export function bonusGuardar(bonus: ShareBonus & SharedRace & Pick<Marks, 'wallet'>): void {
  if (!bonus.raceId) return;
  const before = stored();
  const known = before?.raceId === bonus.raceId ? before : null;
  local.setJson(KEY, { ...bonus, t: known?.t || Date.now(), wallet: known?.wallet ?? bonus.wallet ?? playerAddress() });
}

/** None while another wallet than the winner's is connected: it would be refused. */
export function bonusGuardado(): PendingShareBonus | null {
  const bonus = stored();
  const address = playerAddress();
  if (bonus?.wallet && address && bonus.wallet !== address) return null;
  return bonus?.raceId && bonus.shareCode && Date.now() - bonus.t < KEPT ? bonus : null;
}

/** Without a race whatever there is. */
export function bonusLimpar(raceId?: string): void {
  if (!raceId || stored()?.raceId === raceId) local.remove(KEY);
}

export function bonusDispensar(raceId: string): void {
  const bonus = stored();
  if (bonus?.raceId === raceId) local.setJson(KEY, { ...bonus, dispensado: true });
}
