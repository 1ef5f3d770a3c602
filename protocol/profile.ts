// A wallet's profile: nickname, country, photo, and what it has raced and won. Everybody may read it, its owner changes it.
import * as v from 'valibot';
import { TROCA_NICK_RAW } from '../content/prices.ts';
import { Asking, BurnQuote } from './burns.ts';
import { call } from './call.ts';
import { PAISES } from './countries.ts';
import { Address, Amount, Counted, Id, Nick, Signature, Summed } from './fields.ts';

/** Of races for tokens. */
const Stats = v.object({
  corridas: Counted, vitorias: Counted, podios: Counted, pontos: Counted, premioRaw: Summed, queimadoRaw: Summed,
});
/** Of ranked races; `pos` is 0 for whoever has no points yet. */
const Arcade = v.object({ pos: Counted, pontos: Counted, vitorias: Counted, podios: Counted, corridas: Counted });
const Invites = v.object({ bonusRaw: v.optional(Amount, '10000000000'), total: Counted, aguardando: Counted, pagas: Counted, ganhoRaw: Summed });

export const AccountProfile = v.object({
  wallet: Address,
  /** Null while the wallet has no profile. */
  nick: v.optional(v.nullable(v.string()), null),
  pais: v.optional(v.string(), ''),
  /** Empty, a path under the server's base, or a full address. */
  foto: v.optional(v.nullable(v.string()), ''),
  /** Milliseconds since 1970, or a date's text. */
  criadoEm: v.optional(v.nullable(v.union([v.number(), v.string()]))),
  stats: v.optional(Stats, {}),
  arcade: v.optional(Arcade, {}),
  indicacao: v.optional(Invites, {}),
  /** What another nickname costs. */
  trocaRaw: v.optional(Amount, TROCA_NICK_RAW),
});
export type AccountProfile = v.InferOutput<typeof AccountProfile>;

const rules = { method: 'POST', session: 'required', refusal: 'detail' } as const;

export const readProfile = call({
  method: 'GET',
  path: '/api/perfil',
  session: 'none',
  refusal: 'detail',
  sends: v.object({ wallet: Address }),
  replies: AccountProfile,
});

/** `ref`: nickname or address of whoever brought this player; one that nobody has is ignored. */
export const createProfile = call({
  ...rules,
  path: '/api/perfil/criar',
  sends: v.object({ nick: Nick, pais: v.picklist(PAISES, 'Choose your country of origin.'), ref: v.optional(v.string(), '') }),
  replies: AccountProfile,
});

/** Pixels of a photo's side. */
export const PHOTO_SIDE = 192;

/** A square WebP or JPEG of PHOTO_SIDE as a data URL; null removes the photo. */
export const savePhoto = call({
  ...rules,
  path: '/api/perfil/foto',
  longest: 40_000,
  sends: v.object({ foto: v.nullable(v.string()) }),
  replies: AccountProfile,
});

/** The nickname is kept for this wallet while its burn can arrive. `trocaId` and `queimaId` are the same. */
export const quoteNick = call({
  ...rules,
  path: '/api/perfil/troca',
  sends: v.object({ ...Asking, nick: Nick }),
  replies: v.object({ ...BurnQuote.entries, trocaId: Id }),
});

/** As `confirmBurn`, which finishes this burn too but tells no profile. */
export const confirmNick = call({
  ...rules,
  path: '/api/perfil/troca/confirmar',
  sends: v.object({ trocaId: Id, assinatura: v.optional(v.nullable(Signature), null) }),
  replies: AccountProfile,
});
