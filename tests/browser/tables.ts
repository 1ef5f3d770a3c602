// A table with robots whose entries are paid, and pages that race at it.
import { expect, vi } from 'vitest';
import type { Page } from 'playwright-core';
import { Rng } from '../../maths/numbers.ts';
import { claimVehicle } from '../../protocol/burns.ts';
import { chargeSeat, paySeat, raceAtBase, readTable, takeSeat } from '../../protocol/tables.ts';
import { TABLE_SOCKET } from '../../protocol/table-race.ts';
import type { Api } from '../../server/api.ts';
import type { Player } from '../player.ts';
import type { Delay } from '../table-fixture.ts';

/** Players at a table for four, with robots on the other seats. All have paid. */
export async function fillTable(api: Api, players: Player[]): Promise<string> {
  // Robots sit down and pay at once, and haggle about nothing.
  const dice = vi.spyOn(Math, 'random').mockReturnValue(0.3);
  let mesaId = '';
  for (const player of players) {
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    ({ mesaId } = await player.ask(api, takeSeat, { modo: 'street', piloto: 'luna' }));
  }
  const reached = (status: string): Promise<void> =>
    vi.waitFor(async () => expect(await players[0]!.ask(api, readTable, { id: mesaId })).toMatchObject({ status }), 120_000);
  await reached('negociando');
  await players[0]!.ask(api, raceAtBase, { mesaId });
  for (const player of players) {
    const charge = await player.ask(api, chargeSeat, { mesaId });
    await player.ask(api, paySeat, { mesaId, assinatura: await player.pay(api, player.entry(api, charge)) });
  }
  await reached('correndo');
  dice.mockRestore();
  return mesaId;
}

/** From now on every frame of a table's line takes so long. */
export async function slowLine(page: Page, delay: Delay): Promise<void> {
  const rng = new Rng(1);
  const oneWay = () => {
    const underWay: (() => void)[] = [];
    let last = 0;
    return (act: () => void): void => {
      const now = performance.now();
      last = Math.max(now + delay(now, rng), last);
      // Whichever timer comes first: nothing overtakes anything.
      underWay.push(act);
      setTimeout(() => underWay.shift()!(), last - now);
    };
  };
  await page.routeWebSocket((address) => address.pathname === TABLE_SOCKET, (line) => {
    const server = line.connectToServer();
    const [there, back] = [oneWay(), oneWay()];
    line.onMessage((frame) => there(() => server.send(frame)));
    server.onMessage((frame) => back(() => line.send(frame)));
    line.onClose((code, reason) => there(() => void server.close({ code, reason })));
    server.onClose((code, reason) => back(() => void line.close({ code, reason })));
  });
}

/** As the table's dialog does it. */
export const joinTable = (page: Page, mesaId: string, token: string): Promise<void> =>
  page.evaluate(([id, token]) => ZNK_ENTRAR_MESA!(id!, token!), [mesaId, token]);
