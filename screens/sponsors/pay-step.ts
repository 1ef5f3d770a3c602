// Step 4: what is paid for, what happens then, and the one button that pays.
import { h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { counted, say, T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { followWithLights } from '../../wallet/payments/progress.ts';
import { CATEGORY } from './circuits.ts';
import { diasTxt } from './language.ts';
import { linha, paint } from './paint.ts';
import { pagar, paymentStep } from './payment.ts';
import { fmtCot, fmtN } from './prices.ts';
import { nomePista, paints, S, type Order } from './state.ts';

const PASSOS = [
  'Waiting for the signature in your wallet', 'Transaction sent', 'Confirming on Solana (up to ~30 s)', 'Payment confirmed', 'Sponsorship live',
];

export function setUpPayStep(): void {
  const lights = h('div', { 'aria-hidden': 'true' });
  followWithLights(lights);
  paints(() => {
    if (S.atual !== 4 || S.meus || !S.grupo) return;
    paint(element('resumo-pg'), S.grupo.grupoId, summary);
    paint(element('depois'), S.grupo.grupoId, afterwards);
    paint(element('pagar'), [S.grupo.grupoId, S.pagando, S.enviada, paymentStep()], () => button(lights));
  });
}

const amountOf = ({ valorToken, valorUsdt }: Order['pagamento']): string =>
  S.grupo!.pagamento.token === 'MUZZO' ? `${fmtN(valorToken)} ${CONFIG.SYMBOL}` : `${fmtN(valorUsdt)} USDT`;

function summary(): Node[] {
  const { pedidos, pagamento, dias, grupoId } = S.grupo!;
  const { destino, rede, token, cotacao, valorUsdt } = pagamento;
  return [
    h('h3', { class: 'ui-head' }, T('Payment')),
    ...pedidos.map(({ slot, pagamento: share }) => linha(`${nomePista(slot.pista)} #${slot.indice} · ${T(CATEGORY[slot.categoria][0])}`, amountOf(share))),
    h('hr'),
    linha(T('Term'), diasTxt(dias)),
    linha(T('Network'), `Solana ${rede}`),
    linha(T('Receiving wallet'), `${destino.slice(0, 6)}…${destino.slice(-6)}`),
    linha(T('Memo'), `${grupoId.slice(0, 8)}…`),
    ...(token === 'MUZZO' ? [linha(T('Rate (locked)'), fmtCot(cotacao)), linha(T('Worth'), `≈ ${valorUsdt} USDT`)] : []),
    h('p', { class: 'note' }, T('The Solana network fee (cents) is paid by your own wallet, on top of the amount above.')),
  ];
}

function button(lights: HTMLElement): Node[] {
  const { pagamento } = S.grupo!;
  const inTokens = pagamento.token === 'MUZZO';
  const at = paymentStep();
  return [
    h('span', { class: 'ui-label' }, T('Total')),
    h('p', { class: 'ui-sum' }, h('b', { class: 'ui-num' }, fmtN(inTokens ? pagamento.valorToken : pagamento.valorUsdt)), ` ${inTokens ? CONFIG.SYMBOL : 'USDT'}`),
    h('button', { id: 'b-pagar', class: 'ui-btn main', disabled: S.pagando, 'aria-busy': String(S.pagando), on: { click: () => void pagar() } }, T(S.enviada && !S.pagando ? 'Check the payment' : 'Pay now')),
    lights,
    h('ol', { class: 'passos' }, PASSOS.map((text, index) => h('li', { class: index < at ? 'done' : index === at && S.pagando ? 'agora' : '' }, T(text)))),
    ...(S.enviada && !S.pagando ? [h('p', { class: 'note' }, T('Your transfer may be on its way. You never pay twice: this only checks for it again.'))] : []),
  ];
}

function afterwards(): Node[] {
  const { pedidos, dias } = S.grupo!;
  const live = counted(pedidos.length, 'Your board goes live automatically', 'Your {0} boards go live automatically');
  const steps = [
    [T('You sign one transfer in your wallet'), 'One signature for the whole partnership. Your wallet shows the amount before you confirm.'],
    [T('Solana confirms the payment'), 'It takes about 15 to 30 seconds. Keep this page open; it updates by itself.'],
    [live, 'No approval and nothing for you to do. Your artwork appears in the next race that loads, usually within a minute; on a board that you renew, when the days before are over. Nobody needs to update the game or the app.'],
    [say('It runs for {0}', diasTxt(dias)), 'The days are counted by the server. When they end, the board leaves the track and goes back to the pool by itself. Track it, and renew, in My sponsorships.'],
  ] as const;
  return [
    h('h3', { class: 'ui-head' }, T('What happens after you pay')),
    h('ol', null, steps.map(([title, text]) => h('li', null, h('b', null, title), h('p', null, T(text))))),
    h('p', { class: 'note' }, T('Artwork that breaks the advertising policy is suspended and the board returns to the pool. If you pay and the board was taken in the meantime, its share of the payment goes back to your wallet.')),
  ];
}
