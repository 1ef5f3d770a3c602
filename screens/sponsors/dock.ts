// The partnership so far: boards, term, currency and what it comes to.
import { DAYS } from '../../protocol/sponsors.ts';
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { element } from '../../ui/page.ts';
import { counted, T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { erro } from './api.ts';
import { alternar, focar, reserve } from './cart.ts';
import { CATEGORY } from './circuits.ts';
import { diasTxt, prazoNome } from './language.ts';
import { paint } from './paint.ts';
import { cot, fmtC, fmtCot, fmtN, total, totalMoeda, totalMuzzo, valorSlot } from './prices.ts';
import { atualizar, holding, nomePista, paints, S, type Board, type Currency, type Days } from './state.ts';

let reserving = false;

export function setUpDock(): void {
  const dock = element('doca');
  paints(() => {
    dock.hidden = S.meus || S.atual > 2 || !S.carrinho.length || holding();
    document.body.classList.toggle('with-dock', !dock.hidden);
    if (dock.hidden) return;
    paint(dock, [S.carrinho, S.foco?.id, S.dias, S.moeda, S.muzzo, S.duracoes, reserving], desenharDoca);
    const [chips, shown] = [dock.querySelector('ul')!, dock.querySelector<HTMLElement>('li.foco')];
    if (shown) chips.scrollLeft = shown.offsetLeft - chips.offsetLeft - (chips.clientWidth - shown.offsetWidth) / 2;
  });
}

const choose = (change: () => void) => ({
  click() {
    change();
    atualizar();
  },
});

function desenharDoca(): HTMLElement[] {
  const term = (days: Days): HTMLElement =>
    h('button', { 'aria-pressed': String(S.dias === days), on: choose(() => (S.dias = days)) }, prazoNome(days), h('small', null, diasTxt(days)));
  const coin = (currency: Currency, name: string, sum: string): HTMLElement => {
    const missing = currency === 'MUZZO' && !cot();
    return h(
      'button',
      { 'aria-pressed': String(S.moeda === currency), disabled: missing, title: missing && T('$MUZZO price unavailable right now'), on: choose(() => (S.moeda = currency)) },
      name,
      h('small', null, sum),
    );
  };
  const inTokens = S.moeda === 'MUZZO';
  const converted = inTokens ? `≈ ${total()} USDT · ${fmtCot()}` : cot() ? `≈ ${fmtN(totalMuzzo())} ${CONFIG.SYMBOL}` : '';
  const boards = counted(S.carrinho.length, '1 board', '{0} boards');
  return [
    h('div', { class: 'ui-pick prazos', role: 'group', 'aria-label': T('Term') }, DAYS.map(term)),
    h('div', { class: 'ui-pick moedas', role: 'group', 'aria-label': T('Currency') }, coin('USDT', 'USDT', String(total())), coin('MUZZO', CONFIG.SYMBOL, cot() ? fmtC(totalMuzzo()) : '—')),
    h('div', { class: 'escolhidas' }, h('p', null, `${boards} · ${diasTxt(S.dias)}`), h('ul', null, S.carrinho.map(chip))),
    h('div', { class: 'soma' }, h('span', { class: 'ui-label' }, `${T('Total')} · ${diasTxt(S.dias)}`), h('span', { class: 'ui-sum' }, h('b', { class: 'ui-num' }, fmtN(totalMoeda())), ` ${inTokens ? CONFIG.SYMBOL : 'USDT'}`), h('small', null, converted)),
    h('button', { id: 'b-continuar', class: 'ui-btn main', 'aria-busy': String(reserving), disabled: reserving, on: { click: () => void goOn() } }, T('Continue to artwork'), icon('seta')),
  ];
}

async function goOn(): Promise<void> {
  if (reserving) return;
  reserving = true;
  atualizar();
  await reserve().catch(erro);
  reserving = false;
  atualizar();
}

const chip = (board: Board): HTMLElement =>
  h(
    'li',
    { class: S.foco?.id === board.id ? 'foco' : '' },
    h('button', { title: nomePista(board.pista), on: { click: () => focar(board) } }, `#${board.indice} ${T(CATEGORY[board.categoria][0])} `, h('b', null, fmtC(valorSlot(board.categoria)))),
    h('button', { class: 'tira', 'aria-label': T('remove'), on: { click: () => alternar(board) } }, '×'),
  );
