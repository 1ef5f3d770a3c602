// A race that the server issued and will judge by its log.
import type { RankedRace, RankedResult } from '../../protocol/ranked.ts';
import { messageOf, semErro } from '../../ui/attempt.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { outbox, type Result } from '../outbox.ts';
import { trackDef } from '../profile.ts';
import { displayName } from '../results/solo-figures.ts';
import { bonusGuardar, type ShareBonus, type SharedRace } from '../share-bonus.ts';
import { state } from '../state.ts';
import type { RaceKind } from './kind.ts';
import { solo } from './solo.ts';

/** Milliseconds from the ranking's answer to the word about its bonus. */
const BONUS_DELAY = 1800;

interface Ridden extends Result {
  /** Whose race it was. */
  wallet: string | null;
  about: SharedRace;
}

const ranking = outbox<Ridden, RankedResult>('ranking', {
  send: async ({ raceId, log }) => globalThis.ZNK_RANKING!.enviar(raceId, log),
  tell: (ridden, result) => void earned(ridden, result),
});

/** It costs no entry, and another race after it does not count. */
export function ranked({ raceId }: Pick<RankedRace, 'raceId'>): RaceKind {
  const wallet = playerAddress();
  const ridden = (): Ridden => {
    const { name: pista, subtitle: sub } = trackDef(state.stage);
    const about = { pista, sub, vencedor: displayName(state.race!.order[0]!), minhaPos: state.hero!.pos };
    return { raceId, log: state.recorder!.toLog(), wallet, about };
  };
  return solo({ treino: false, again: null, prize: () => 0, bonus: true, flag: () => ranking.keep(ridden()), after: () => void upload(ridden()) });
}

/** What the answer brings belongs to this race, whatever runs by then. */
async function upload(ridden: Ridden): Promise<void> {
  const { race } = state;
  let bonus: ShareBonus | null = null;
  try {
    bonus = earned(ridden, await ranking.handIn(ridden));
  } catch (error) {
    toast(`RANKING: ${messageOf(error)}`, 'harm');
  }
  if (state.race === race) {
    state.bonusPendente = bonus;
    semErro(() => globalThis.ZNK_RES_BONUS?.(bonus?.qtdMuzzo ?? null));
  }
  if (bonus) setTimeout(toast, BONUS_DELAY, `🏆 ${T('Share to claim')} +${bonus.qtdMuzzo} $MUZZO`, 'you');
}

/** Tells the points, and keeps the bonus until it is claimed. */
function earned({ raceId, wallet, about }: Ridden, { contabilizada, pontos, place, bonusMuzzoRaw, shareCode }: RankedResult): ShareBonus | null {
  toast(contabilizada ? `RANKING: +${pontos} PTS (P${place})` : `RANKING: ${T('race under review')}`, 'go');
  if (!bonusMuzzoRaw || !shareCode) return null;
  const bonus = { raceId, shareCode, qtdMuzzo: wholeTokens(bonusMuzzoRaw) };
  bonusGuardar({ ...bonus, ...about, wallet });
  return bonus;
}
