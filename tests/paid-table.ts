// A stake table that is about to race, for servers in processes of their own.
import { expect } from 'vitest';
import { claimVehicle } from '../protocol/burns.ts';
import { chargeSeat, paySeat, raceAtBase, takeSeat } from '../protocol/tables.ts';
import type { Payment } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { Player } from './player.ts';

/** Two players whose entries are paid. `after` runs after each step: an entry is asked for, it is paid, and so is the second. */
export async function paidTable(api: Api, after?: (step: number, player: Player, entry: Payment) => Promise<unknown>): Promise<{ id: string; players: Player[] }> {
  const players = await Promise.all([Player.join(api), Player.join(api)]);
  let id = '';
  for (const player of players) {
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    ({ mesaId: id } = await player.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' }));
  }
  await players[0].ask(api, raceAtBase, { mesaId: id });
  for (const [index, player] of players.entries()) {
    const entry = player.entry(api, await player.ask(api, chargeSeat, { mesaId: id }));
    await after?.(2 * index + 1, player, entry);
    const assinatura = await player.pay(api, entry);
    await expect.poll(() => player.ask(api, paySeat, { mesaId: id, assinatura }).then(() => true, () => false)).toBe(true);
    await after?.(2 * index + 2, player, entry);
  }
  return { id, players };
}
