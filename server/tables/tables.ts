// Stake tables, from the seat to the prize. The calls change the database alone; races run in the hall.
import { MODES, RAKE_PCT } from '../../content/modes.ts';
import { TABLE_SOCKET } from '../../protocol/table-race.ts';
import {
  answerStake, chargeSeat, leaveSeat, paySeat, proposeStake, raceAtBase, readMyTable, readTable, readTableChat, readTableModes,
  sayAtTable, takeSeat,
} from '../../protocol/tables.ts';
import { answer, type Family } from '../answers.ts';
import { vehiclesOf } from '../burns/vehicles.ts';
import { canPay } from '../chain/fees.ts';
import { purseOf } from '../chain/purse.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { CHAT, linesSince, say } from './chat.ts';
import { keepDeadlines } from './deadlines.ts';
import { charge, findEntries, pay } from './entries.ts';
import { hallOf, watchRaces } from './hall.ts';
import { seatOf, TABLES, tellTable } from './records.ts';
import { playRobots } from './robots.ts';
import { leave, openTable, sit } from './seats.ts';
import { answerOffer, propose, takeBase } from './stake.ts';

/** Real tokens are raced for where the settings say so, and only when somebody can pay the prizes. */
export const areOpen = async (game: Game): Promise<boolean> => Boolean(game.chain?.test || game.setup.page?.wagers) && canPay(game);

export const tables: Family = {
  tables: [...TABLES, CHAT],
  jobs: [keepDeadlines, findEntries, watchRaces, playRobots],
  sockets: { [TABLE_SOCKET]: (game, guest) => hallOf(game).welcome(guest) },
  rest: (game) => hallOf(game).rest(),
  close: (game) => hallOf(game).close(),
  answers: [
    answer(readTableModes, async (_, { game }) => {
      const open = await areOpen(game);
      const paid = Object.values(MODES).filter(({ entry }) => open && entry > 0);
      const modos = paid.map(async ({ key, name, entry, field }) => ({
        modo: key,
        nome: name,
        fichaRaw: String(entry),
        jogadores: field,
        taxaPct: RAKE_PCT,
        esperando: (await openTable(game.database.read, key))?.taken ?? 0,
        capacidade: field,
      }));
      return { modos: await Promise.all(modos), apostaLigada: open, pagamentoAoVivo: Boolean(game.chain?.cashier) };
    }),

    answer(readMyTable, async (_, { game, wallet }) => {
      const { read } = game.database;
      const seat = wallet && (await seatOf(read, wallet));
      if (!seat) return { mesa: null };
      return { mesa: await tellTable(read, seat.table_id), piloto: seat.driver, slot: seat.slot, pago: seat.status === 'pago' };
    }),

    answer(takeSeat, async ({ modo, piloto }, { game, wallet }) => {
      if (!(await areOpen(game)) || !MODES[modo]!.entry) throw new Refusal('BAD_REQUEST', 'No table open right now.');
      const purse = await purseOf(chainOf(game), wallet);
      return game.database.atomic(async (query) => {
        const { itens } = await vehiclesOf(query, wallet);
        if (!itens[piloto]) throw new Refusal('BAD_REQUEST', 'Tables need a vehicle you own.');
        // Nobody could pay now. Else whoever keeps the node busy would sit down at every table with an empty purse.
        if (purse === null && !(await seatOf(query, wallet))) throw new Refusal('CHAIN_UNAVAILABLE', 'The chain does not answer. Try again in a moment.');
        const { table_id: mesaId, slot } = await sit(query, wallet, modo, piloto, purse);
        return { mesaId, slot, mesa: await tellTable(query, mesaId) };
      });
    }),

    answer(proposeStake, ({ mesaId, valor }, { game, wallet }) => change(game, mesaId, (query) => propose(query, mesaId, wallet, valor))),
    answer(raceAtBase, ({ mesaId }, { game, wallet }) => change(game, mesaId, (query) => takeBase(query, mesaId, wallet))),
    answer(answerStake, ({ mesaId, aceita }, { game, wallet }) =>
      change(game, mesaId, (query) => answerOffer(query, mesaId, wallet, aceita)),
    ),

    answer(chargeSeat, async ({ mesaId }, { game, wallet }) => {
      const charged = await charge(game, mesaId, wallet);
      return { ...charged, rawAmount: String(charged.rawAmount) };
    }),
    answer(paySeat, async ({ mesaId, assinatura }, { game, wallet }) => {
      await pay(game, mesaId, wallet, assinatura);
      return { mesa: await tellTable(game.database.read, mesaId) };
    }),
    answer(leaveSeat, async ({ mesaId }, { game, wallet }) => {
      await game.database.atomic((query) => leave(query, mesaId, wallet));
      return {};
    }),

    answer(sayAtTable, async ({ mesaId, texto }, { game, wallet }) => {
      await game.database.atomic((query) => say(query, mesaId, wallet, texto));
      return {};
    }),
    answer(readTableChat, ({ mesa, desde }, { game }) => linesSince(game.database.read, mesa, desde)),
    // The last one: every other address would be a table's name too.
    answer(readTable, ({ id }, { game }) => tellTable(game.database.read, id)),
  ],
};

function change(game: Game, id: string, how: (query: Query) => Promise<void>) {
  return game.database.atomic(async (query) => {
    await how(query);
    return tellTable(query, id);
  });
}
