// Boards for rent, their art, and what stands on them now.
import { placeOfBoard } from '../../protocol/board-catalogue.ts';
import {
  confirmBoards, holdBoards, readManifest, readSponsorBoards, readSponsorships, readSponsorTracks, releaseBoards, saveArt,
} from '../../protocol/sponsors.ts';
import { answer, type Family } from '../answers.ts';
import type { Currency } from '../chain/chain.ts';
import { canPay } from '../chain/fees.ts';
import { showPictures } from '../pictures.ts';
import { Refusal } from '../refusal.ts';
import { replaceArt } from './art.ts';
import { contractOf, groupOf, GROUPS, tellGroup, type Order } from './groups.ts';
import { hold, offerTo, release } from './holds.ts';
import { ART, boardsOf, PRICES, quoteNow, tracksOf } from './offer.ts';
import { confirmGroup, findTransfers, forgetGroups, freeHolds, settleLastHolds } from './payment.ts';

export const sponsors: Family = {
  tables: GROUPS,
  jobs: [freeHolds, findTransfers, forgetGroups],
  answers: [
    showPictures(ART, 'sponsor_orders', 'art'),

    answer(readSponsorTracks, async (_, { game }) => {
      const pistas = await tracksOf(game);
      const open = pistas.length > 0 && (await canPay(game));
      return { pistas, precos: PRICES[30], duracoes: PRICES, venda: open ? 'aberta' : 'fechada', muzzo: await quoteNow(game) };
    }),

    answer(readSponsorBoards, async ({ pista }, { game, wallet }) => {
      return { slots: await boardsOf(game, pista, wallet), duracoes: PRICES, muzzo: await quoteNow(game) };
    }),

    answer(holdBoards, async (wanted, { game, wallet }) => {
      // What comes too late must go back.
      if (!(await canPay(game))) throw new Refusal('CHAIN_UNAVAILABLE', 'Sponsorship sales are closed right now.');
      const offer = await offerTo(game, wallet, wanted);
      await settleLastHolds(game, wallet, wanted.slotIds);
      return tellGroup(game, wallet, await hold(game, wallet, wanted, offer));
    }),

    answer(releaseBoards, async ({ grupoId }, { game, wallet }) => {
      await game.database.atomic(async (query) => release(query, await groupOf(query, grupoId, wallet)));
      return {};
    }),

    answer(saveArt, ({ pedidoId, dados }, { game, wallet }) => game.database.atomic((query) => replaceArt(query, game, wallet, pedidoId, dados))),

    answer(confirmBoards, async ({ grupoId, assinatura, ultimoBloco }, { game, wallet }) => {
      await confirmGroup(game, wallet, grupoId, assinatura, ultimoBloco);
      return tellGroup(game, wallet, grupoId);
    }),

    answer(readSponsorships, async (_, { game, wallet }) => {
      const rented = `select sponsor_orders.*, currency from sponsor_orders join sponsor_groups on sponsor_groups.id = group_id
        where sponsor_orders.wallet = $1 and sponsor_orders.ends_at > 0 order by sponsor_orders.ends_at desc, board limit 100`;
      const returning = `select usdt from sponsor_orders join payouts on memo = 'refund ' || id
        where sponsor_orders.wallet = $1 and refunded = 1 and paid = 0`;
      const orders = await game.database.read<Order & { currency: Currency }>(rented, wallet);
      const refunds = await game.database.read<Order>(returning, wallet);
      return { contratos: orders.map((order) => contractOf(order, order)), creditos: refunds.map(({ usdt }) => ({ valorUsdt: usdt })) };
    }),

    answer(readManifest, async (_, { game }) => {
      const shown = 'select * from sponsor_orders where ends_at > $1 and starts_at <= $1 and art is not null';
      const pistas: Record<string, Record<string, { arte: string; ate: number }>> = {};
      for (const { board, art, ends_at } of await game.database.read<Order>(shown, Date.now())) {
        const { pista, indice } = placeOfBoard(board);
        (pistas[pista] ??= {})[indice] = { arte: ART + art, ate: ends_at! };
      }
      return { versao: 1, pistas };
    }),
  ],
};
