// The strip over steps 3 and 4: how long the boards are held, what they cost, and the ways back and on.
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { element } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { backToBoards, pronta } from './artwork.ts';
import { canRelease, onTick, timeOf } from './hold.ts';
import { paint } from './paint.ts';
import { fmtCot, fmtN } from './prices.ts';
import { holding, paints, passo, S } from './state.ts';

/**
 * The clock element is made once and handed to each rebuilt strip, so the ticks change only its
 * text and leave the buttons around it alone.
 */
export function setUpHeldBar(): void {
  const clock = h('b', { id: 'relogio', class: 'ui-num', role: 'timer' });
  const tick = (): void => {
    // The end of the hold is an absolute time in milliseconds: with 65,400 ms left the clock reads
    // 01:05, and past the end it stays at 00:00.
    if (S.grupo) clock.textContent = timeOf(S.grupo.reservaAte - Date.now());
  };
  onTick(tick);
  const bar = element('reserva');
  paints(() => {
    bar.hidden = S.meus || (S.atual !== 3 && S.atual !== 4) || !holding();
    document.body.classList.toggle('with-hold', !bar.hidden);
    // strip() reads S.grupo unchecked, so it may run only beyond this return.
    if (bar.hidden) return;
    // The list has to name what strip() looks at, or a change would not show. The seconds are left
    // out, as tick() writes them without a rebuild.
    paint(bar, [S.grupo!.grupoId, S.atual, pronta(), canRelease()], () => strip(clock));
    // Without this a strip that appears between two ticks would show an empty or old time.
    tick();
  });
}

function strip(clock: HTMLElement): (HTMLElement | false)[] {
  const { token, valorToken, valorUsdt, cotacao } = S.grupo!.pagamento;
  const inTokens = token === 'MUZZO';
  return [
    h('button', { id: 'b-voltar-placas', class: 'ui-btn harm', disabled: !canRelease(), on: { click: backToBoards } }, icon('voltar'), T('Back to boards')),
    h('p', { class: 'tempo' }, h('span', { class: 'ui-label' }, T('Held for you')), clock),
    h(
      'p',
      { id: 'travado' },
      h('b', { class: 'ui-num' }, inTokens ? `${fmtN(valorToken)} ${CONFIG.SYMBOL}` : `${fmtN(valorUsdt)} USDT`),
      inTokens && h('small', null, `≈ ${valorUsdt} USDT · ${T('rate locked')} ${fmtCot(cotacao)}`),
    ),
    S.atual === 3 && h('button', { id: 'b-para-pagar', class: 'ui-btn main', disabled: !pronta(), on: { click: () => passo(4) } }, T('Continue to payment'), icon('seta')),
  ];
}
