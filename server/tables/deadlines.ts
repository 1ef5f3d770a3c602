// What happens at a table when its players don't: it races at its base, or it expires.
import type { Job } from '../answers.ts';
import { cancel } from './ends.ts';
import { baseOf, isWaiting, tableOf, type Table } from './records.ts';
import { fix } from './stake.ts';

/** Milliseconds for an entry of the last moment to become final. */
const GRACE = 20_000;

export const keepDeadlines: Job = {
  pause: 1_000,
  async run({ database }) {
    const now = Date.now();
    const late = ({ status, talk_until, ends_at }: Table): 'talk' | 'all' | null => {
      if (status === 'negociando' && talk_until! < now) return 'talk';
      return ends_at + (status === 'cobrando' ? GRACE : 0) < now ? 'all' : null;
    };
    const waiting = `select * from stake_tables where status in ('aberta', 'negociando', 'cobrando')`;
    for (const table of await database.read<Table>(waiting)) {
      if (!late(table)) continue;
      await database.atomic(async (query) => {
        const current = await tableOf(query, table.id);
        if (!isWaiting(current)) return;
        const what = late(current);
        if (what === 'talk') await fix(query, current, baseOf(current));
        if (what === 'all') await cancel(query, current);
      });
    }
  },
};
