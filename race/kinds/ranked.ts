// A race that the server issued and will judge by its log.
import type { RankedRace, RankedResult } from '../../protocol/ranked.ts';
import { semErro } from '../../ui/attempt.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import type { Outcome } from '../finish.ts';
import { sendRanked } from '../ranked-send.ts';
import { bonusGuardar, type ShareBonus } from '../share-bonus.ts';
import { state } from '../state.ts';
import type { RaceKind } from './kind.ts';
import { solo } from './solo.ts';

/** Milliseconds from the ranking's answer to the word about its bonus. */
const BONUS_DELAY = 1800;

/** It costs no entry, and another race after it does not count. */
export const ranked = ({ raceId }: Pick<RankedRace, 'raceId'>): RaceKind =>
  solo({ treino: false, again: null, prize: () => 0, after: (outcome) => upload(raceId, outcome) });

/** Sends the log; what the answer brings belongs to this race, whatever runs by then. */
function upload(raceId: string, { race, def, place, recorder, winner }: Outcome): void {
  const ranking = globalThis.ZNK_RANKING;
  if (!ranking || !recorder) return;
  sendRanked(ranking, raceId, recorder.toLog(), (result) => {
    toast(result.contabilizada ? `RANKING: +${result.pontos} PTS (P${result.place})` : `RANKING: ${T('race under review')}`, 'go');
    const bonus = shareBonus(raceId, result);
    if (!bonus) return;
    const about = { pista: def.name, sub: def.subtitle, vencedor: winner, minhaPos: place };
    bonusGuardar({ ...bonus, ...about });
    if (state.race === race) {
      state.bonusPendente = bonus;
      semErro(() => globalThis.ZNK_RES_BONUS?.(bonus.qtdMuzzo));
    }
    setTimeout(() => toast(`🏆 ${T('Share to claim')} +${bonus.qtdMuzzo} $MUZZO`, 'you'), BONUS_DELAY);
  });
}

function shareBonus(raceId: string, { bonusMuzzoRaw, shareCode }: RankedResult): ShareBonus | null {
  return bonusMuzzoRaw && shareCode ? { raceId, shareCode, qtdMuzzo: wholeTokens(bonusMuzzoRaw) } : null;
}
