// My sponsorships: what the wallet has beside the tracks, how long it stays, and a press to renew it.
import { holdBoards, readSponsorships } from '../../protocol/sponsors.ts';
import type { Reply } from '../../protocol/call.ts';
import { h } from '../../ui/h.ts';
import { element, onClick } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { exigirSessao } from './account.ts';
import { api, erro } from './api.ts';
import { explain, patiently } from './cart.ts';
import { liberarGrupo, take } from './hold.ts';
import { data, diasTxt } from './language.ts';
import { linha, paint } from './paint.ts';
import { fmtN } from './prices.ts';
import { abrirModal, addressOf, photoWith } from './preview.ts';
import { atualizar, holding, nomePista, paints, S } from './state.ts';

type Mine = Reply<typeof readSponsorships>;
type Contract = Mine['contratos'][number];

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/**
 * Null while the answer is awaited, which list() tells apart from an answer without boards.
 */
let mine: Mine | null = null;

export function setUpMine(): void {
  onClick('b-meus', () => void open().catch(erro));
  paints(() => {
    // S.dias stands on the renew buttons and holding() disables them, so both belong to what is
    // compared.
    if (S.meus) paint(element('contratos'), [mine, S.dias, holding()], list);
  });
}

/**
 * Signs in first, so that giving up leaves the page and its hold as they were. Then it lets go of
 * an unpaid hold and shows the waiting text before it asks the server.
 */
async function open(): Promise<void> {
  if (!(await exigirSessao())) return;
  // A hold whose transfer is under way isn't released; the renew buttons stay disabled while
  // holding() is true.
  liberarGrupo();
  Object.assign(S, { meus: true, aviso: null });
  // Drops the former list, which might belong to another wallet, before the section is shown.
  mine = null;
  atualizar();
  element('s-meus').scrollIntoView();
  mine = await patiently(() => api(readSponsorships, {}));
  atualizar();
}

function list(): HTMLElement[] {
  if (!mine) return [h('p', { class: 'ui-wait' }, T('One moment…'))];
  const { contratos, creditos } = mine;
  if (!contratos.length && !creditos.length) return [h('p', { class: 'ui-empty' }, T('This wallet does not sponsor any board yet.'))];
  // Rented boards come first, then payments whose board was lost; these have no button, as there
  // is nothing to renew.
  return [
    ...contratos.map(contract),
    ...creditos.map(({ valorUsdt }) =>
      h('article', { class: 'ui-panel contrato' }, h('h3', null, T('Open credit')), linha(T('Paid'), `${valorUsdt} USDT`), h('p', null, T('The payment went through, but the board was taken first. Its share is on its way back to your wallet.'))),
    ),
  ];
}

/**
 * One card in three forms: renewed but not begun, live, or ended. Not having begun goes before the
 * status, in the chip as in the time shown.
 */
function contract(of: Contract): HTMLElement {
  // slotId is renamed because abrirModal() takes the board with an id.
  const { slotId: id, pista, indice, arte, status, restaMs, comecaEm, expiraEm, aviso, pagouUsdt, pagouMoeda, pagouToken } = of;
  const live = status === 'ativo';
  const later = comecaEm > Date.now();
  const paid = pagouMoeda === 'MUZZO' ? `${fmtN(pagouToken)} ${CONFIG.SYMBOL} (≈ ${pagouUsdt} USDT)` : `${pagouUsdt} USDT`;
  // The time shown is the whole new term if it has yet to begin, the server's remaining time if
  // live, and a dash if ended. The button to renew stands out only when the contract carries a
  // notice.
  return h(
    'article',
    { class: 'ui-panel contrato' },
    arte && photoWith(id, addressOf(arte), `${id} until ${expiraEm}`),
    arte && h('img', { src: addressOf(arte), alt: T('Your artwork'), crossorigin: 'anonymous' }),
    h('h3', null, `${nomePista(pista)} #${indice} `, h('span', { class: `ui-chip ${later ? '' : live ? 'go' : 'harm'}` }, T(later ? 'renewed' : live ? 'live' : 'ended'))),
    h('p', { class: `resta ${aviso || !live ? 'fim' : ''}` }, ...timeLeft(later ? expiraEm - comecaEm : live ? restaMs : null)),
    later && linha(T('Starts'), data(comecaEm)),
    linha(T('Expires'), data(expiraEm)),
    pagouUsdt > 0 && linha(T('Paid'), paid),
    h(
      'footer',
      null,
      h('button', { class: 'ui-btn small', on: { click: () => abrirModal({ id, pista, indice }, arte && addressOf(arte)) } }, T('See on track')),
      h('button', { class: `ui-btn small ${aviso && 'main'}`, disabled: holding(), on: { click: () => void renew(id).catch(explain) } }, `${T('Renew')} · ${diasTxt(S.dias)}`),
    ),
  );
}

/** Whole days, below a day whole hours. */
function timeLeft(ms: number | null): [figure: HTMLElement, unit?: string] {
  if (ms === null) return [h('b', { class: 'ui-num' }, '—')];
  // 36 hours give '1 day' and 23.5 hours '23 hours': parts are cut off, never rounded up, so the
  // last hour reads 0.
  const days = ms >= DAY;
  const figure = Math.floor(ms / (days ? DAY : HOUR));
  const [one, many] = days ? ['day', 'days'] : ['hour', 'hours'];
  return [h('b', { class: 'ui-num' }, figure), ` ${T(figure === 1 ? one : many)}`];
}

/**
 * Covers the time between the press and the server's answer, when there is no new hold yet to stop
 * a second press.
 */
let renewing = false;

async function renew(slotId: string): Promise<void> {
  if (renewing || holding()) return;
  renewing = true;
  try {
    // Asks for this one board, for the term and in the currency now chosen on the page.
    const held = await api(holdBoards, { slotIds: [slotId], dias: S.dias, moeda: S.moeda });
    // The second argument is the total in the currency of the payment. take() stores the hold,
    // starts its clock and goes to step 3.
    take(held, held.pagamento.token === 'MUZZO' ? held.pagamento.valorToken : held.pagamento.valorUsdt);
  } finally {
    // Reset after a failure too, or no board could be renewed until a reload.
    renewing = false;
  }
}
