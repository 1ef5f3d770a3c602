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
import { needPurse } from '../chain/purse.ts';
import { ignoreRefusal } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { CHAT, linesSince, say } from './chat.ts';
import { keepDeadlines } from './deadlines.ts';
import { charge, findEntries, pay } from './entries.ts';
import { hallOf, watchRaces } from './hall.ts';
import { baseOf, seatAt, seatOf, TABLES, tableOf, tellTable } from './records.ts';
import { playRobots } from './robots.ts';
import { needRules } from './rules.ts';
import { isAlone, leave, openTable, sit } from './seats.ts';
import { answerOffer, propose, takeBase } from './stake.ts';
import { emptySeats, freeSeats, lateSeat } from './unpaid.ts';

/** Real tokens are raced for where the settings say so, and only when somebody can pay the prizes. */
export const areOpen = async (game: Game): Promise<boolean> => Boolean(game.chain?.test || game.setup.page?.wagers) && canPay(game);

export const tables: Family = {
  tables: [...TABLES, CHAT],
  jobs: [keepDeadlines, findEntries, freeSeats, watchRaces, playRobots],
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

    answer(takeSeat, async ({ modo, piloto, regras }, { game, wallet }) => {
      needRules(regras);
      if (!(await areOpen(game)) || !MODES[modo]!.entry) throw new Refusal('BAD_REQUEST', 'No table open right now.');
      const { read } = game.database;
      const seated = await seatOf(read, wallet);
      const wanting = { wallet, price: baseOf({ mode: modo }) };
      if (!seated) await needPurse(chainOf(game), wanting);
      const empty = seated ? [] : await emptySeats(game, modo);
      // Whoever finds others waiting needs nobody's seat.
      const needsSeat = async (query: Query): Promise<boolean> => {
        const seat = await seatOf(query, wallet);
        return !(await openTable(query, modo, wallet))?.taken && (!seat || isAlone(query, seat));
      };
      const late = !empty.length && (await needsSeat(read)) ? await lateSeat(game, modo) : null;
      // What was there when they sat down may be elsewhere by now.
      if (seated && late) await needPurse(chainOf(game), wanting);
      return game.database.atomic(async (query) => {
        const { itens } = await vehiclesOf(query, wallet);
        if (!itens[piloto]) throw new Refusal('BAD_REQUEST', 'Tables need a vehicle you own.');
        for (const { table_id, wallet: holder } of empty) await leave(query, table_id, holder).catch(ignoreRefusal);
        if (late && (await needsSeat(query))) await leave(query, late.table_id, late.wallet).catch(ignoreRefusal);
        const { table_id: mesaId, slot } = await sit(query, wallet, modo, piloto);
        return { mesaId, slot, mesa: await tellTable(query, mesaId) };
      });
    }),

    answer(proposeStake, async ({ mesaId, valor }, { game, wallet }) => {
      await needStake(game, mesaId, wallet, valor);
      return change(game, mesaId, (query) => propose(query, mesaId, wallet, valor));
    }),
    answer(raceAtBase, ({ mesaId }, { game, wallet }) => change(game, mesaId, (query) => takeBase(query, mesaId, wallet))),
    answer(answerStake, async ({ mesaId, aceita }, { game, wallet }) => {
      if (aceita) await needStake(game, mesaId, wallet);
      return change(game, mesaId, (query) => answerOffer(query, mesaId, wallet, aceita));
    }),

    answer(chargeSeat, async ({ mesaId }, { game, wallet }) => {
      const charged = await charge(game, mesaId, wallet);
      return { ...charged, rawAmount: String(charged.rawAmount) };
    }),
    answer(paySeat, async ({ mesaId, assinatura }, { game, wallet }) => {
      await pay(game, mesaId, wallet, assinatura);
      return { mesa: await tellPlayer(game, mesaId, wallet) };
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
    answer(readTable, ({ id }, { game, wallet }) => tellPlayer(game, id, wallet)),
  ],
};

/** Whoever agrees to more than the base has it. What was decided meanwhile is refused for that. */
async function needStake(game: Game, id: string, wallet: string, raise?: bigint): Promise<void> {
  const { status, offer } = await tableOf(game.database.read, id);
  const price = offer ? !raise && BigInt(offer) : raise;
  if (!price || status !== 'negociando') return;
  // Strangers cost the node nothing.
  await seatAt(game.database.read, id, wallet);
  await needPurse(chainOf(game), { wallet, price });
}

/** Whoever has lost the seat reads so: for them the table is over. */
async function tellPlayer({ database: { read } }: Game, id: string, wallet: string | null) {
  const mesa = await tellTable(read, id);
  const sits = !wallet || (await seatAt(read, id, wallet).then(() => true, (error: Error) => (ignoreRefusal(error), false)));
  return sits ? mesa : { ...mesa, status: 'cancelada', semLugar: true };
}

function change(game: Game, id: string, how: (query: Query) => Promise<void>) {
  return game.database.atomic(async (query) => {
    await how(query);
    return tellTable(query, id);
  });
}
