// Who brought whom, and what that earns: a bonus for each player who then races for tokens, and a prize for the month's best.
import { isAddress } from '@solana/kit';
import { give, hasten } from '../chain/gifts.ts';
import type { Query } from '../database.ts';
import { faceOf } from '../profiles/face.ts';
import { ownerOf } from '../profiles/names.ts';
import { monthOf, type Contest } from './periods.ts';
import { PRIZES, raw } from './prizes.ts';
import { addValue, best } from './tallies.ts';

/** A prize takes more than so many players in a month. */
const LEAST = 10;
const WINNERS = 3;
const SHOWN = 50;
const WHAT = 'affiliates';

/** The wallet that a link's nickname or address stands for. Nobody brings themselves, or is brought again after being forgotten. */
export async function referrerOf(query: Query, ref: string, wallet: string): Promise<string | null> {
  const referrer = isAddress(ref) ? ref : await ownerOf(query, ref.trim());
  const [brought] = await query('select memo from payouts where memo = $1', `referral ${wallet}`);
  return referrer === wallet || brought ? null : referrer;
}

/** Call it when a wallet has finished a race for tokens: the first one counts for whoever brought it, and all speed the bonus up. */
export async function countReferral(query: Query, wallet: string): Promise<void> {
  const first = `update profiles set raced_at = $1 where wallet = $2 and raced_at is null and referrer is not null returning referrer`;
  const [brought] = await query<{ referrer: string }>(first, Date.now(), wallet);
  if (!brought) return hasten(query, 'referral', wallet);
  await give(query, 'referral', wallet, brought.referrer, raw(PRIZES.referral));
  await addValue(query, monthOf(Date.now()).id, brought.referrer, WHAT, 1);
}

export async function invitesOf(query: Query, wallet: string) {
  const count = 'select count(*) as total, count(raced_at) as paid from profiles where referrer = $1';
  const [{ total, paid } = { total: 0, paid: 0 }] = await query<{ total: number; paid: number }>(count, wallet);
  const bonus = raw(PRIZES.referral);
  return { bonusRaw: String(bonus), total, aguardando: total - paid, pagas: paid, ganhoRaw: String(bonus * BigInt(paid)) };
}

export const affiliatesContest: Contest = {
  name: WHAT,
  periodOf: monthOf,
  async award(query, month) {
    for (const [index, { player, value }] of (await best(query, month, WHAT, WINNERS)).entries()) {
      if (value > LEAST) await give(query, 'affiliates', `${month} ${index + 1}`, player, raw(PRIZES.affiliate));
    }
  },
};

export async function affiliatesBoard(query: Query) {
  const { id: month, ends } = monthOf(Date.now());
  return {
    mes: month.split(' ')[1]!,
    fim: ends,
    minimo: LEAST,
    premioTotalRaw: String(raw(PRIZES.affiliate * WINNERS)),
    premioPorVencedorRaw: String(raw(PRIZES.affiliate)),
    bonusRaw: String(raw(PRIZES.referral)),
    linhas: (await best(query, month, WHAT, SHOWN)).map((row, index) => ({
      pos: index + 1,
      wallet: row.player,
      ...faceOf(row),
      validadas: row.value,
      elegivel: row.value > LEAST,
    })),
  };
}
