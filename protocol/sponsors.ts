// Renting boards: look, hold some for ten minutes, bring the art, pay once, and the art stands beside the track. Prices
// and totals are whole units of their currency, amounts called `raw` are base units.
import * as v from 'valibot';
import { Board, CATEGORIES } from './board-catalogue.ts';
import { call } from './call.ts';
import { Amount, Counted, Id, Signature } from './fields.ts';

const open = { method: 'GET', session: 'none', refusal: 'record' } as const;
const signed = { method: 'POST', session: 'required', refusal: 'record' } as const;

export const DAYS = [1, 7, 30] as const;
/** In one hold, over all tracks. */
export const MOST_BOARDS = 10;

const Prices = v.object({ premium: v.number(), pro: v.number(), starter: v.number() });
/** By days. */
const PriceTable = v.object({ 1: Prices, 7: Prices, 30: Prices });
/** USDT for a whole token; null while nobody knows: then only USDT are taken. */
const Quote = v.nullable(v.object({ usdtPorMuzzo: v.number() }));

export const readSponsorTracks = call({
  ...open,
  path: '/api/patrocinio/pistas',
  sends: v.object({}),
  replies: v.object({
    pistas: v.array(
      v.object({
        pista: Id,
        nome: v.string(),
        subtitulo: v.string(),
        livres: v.number(),
        total: v.number(),
        comprimentoM: v.number(),
        categorias: v.record(v.picklist(CATEGORIES), v.optional(v.object({ total: v.number(), livres: v.number() }))),
      }),
    ),
    /** For 30 days. */
    precos: Prices,
    /** "aberta", or sales are closed. */
    venda: v.string(),
    duracoes: v.optional(PriceTable),
    muzzo: v.optional(Quote),
  }),
});

/** `estado`: "livre", "reservado", "ocupado" or "desativado". */
export const SponsorSlot = v.object({ ...Board.entries, id: Id, estado: v.string() });
export type SponsorSlot = v.InferOutput<typeof SponsorSlot>;

/** What is held for the advertiser who asks counts as free. */
export const readSponsorBoards = call({
  ...open,
  session: 'optional',
  path: '/api/patrocinio/pista',
  sends: v.object({ pista: Id }),
  replies: v.object({ slots: v.array(SponsorSlot), duracoes: v.optional(PriceTable), muzzo: v.optional(Quote) }),
});

const Share = { valorToken: v.number(), valorUsdt: v.number(), valorRaw: Amount };

/** A rented board. `arte` is a path under the server's base. */
const Contract = v.object({
  slotId: Id,
  pista: Id,
  indice: v.number(),
  arte: v.optional(v.string(), ''),
  /** "ativo", or it has ended. */
  status: v.string(),
  restaMs: v.number(),
  /** A renewal begins when the days before it are over. */
  comecaEm: Counted,
  expiraEm: v.number(),
  /** "24h" or "3d" when the end is near. */
  aviso: v.optional(v.string(), ''),
  pagouUsdt: Counted,
  pagouMoeda: v.optional(v.string(), ''),
  pagouToken: Counted,
});

export const SponsorHold = v.object({
  /** The memo of the payment, too. */
  grupoId: Id,
  reservaAte: v.number(),
  /** "reservado", "pago", or "encerrado": nothing can be paid for it any more. */
  status: v.string(),
  dias: v.number(),
  pagamento: v.object({
    token: v.picklist(['USDT', 'MUZZO']),
    ...Share,
    /** USDT for a whole token, as it holds for this group. */
    cotacao: v.number(),
    destino: v.string(),
    mint: v.string(),
    programa: v.string(),
    decimais: v.number(),
    rede: v.string(),
  }),
  pedidos: v.array(
    v.object({
      pedidoId: Id,
      slot: SponsorSlot,
      pagamento: v.object(Share),
      arte: v.optional(v.object({ url: v.string(), bytes: v.number() })),
      /** Once it is paid. */
      contrato: v.optional(Contract),
      /** "credito": somebody else had the board when the money came. It goes back to the wallet that paid. */
      status: v.optional(v.string(), ''),
    }),
  ),
  assinatura: v.optional(v.string(), ''),
  /** Some of the money goes back. */
  aviso: v.optional(v.boolean(), false),
});
export type SponsorHold = v.InferOutput<typeof SponsorHold>;

/**
 * A hold takes the place of the wallet's last one. Of a board that the wallet rents already the new days follow the old ones.
 * Refused with COTACAO_MUDOU, COTACAO_INDISPONIVEL or PLACA_INDISPONIVEL, and in words when the wallet can't pay or has held
 * the boards too often.
 */
export const holdBoards = call({
  ...signed,
  path: '/api/patrocinio/reservar-varias',
  sends: v.object({
    slotIds: v.pipe(v.array(Id), v.minLength(1), v.maxLength(MOST_BOARDS)),
    dias: v.picklist(DAYS),
    moeda: v.picklist(['USDT', 'MUZZO']),
    /** The total of tokens that the advertiser saw. */
    esperadoRaw: v.optional(Amount),
  }),
  replies: SponsorHold,
});

/** A WebP or JPEG of exactly the board's pixels and at most a megabyte, as a data URL. */
export const saveArt = call({
  ...signed,
  path: '/api/patrocinio/arte',
  longest: 1_400_000,
  patience: 180_000,
  sends: v.object({ pedidoId: Id, dados: v.string() }),
  replies: v.object({ url: v.string(), bytes: v.number() }),
});

export const releaseBoards = call({ ...signed, path: '/api/patrocinio/liberar', sends: v.object({ grupoId: Id }), replies: v.object({}) });

/**
 * PAGAMENTO_NAO_CONFIRMADO until the transfer is final: ask again. Without a signature, because the page was closed before
 * the wallet gave it, the server looks for the transfer by its memo. PAGAMENTO_RECUSADO: it never came, or failed; while the
 * hold lasts, another one may be sent. QUEIMA_EXPIRADA: the hold is over too. It is paid when `status` is "pago".
 */
export const confirmBoards = call({
  ...signed,
  path: '/api/patrocinio/confirmar-grupo',
  sends: v.object({
    grupoId: Id,
    assinatura: v.optional(v.nullable(Signature), null),
    /** Beyond this block the chain doesn't take the transfer that the wallet was asked for. */
    ultimoBloco: v.optional(v.pipe(v.number(), v.safeInteger())),
  }),
  replies: SponsorHold,
});

/** `creditos`: money that is on its way back. */
export const readSponsorships = call({
  ...signed,
  method: 'GET',
  path: '/api/patrocinio/meus',
  sends: v.object({}),
  replies: v.object({
    contratos: v.optional(v.array(Contract), []),
    creditos: v.optional(v.array(v.object({ valorUsdt: v.number() })), []),
  }),
});

/** What stands on the boards now: by track, then by the board's number. `ate`: until when, 0 for ever. */
export const readManifest = call({
  ...open,
  path: '/api/patrocinio/manifesto',
  sends: v.object({}),
  replies: v.object({
    versao: v.optional(v.number(), 0),
    pistas: v.record(v.string(), v.record(v.string(), v.object({ arte: v.string(), px: v.optional(v.unknown()), ate: Counted }))),
  }),
});
