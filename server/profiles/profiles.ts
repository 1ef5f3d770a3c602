// Profiles of wallets: made once, read by everybody, changed by their owner. Another nickname costs a burn.
import { TROCA_NICK_RAW } from '../../content/prices.ts';
import { confirmNick, createProfile, PHOTO_SIDE, quoteNick, readProfile, savePhoto } from '../../protocol/profile.ts';
import { answer, type Family } from '../answers.ts';
import { invitesOf, referrerOf } from '../boards/affiliates.ts';
import { placeOf } from '../boards/places.ts';
import { standingOf } from '../boards/standings.ts';
import { burnedBy, confirm, quote } from '../burns/orders.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { addPicture, PICTURES, showPictures } from '../pictures.ts';
import { Refusal, tooMany } from '../refusal.ts';
import { beyondShare } from '../shares.ts';
import { atMost, homeOf } from '../visitor.ts';
import { faceOf, PHOTOS, type Face } from './face.ts';
import { NAMES, takeName } from './names.ts';

/** `referrer`: the wallet that brought this one; `raced_at`: when that began to count. */
const PROFILES = [
  `create table if not exists profiles ( -- new columns: changes.ts
    wallet text primary key,
    nick text not null,
    country text not null,
    photo text,
    made_at bigint not null,
    referrer text,
    raced_at bigint
  )`,
  'create index if not exists profiles_by_referrer on profiles (referrer)',
];

/** Photos of one address: a wallet costs nothing, and what it has brought stays. */
const mayShow = atMost(500, 10 * 60_000);
/** New names: a name is taken for good. */
const mayName = atMost(500, 10 * 60_000);

export const profiles: Family = {
  tables: [...PROFILES, ...NAMES, PICTURES],
  answers: [
    showPictures(PHOTOS, 'profiles', 'photo'),
    answer(readProfile, ({ wallet }, { game }) => profileOf(game, wallet)),

    answer(createProfile, async ({ nick, pais, ref }, { game, wallet, visitor }) => {
      // Once, however often another server gets in between.
      let may: boolean | undefined;
      await game.database.atomic(async (query) => {
        const made = await nickOf(query, wallet);
        // The first answer may have been lost.
        if (made === nick) return;
        if (made) throw new Refusal('BAD_REQUEST', 'You have a nickname already.');
        await takeName(query, wallet, nick);
        may ??= !visitor || mayName(homeOf(visitor));
        if (!may) throw beyondShare(visitor);
        const insert = 'insert into profiles (wallet, nick, country, made_at, referrer) values ($1, $2, $3, $4, $5)';
        await query(insert, wallet, nick, pais, Date.now(), await referrerOf(query, ref, wallet));
      });
      return profileOf(game, wallet);
    }),

    answer(savePhoto, async ({ foto }, { game, wallet, visitor }) => {
      if (foto && !mayShow(visitor)) throw tooMany();
      await game.database.atomic(async (query) => {
        if (!(await nickOf(query, wallet))) throw new Refusal('BAD_REQUEST', 'Choose a nickname first.');
        await query('delete from pictures where id = (select photo from profiles where wallet = $1)', wallet);
        const photo = foto && (await addPicture(query, foto, [PHOTO_SIDE, PHOTO_SIDE])).id;
        await query('update profiles set photo = $1 where wallet = $2', photo, wallet);
      });
      return profileOf(game, wallet);
    }),

    answer(quoteNick, async ({ nick, ...asking }, { game, wallet }) => {
      const quoted = await quote(game, wallet, 'nick', { nick }, asking);
      return { ...quoted, trocaId: quoted.queimaId };
    }),

    answer(confirmNick, async ({ trocaId, assinatura }, { game, wallet }) => {
      await confirm(game, wallet, trocaId, assinatura);
      return profileOf(game, wallet);
    }),
  ],
};

export async function nickOf(query: Query, wallet: string): Promise<string | undefined> {
  return (await query<{ nick: string }>('select nick from profiles where wallet = $1', wallet))[0]?.nick;
}

async function profileOf(game: Game, wallet: string) {
  const { read } = game.database;
  const [[profile], paid, arcade, invites, burned] = await Promise.all([
    read<Face & { made_at: number }>('select * from profiles where wallet = $1', wallet),
    standingOf(read, 'global', wallet),
    standingOf(read, 'arcade', wallet),
    invitesOf(read, wallet),
    burnedBy(read, wallet),
  ]);
  const figures = ({ points, wins, podiums, races }: typeof paid) => ({
    corridas: races, vitorias: wins, podios: podiums, pontos: points,
  });
  return {
    wallet,
    ...(profile ? { ...faceOf(profile), criadoEm: profile.made_at } : { nick: null }),
    stats: { ...figures(paid), premioRaw: paid.won, queimadoRaw: String(burned) },
    arcade: { ...figures(arcade), pos: await placeOf(game, 'arcade', arcade) },
    indicacao: invites,
    trocaRaw: String(TROCA_NICK_RAW),
  };
}
