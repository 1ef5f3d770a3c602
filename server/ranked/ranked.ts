// Ranked races of players with a profile, and the bonus that a winner gets for posting the race.
import { issueRace, readBonus, sendRace, sharePost } from '../../protocol/ranked.ts';
import { answer, type Family } from '../answers.ts';
import { vehiclesOf } from '../burns/vehicles.ts';
import { give } from '../chain/gifts.ts';
import type { Game } from '../game.ts';
import { oneByOne } from '../one-by-one.ts';
import { nickOf } from '../profiles/profiles.ts';
import { Refusal } from '../refusal.ts';
import { readPost } from './posts.ts';
import { accept, CODES, forgetOldRaces, issue, raceOf, RACES, resultOf, type Race } from './races.ts';

export const ranked: Family = {
  tables: RACES,
  jobs: [forgetOldRaces],
  answers: [
    answer(issueRace, ({ track, driver }, { game, wallet }) =>
      game.database.atomic(async (query) => {
        if (!(await nickOf(query, wallet))) throw new Refusal('BAD_REQUEST', 'Create your driver profile first.');
        const { itens } = await vehiclesOf(query, wallet);
        if (!itens[driver]) throw new Refusal('BAD_REQUEST', 'Ranked races need a vehicle you own.');
        return issue(query, wallet, track, driver);
      }),
    ),

    answer(sendRace, async ({ raceId, log }, { game }) => resultOf(await accept(game, raceId, log))),

    answer(readBonus, async ({ raceId }, { game }) => {
      const race = await raceOf(game.database.read, raceId);
      if (!race || race.place === null) return { estado: 'nenhum' };
      const paid = race.post !== null;
      return { ...resultOf(race), compartilhado: paid, estado: paid ? 'pago' : race.code ? 'aberto' : 'nenhum' };
    }),

    // Reading a post takes seconds and megabytes.
    answer(sharePost, ({ raceId, url }, { game, wallet }) =>
      oneByOne(`post ${wallet}`, async () => {
        const race = await raceOf(game.database.read, raceId);
        if (race?.player !== wallet || !race.code) throw new Refusal('NOT_FOUND', 'There is no bonus for this race.');
        return race.post ? { ok: true, ja: true } : claim(game, race, url);
      }),
    ),
  ],
};

async function claim({ setup, database }: Game, race: Race, link: string): Promise<{ ok: boolean; ja?: boolean; motivo?: string }> {
  const post = await readPost(setup.networks ?? {}, link);
  if (!post) return { ok: false, motivo: 'Could not open this post. Paste the link of a public post.' };
  // Pages of networks repeat the name that they were asked for, whether there is a post or not.
  const named = post.path.includes(race.code!.toLowerCase());
  // A link can be written in many ways, so nobody can tell by it whether a post was paid for.
  if (new Set(post.text.match(CODES)).size > 1) return { ok: false, motivo: 'This post holds several codes. One post for each race, please.' };
  if (named || !post.text.includes(race.code!)) return { ok: false, motivo: `This post does not hold the code ${race.code}.` };
  return database.atomic(async (query) => {
    const [used] = await query<Race>('select id from ranked_races where post = $1', post.id);
    if (used && used.id !== race.id) return { ok: false, motivo: 'Este link ja foi usado em outra corrida.' };
    const pay = 'update ranked_races set post = $1 where id = $2 and post is null returning id';
    const [paid] = await query(pay, post.id, race.id);
    if (paid) await give(query, 'share', race.id, race.player, BigInt(race.bonus));
    return { ok: true, ja: !paid };
  });
}
