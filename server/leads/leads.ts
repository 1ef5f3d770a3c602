// Players who signed up with an account of another site: their nickname, their ranked races and their board. A lead's id
// is known to its player alone and stands for a session.
import { readLeadBoard } from '../../protocol/boards.ts';
import { nameLead } from '../../protocol/leads.ts';
import { issueLeadRace, sendLeadRace } from '../../protocol/ranked.ts';
import { answer, type Family } from '../answers.ts';
import { placeOf } from '../boards/places.ts';
import { standingOf, type Standing } from '../boards/standings.ts';
import type { Query } from '../database.ts';
import { accept, issue, leadPlayer, resultOf } from '../ranked/races.ts';
import { Refusal } from '../refusal.ts';

const LEADS = [
  `create table if not exists leads ( -- new columns: changes.ts
    id text primary key,
    provider text not null,
    subject text not null,
    consent text not null,
    name text not null,
    nick text,
    key text unique,
    country text not null default '',
    made_at bigint not null,
    unique (provider, subject)
  )`,
];

export interface Lead {
  id: string;
  name: string;
  nick: string | null;
  country: string;
}

async function leadOf(query: Query, id: string): Promise<Lead> {
  const [lead] = await query<Lead>('select * from leads where id = $1', id);
  if (!lead) throw new Refusal('NOT_FOUND', 'Sign up again: this account is not known here.');
  return lead;
}

export const leads: Family = {
  tables: LEADS,
  answers: [
    answer(nameLead, ({ leadId, nick, pais }, { game }) =>
      game.database.atomic(async (query) => {
        await leadOf(query, leadId);
        const [other] = await query('select id from leads where key = $1 and id <> $2', nick.toLowerCase(), leadId);
        if (other) throw new Refusal('BAD_REQUEST', 'This nickname is taken. Choose another one.');
        await query('update leads set nick = $1, key = $2, country = $3 where id = $4', nick, nick.toLowerCase(), pais, leadId);
        return { nick, pais };
      }),
    ),

    answer(issueLeadRace, ({ leadId, track, driver }, { game }) =>
      game.database.atomic(async (query) => {
        if (!(await leadOf(query, leadId)).nick) throw new Refusal('BAD_REQUEST', 'Choose a nickname first.');
        return issue(query, leadPlayer(leadId), track, driver);
      }),
    ),

    answer(sendLeadRace, async ({ raceId, log }, { game }) => resultOf(await accept(game, raceId, log))),

    answer(readLeadBoard, async ({ limite, eu }, { game }) => {
      const top = `select nick, country, points, wins, races from championships join leads on id = player
        where board = 'lead' and rank > '' order by rank limit $1`;
      const { read } = game.database;
      const best = await read<Row>(top, limite);
      const own = eu ? { ...(await standingOf(read, 'lead', eu)), ...(await read<Lead>('select * from leads where id = $1', eu))[0] } : null;
      const place = own && (await placeOf(game, 'lead', own));
      return { top: best.map((row, index) => rowOf(row, index + 1)), eu: own && place ? rowOf(own, place) : null };
    }),
  ],
};

type Row = Pick<Standing, 'points' | 'wins' | 'races'> & Partial<Lead>;

function rowOf({ nick, country, points, wins, races }: Row, pos: number) {
  return { pos, nick, pais: country, pontos: points, vitorias: wins, corridas: races };
}
