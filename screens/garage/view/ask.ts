// The question before anything is paid.
import { dialog } from '../../../ui/dialog.ts';
import { h, type Child } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { T } from '../../../ui/translate.ts';
import { wholeTokens } from '../../../wallet/amounts.ts';
import { tell } from '../../hook.ts';
import { CATEGORIAS, SCOPE, type GarageContext } from './context.ts';

/** `latest` tells how things stand at each moment. */
export function abreModal(latest: () => GarageContext): void {
  const ctx = latest();
  const total = ctx.custoAberto();
  if (total <= 0) return;
  if (!ctx.conectado()) {
    const why = T('Connect your wallet to burn $MUZZO and apply this build. Nothing is charged until you confirm.');
    return ask('WALLET REQUIRED', [h('p', { class: 'note' }, why)], [icon('carteira'), T('CONNECT WALLET')], ctx.conectar);
  }
  const levels = CATEGORIAS.filter(({ id }) => ctx.esc[id] > ctx.pagos[id]).map(({ id, nome }) =>
    h('li', null, T(nome), h('span', null, `${T('LV')} ${ctx.pagos[id]} → `, h('b', null, `${T('LV')} ${ctx.esc[id]}`))),
  );
  const { loja } = ctx;
  const terms = loja
    ? T('Paid with the MUZZO coins you collected in races. Applies to this vehicle only, permanently.')
    : [h('b', null, T('THIS $MUZZO WILL BE PERMANENTLY BURNED.')), h('br'), `${T('The build lasts 24 hours and applies to this vehicle only.')} ${T(SCOPE)}`];
  ask(
    'CONFIRM PERFORMANCE BUILD',
    [
      h('ul', null, levels),
      h('p', { class: 'ui-label' }, T(loja ? 'TOTAL' : 'TOTAL TO BURN')),
      h(
        'p',
        { class: 'ui-sum' },
        h('b', { class: 'ui-num' }, loja ? total : wholeTokens(total)),
        loja ? ` ${T('COINS')}` : ` $MUZZO${globalThis.ZNK_PRECO?.entre(total) ?? ''}`,
      ),
      h('p', { class: 'note' }, terms),
    ],
    [icon('fogo'), T(loja ? 'CONFIRM' : 'CONFIRM & BURN')],
    () => {
      // Levels that ran out while the player read make it dearer.
      if (latest().custoAberto() !== total) return abreModal(latest);
      tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradeConfirm', { total, niveis: ctx.esc });
      ctx.pagar();
    },
  );
}

function ask(title: string, body: Child[], yes: Child[], agreed: () => void): void {
  const frame = dialog({ id: 'gx-ask', title: T(title) });
  const main = h(
    'button',
    {
      class: 'ui-btn main',
      on: {
        click() {
          frame.close();
          agreed();
        },
      },
    },
    yes,
  );
  frame.body.append(h('div', null, body));
  frame.footer.append(h('button', { class: 'ui-btn', on: { click: frame.close } }, T('CANCEL')), main);
  frame.open();
  main.focus();
}
