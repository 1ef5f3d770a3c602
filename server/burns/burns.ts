// Upgrades and cars for burned tokens.
import { claimVehicle, confirmBurn, quoteUpgrade, quoteVehicle, readGarage, readVehicles } from '../../protocol/burns.ts';
import { answer, type Family } from '../answers.ts';
import { PAYMENTS } from '../chain/payment.ts';
import { Refusal } from '../refusal.ts';
import { needFullGrid } from '../tables/records.ts';
import { GARAGE, garageOf } from './garage.ts';
import { confirm, findBurns, forgetBurns, ORDERS, quote } from './orders.ts';
import { claimFree, VEHICLES, vehiclesOf } from './vehicles.ts';

export const burns: Family = {
  tables: [PAYMENTS, ...ORDERS, GARAGE, VEHICLES],
  jobs: [findBurns, forgetBurns],
  answers: [
    answer(readGarage, async ({ wallet: named }, { game, wallet }) => {
      const owner = wallet ?? named;
      if (!owner) throw new Refusal('BAD_REQUEST', 'Whose garage?');
      return { garagem: await garageOf(game.database.read, owner) };
    }),
    answer(quoteUpgrade, async ({ piloto, niveis, mesaId, ...asking }, { game, wallet }) => {
      if (mesaId) await needFullGrid(game.database.read, mesaId, wallet);
      return quote(game, wallet, 'upgrade', { piloto, niveis }, asking);
    }),
    answer(quoteVehicle, ({ piloto, ...asking }, { game, wallet }) => quote(game, wallet, 'vehicle', { piloto }, asking)),
    answer(confirmBurn, ({ queimaId, assinatura }, { game, wallet }) => confirm(game, wallet, queimaId, assinatura)),
    answer(readVehicles, ({ wallet }, { game }) => vehiclesOf(game.database.read, wallet)),
    answer(claimVehicle, async ({ piloto }, { game, wallet }) => {
      await game.database.atomic((query) => claimFree(query, wallet, piloto));
      return {};
    }),
  ],
};
