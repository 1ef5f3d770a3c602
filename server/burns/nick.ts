// Another nickname. It is kept for the wallet from the quote on, so that nobody pays for a name that is gone.
import { TROCA_NICK_RAW } from '../../content/prices.ts';
import { holdName, takePaidName } from '../profiles/names.ts';
import { Refusal } from '../refusal.ts';
import type { Kind } from './kind.ts';

export const nick: Kind<{ nick: string }> = {
  async price(query, wallet, { nick: wanted }) {
    const [profile] = await query<{ nick: string }>('select nick from profiles where wallet = $1', wallet);
    if (!profile) throw new Refusal('BAD_REQUEST', 'Your first nickname is free: create your profile.');
    if (profile.nick === wanted) throw new Refusal('BAD_REQUEST', 'This is your nickname already.');
    await holdName(query, wallet, wanted);
    return BigInt(TROCA_NICK_RAW);
  },

  async deliver(query, wallet, { nick: paid }) {
    await query('update profiles set nick = $1 where wallet = $2', await takePaidName(query, wallet, paid), wallet);
  },

  tell: async () => ({}),
};
