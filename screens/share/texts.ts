// What players post, and the link that goes with it.
import type { SharedRace, ShareBonus } from '../../race/share-bonus.ts';
import { T } from '../../ui/translate.ts';

const WON = '🏆 I just won on {pista} — Zinko Virez Oviv! Think you can beat me? Race with my link:';
const PLACED = '🏁 P{n} on {pista} — Zinko Virez Oviv. Come race me:';
const RACED = '🏁 Zinko Virez Oviv — {pista}. Come race me:';

export const textoIndicacao = (): string =>
  T("I'm racing on Zinko Virez Oviv 🏁 kart combat on Solana with $MUZZO. Create your driver with my link:");

/** With the code that the server looks for in the post. */
export function textoCorrida({ minhaPos, pista, bonus }: Partial<SharedRace> & { bonus?: ShareBonus | null }): string {
  const sentence = T(minhaPos === 1 ? WON : minhaPos ? PLACED : RACED);
  const text = sentence.replace('{n}', String(minhaPos)).replace('{pista}', () => pista ?? '');
  return bonus?.shareCode ? `${text} ${bonus.shareCode}` : text;
}

/** As people write it. */
export const curto = (link: string | null | undefined): string => (link ?? '').replace(/^https?:\/\//, '');
