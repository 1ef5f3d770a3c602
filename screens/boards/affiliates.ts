// Who brings the most players this month, and what it takes to bring some.
import { readAffiliates } from '../../protocol/boards.ts';
import type { Reply } from '../../protocol/call.ts';
import { assetUrl } from '../../render/images.ts';
import { count, timeLeft } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { ask } from '../../wallet/server.ts';
import { playerLink } from '../account/ref.ts';
import { ico } from './icons.ts';
import { imagemAfiliado } from './invite-image.ts';
import { bones, boardHead, crown, face, fact, named, panel, ranks } from './pieces.ts';
import { podium } from './podium.ts';
import { linkField, shareButtons } from './share.ts';

type Board = Reply<typeof readAffiliates>;
type Row = Board['linhas'][number];

let afil: Board | 'erro' | null = null;

export async function load(): Promise<void> {
  const reply = await ask(readAffiliates, {}).catch(() => null);
  if (reply) afil = reply;
  else afil ??= 'erro';
}

/** Before a load that the player has asked for. */
export function refresh(): void {
  if (afil === 'erro') afil = null;
}

export function paint(): Child {
  if (afil === null) return h('div', { class: 'board' }, head(), podium([], { carrega: true, pr: () => '0 $MUZZO' }), bones());
  if (afil === 'erro') {
    const retry = h('button', { class: 'ui-btn', 'data-do': 'refresh' }, ico('atualiza'), T('RETRY'));
    return h('div', { class: 'board' }, head(), panel('info', 'could not load the ranking', null, retry, 'erro caps'));
  }
  const board = afil;
  const rows = board.linhas.map((row) => ({ ...row, nick: row.nick || row.wallet }));
  const prize = `${wholeTokens(board.premioPorVencedorRaw)} $MUZZO`;
  const pts = (row: Row): Child => [h('b', null, count(row.validadas)), ` ${T('VALIDATED')}`, h('i', null, ' · ', status(row, board))];
  return h(
    'div',
    { class: 'board' },
    head(board),
    podium(rows, { pts, pr: () => prize }),
    h('div', { class: 'beside' }, rules(board, prize)),
    invite(),
    board.linhas.length > 0 ? table(board, prize) : panel('bandeira', 'No validated referrals this month yet. Be the first.', null, null, 'caps'),
  );
}

function head(board?: Board): HTMLElement {
  const frame = { icon: 'pessoas', kicker: 'AFFILIATES', live: 'MONTHLY', title: 'TOP AFFILIATES' } as const;
  if (!board) return boardHead(frame);
  return boardHead({
    ...frame,
    sub: h('span', null, `${T('Monthly referral ranking')} · ${monthName(board.mes ?? '')}`),
    facts: [
      fact({ icon: 'trofeu', label: 'MONTHLY PRIZE POOL', value: [wholeTokens(board.premioTotalRaw), ' ', h('small', null, '$MUZZO')], gold: true }),
      fact({ icon: 'relogio', label: 'CLOSES IN', value: timeLeft(board.fim) }),
      fact({ icon: 'pessoas', label: 'AFFILIATES', value: count(board.linhas.length) }),
    ],
  });
}

/** "2027-01" in the player's words. */
function monthName(month: string): string {
  const day = new Date(`${month}-15`);
  return Number.isNaN(day.getTime()) ? month : day.toLocaleDateString(document.documentElement.lang, { month: 'long', year: 'numeric' });
}

/** To qualify takes more than `minimo`. */
const target = ({ minimo }: Board): number => Math.trunc(minimo) + 1;

const status = ({ elegivel, validadas }: Row, board: Board): Child =>
  elegivel ? h('em', null, T('qualified')) : `${target(board) - validadas} ${T('to qualify')}`;

function rules({ minimo, bonusRaw, premioPorVencedorRaw }: Board, prize: string): HTMLElement {
  const strong = (text: Child): HTMLElement => h('b', null, text);
  const worth = globalThis.ZNK_PRECO?.entre(Number(premioPorVencedorRaw)) ?? '';
  return h(
    'section',
    { class: 'ui-panel how' },
    h('h3', { class: 'ui-head' }, T('HOW TO WIN')),
    h(
      'ol',
      { class: 'rules' },
      h('li', null, T('Share your link. Each friend who signs up and races counts.')),
      h('li', null, T('You need MORE than'), ' ', strong(minimo), ' ', T('unique, validated referrals in the month to qualify.')),
      h('li', null, strong(`${wholeTokens(bonusRaw)} $MUZZO`), ' ', T('per referral, paid only after your referral races a $MUZZO table of at least 10,000.')),
      h('li', null, T('Top 3 referrers get'), ' ', strong(prize), ` ${T('each')}${worth} · ${T('prizes are paid automatically.')}`),
    ),
  );
}

/** The picture of the last link, by its address in the page. */
let drawn = { link: '', src: '' };

/** The picture on show is the one that the buttons share. */
function invite(): HTMLElement {
  const link = playerLink();
  const known = drawn.link === link;
  const preview = h('img', { src: known ? drawn.src : assetUrl('share/afiliados.jpg'), alt: '' });
  const imagem = (): Promise<Blob | null> => imagemAfiliado(link);
  if (!known) {
    void imagem().then((picture) => {
      if (!picture || !preview.isConnected) return;
      URL.revokeObjectURL(drawn.src);
      drawn = { link, src: URL.createObjectURL(picture) };
      preview.src = drawn.src;
    });
  }
  return h(
    'section',
    { class: 'ui-panel invite' },
    h(
      'div',
      null,
      h('h3', { class: 'ui-head' }, T('SHARE YOUR LINK')),
      linkField(link, 'SHARE YOUR LINK'),
      !playerAddress() && h('p', { class: 'ui-label' }, T('connect your wallet to generate your link')),
      shareButtons(['baixar', 'mais'], { link: playerLink, imagem }),
    ),
    h('figure', null, preview),
  );
}

function table(board: Board, prize: string): HTMLElement {
  const row = (line: Row): HTMLElement => {
    const done = line.elegivel || line.premiado;
    const part = Math.min(100, Math.round((line.validadas / target(board)) * 100));
    return h(
      'div',
      { class: `tr m${line.pos}`, role: 'row' },
      h('b', { class: 'ui-num' }, line.pos),
      h('span', { class: 'who' }, face(line), h('span', null, crown(line.pos), named({ ...line, nick: line.nick || line.wallet }))),
      h('b', { class: 'ui-num' }, count(line.validadas)),
      h('span', { class: 'meter', 'aria-label': `${part}%`, style: { '--c': `var(--${done ? 'go' : 'you'})` } }, h('i', { style: { width: `${part}%` } })),
      h('span', null, line.premiado ? h('b', { class: 'gold' }, `🏆 ${prize}`) : status(line, board)),
    );
  };
  return ranks('five', ['#', 'AFFILIATE', 'VALIDATED', 'PROGRESS', 'STATUS'], board.linhas.map(row));
}
