// Upgrades and cars that a wallet burns tokens for. One road for all: quote, burn with the quote's memo, confirm until
// the chain has made it final. The server finishes a burn by itself when the page can't, found by its memo.
import * as v from 'valibot';
import { call } from './call.ts';
import { Address, Amount, Driver, Id, Levels, Signature } from './fields.ts';

/** `restaMs`: for how long the levels still count, from the answer on. */
export const GarageRecord = v.object({ ...Levels.entries, restaMs: v.number() });

export const BurnQuote = v.object({ rawAmount: Amount, memo: Id, mint: v.string(), queimaId: Id });
export type BurnQuote = v.InferOutput<typeof BurnQuote>;

/**
 * Sent with every quote. `pedido` is an id that the page makes for one press of the button: asked again with it, after
 * a lost answer, the server gives the same quote. `recusada` names the last burn when the wallet refused to sign it:
 * nothing was burned, so the new quote need not wait for it.
 */
export const Asking = { pedido: v.optional(Id), recusada: v.optional(Id) };

const rules = { method: 'POST', session: 'required', refusal: 'detail' } as const;

/** Levels by driver. Whoever isn't signed in names the wallet. */
export const readGarage = call({
  method: 'GET',
  path: '/api/queima/garagem',
  session: 'optional',
  refusal: 'detail',
  sends: v.object({ wallet: v.optional(Address) }),
  replies: v.object({ garagem: v.record(v.string(), GarageRecord) }),
});

/**
 * The price of whole levels, less what counts already. With `mesaId` they are bought for a race at that table, and refused
 * until its grid is full: a table that expires gives no burn back. While this wallet's last burn can still arrive, the answer is
 * PAGAMENTO_NAO_CONFIRMADO: ask again, and the player never burns twice for one thing.
 */
export const quoteUpgrade = call({
  ...rules,
  path: '/api/queima/pedir',
  sends: v.object({ ...Asking, piloto: Driver, niveis: Levels, mesaId: v.optional(Id) }),
  replies: BurnQuote,
});

/**
 * Without a signature, because the page was closed before the wallet gave it, the server looks for the burn by its
 * memo. It answers the same however often it is asked; `garagem` is missing when something else than levels was bought.
 */
export const confirmBurn = call({
  ...rules,
  path: '/api/queima/confirmar',
  sends: v.object({ queimaId: Id, assinatura: v.optional(v.nullable(Signature), null) }),
  replies: v.object({ garagem: v.optional(GarageRecord), piloto: v.optional(v.string()) }),
});

/** Which cars a wallet owns, by driver. */
export const readVehicles = call({
  method: 'GET',
  path: '/api/queima/veiculos',
  session: 'none',
  refusal: 'detail',
  sends: v.object({ wallet: Address }),
  replies: v.object({ itens: v.record(v.string(), v.unknown()), gratisDisponivel: v.boolean() }),
});

export const claimVehicle = call({
  ...rules,
  path: '/api/queima/veiculo/gratis',
  sends: v.object({ piloto: Driver }),
  replies: v.object({}),
});

export const quoteVehicle = call({
  ...rules,
  path: '/api/queima/veiculo/pedir',
  sends: v.object({ ...Asking, piloto: Driver }),
  replies: BurnQuote,
});
