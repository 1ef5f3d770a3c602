// Step 5: the boards are on the track.
import type { SponsorHold } from '../../protocol/sponsors.ts';
import { h, type Child } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { say, T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { CATEGORY } from './circuits.ts';
import { data, diasTxt } from './language.ts';
import { linha, paint } from './paint.ts';
import { fmtN } from './prices.ts';
import { abrirModal, addressOf, photoWith } from './preview.ts';
import { nomePista, paints, S } from './state.ts';

export function setUpLive(): void {
  paints(() => {
    if (S.atual !== 5 || S.meus || !S.grupo) return;
    // Both parts are keyed by the group's id alone, so they are built once for a group and again
    // only when the words or the circuits arrive. A change inside the same group would not show.
    paint(element('certificado'), S.grupo.grupoId, certificate);
    paint(element('ativo-grade'), S.grupo.grupoId, boards);
  });
}

/**
 * Stands in for the usual text only when each rented board has days left from before.
 */
const RENEWED = 'Payment confirmed. There is nothing else for you to do: your new days, and the artwork with them, begin when the days before are over. You follow and renew each board in My sponsorships.';
/**
 * An order has a contract only if its board was rented. Its times are in milliseconds: a restaMs
 * of 10 days against 7 days between start and end means that 3 days of an older term come first,
 * and startsLater() holds.
 */
type Contract = NonNullable<SponsorHold['pedidos'][number]['contrato']>;
/** A board that was rented already: its new days come after the old ones. Only the server's clock counts. */
const startsLater = ({ comecaEm, expiraEm, restaMs }: Contract): boolean => restaMs > expiraEm - comecaEm;

/**
 * The number of orders with a contract decides what is told: none means that the money goes back,
 * one or more means a welcome, with the notice of returned shares below it if some boards were
 * lost.
 */
function certificate(): Child {
  const { pedidos, pagamento, dias, assinatura, aviso } = S.grupo!;
  const inTokens = pagamento.token === 'MUZZO';
  // Orders without a contract become empty lists and drop out, which leaves an array of contracts
  // only.
  const rented = pedidos.flatMap(({ contrato }) => contrato ?? []);
  // Boards whose new days have yet to begin are counted as well.
  const live = rented.length;
  // aviso decides whether the notice shows; its number is counted from the orders with the status
  // 'credito'.
  const back = aviso && h('p', { class: 'aviso' }, say('Payment confirmed, but {0} board(s) were taken first. Their share of the payment is on its way back to your wallet.', pedidos.filter(({ status }) => status === 'credito').length));
  const fact = (figure: string | number, text: string): HTMLElement => h('div', null, h('b', { class: 'ui-num' }, figure), h('span', { class: 'ui-label' }, text));
  // The sum is given in the currency that was paid, without the other one beside it.
  const sum = fact(fmtN(inTokens ? pagamento.valorToken : pagamento.valorUsdt), inTokens ? CONFIG.SYMBOL : 'USDT');
  // The link needs both a signature and an explorer. Its text is cut to ten characters, its
  // address has the signature in full.
  const receipt = assinatura && CONFIG.EXPLORER && h('a', { class: 'ui-btn small', href: `${CONFIG.EXPLORER}/tx/${assinatura}`, target: '_blank', rel: 'noopener noreferrer' }, `Solscan · ${assinatura.slice(0, 10)}…`);
  // Has to come before rented.every() below, which is true for an empty list and would announce
  // new days where no board was rented.
  if (live === 0) {
    return [
      h('i', { class: 'ui-gaze refused', 'aria-hidden': 'true' }),
      h('h2', { class: 'ui-title' }, T('Your money is on its way back.')),
      back,
      h('div', { class: 'facts' }, sum),
      receipt,
    ];
  }
  // A single board that starts now is enough for the usual text; RENEWED needs all of them to
  // start later.
  return [
    h('i', { class: 'ui-gaze done', 'aria-hidden': 'true' }),
    h('span', { class: 'ui-chip go' }, T('Partnership active')),
    h('h2', { class: 'ui-title' }, T('Welcome to the grid.')),
    h('p', null, T(rented.every(startsLater) ? RENEWED : 'Payment confirmed. There is nothing else for you to do: your artwork appears in the next race that loads, usually within a minute, with no update to the game or the app. The days are counted by the server, the board leaves the track by itself when they end, and you follow and renew each board in My sponsorships.')),
    h('div', { class: 'facts' }, fact(live, T(live === 1 ? 'board live' : 'boards live')), fact(diasTxt(dias), T('term')), sum),
    receipt,
    back,
  ];
}

/**
 * Orders without a contract leave no card. The artwork takes the proportions of its board: a px of
 * [512, 256] becomes the ratio '512 / 256'.
 */
const boards = (): HTMLElement[] =>
  S.grupo!.pedidos.flatMap(({ contrato, slot }) =>
    contrato
      ? h(
          'article',
          { class: 'ui-panel contrato' },
          photoWith(slot.id, addressOf(contrato.arte)),
          h('img', { src: addressOf(contrato.arte), alt: T('Your artwork'), crossorigin: 'anonymous', style: { 'aspect-ratio': slot.px.join(' / ') } }),
          h('h3', null, `${nomePista(slot.pista)} #${slot.indice} `, h('small', null, T(CATEGORY[slot.categoria][0]))),
          startsLater(contrato) && linha(T('Starts'), data(contrato.comecaEm)),
          linha(T('Expires'), data(contrato.expiraEm)),
          h('button', { class: 'ui-btn small', on: { click: () => abrirModal(slot, addressOf(contrato.arte)) } }, T('See on track')),
        )
      : [],
  );
