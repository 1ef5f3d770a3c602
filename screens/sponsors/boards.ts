// The boards of the open circuit: the chosen one from the driver's seat, and the list of all.
import { h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { alternar } from './cart.ts';
import { CATEGORY } from './circuits.ts';
import { diasTxt } from './language.ts';
import { isChosen, stateOf } from './map.ts';
import { paint } from './paint.ts';
import { pintarFoto } from './photo.ts';
import { fmtC, fmtVal, precoDe, valorSlot } from './prices.ts';
import { dados, nomePista, paints, S, type Board } from './state.ts';

export function setUpBoards(): void {
  const photo = h('canvas', { id: 'foto', width: 1024, height: 576 });
  let seen: string | null = null;
  const list = element('lista');
  paints(() => {
    if (S.atual !== 2 || S.meus) return;
    element('boards-title').textContent = T('2 · Choose your boards') + (S.pista ? ` — ${nomePista(S.pista)}` : '');
    paint(element('visao'), [S.foco, S.dias, S.moeda, S.duracoes, S.muzzo], () => view(photo));
    if (seen !== (S.foco?.id ?? null)) {
      seen = S.foco?.id ?? null;
      photo.classList.remove('pronta', 'falta');
      if (seen) void pintarFoto(photo, seen, null, { frame: true }).then((painted) => painted !== null && photo.classList.add(painted ? 'pronta' : 'falta'));
    }
    paint(list, [dados()?.slots, S.carrinho, S.foco?.id, S.dias, S.moeda, S.muzzo], () => dados()?.slots.map(row));
    showRow(list, list.querySelector('.foco'));
  });
}

function view(photo: HTMLCanvasElement): Node[] {
  const board = S.foco;
  const frame = h('div', { class: 'foto' }, photo, h('p', null, h('b', null, T('The driver\'s view')), T(board ? 'There is no photo of this board yet.' : 'Pick a board to see it from the driver\'s seat.')));
  frame.classList.toggle('empty', !board);
  if (!board) return [frame];
  const fact = (name: string, value: string, more?: string | false): HTMLElement => h('div', null, h('dt', null, T(name)), h('dd', null, value, more && h('small', null, more)));
  return [
    frame,
    h('figcaption', null, h('b', null, nomePista(board.pista)), ` · #${board.indice} · ${T(CATEGORY[board.categoria][0])}`),
    h(
      'dl',
      null,
      fact('Price', fmtVal(valorSlot(board.categoria)), S.moeda === 'MUZZO' && `≈ ${precoDe(board.categoria)} USDT`),
      fact('Term', diasTxt(S.dias)),
      fact('Size', `${board.larguraM}×${board.alturaM} m`),
      fact('Lap position', `${Math.round(board.s)} m`),
    ),
  ];
}

function row(board: Board): HTMLElement {
  const { id, indice, categoria, estado } = board;
  const chosen = isChosen(id);
  const price = valorSlot(categoria);
  return h(
    'button',
    {
      class: `ui-row ${estado} ${S.foco?.id === id ? 'foco' : ''}`,
      'aria-pressed': String(chosen),
      'aria-disabled': estado !== 'livre' && !chosen && 'true',
      on: { click: () => alternar(board) },
    },
    h('i', null, chosen && '✓'),
    h('b', { class: 'ui-num' }, `#${indice}`),
    h('span', null, T(CATEGORY[categoria][0])),
    h('small', null, stateOf(board)),
    h('b', { class: 'ui-num' }, S.moeda === 'MUZZO' ? fmtC(price) : price),
  );
}

/** Scrolls the list alone, never the page. */
function showRow(list: HTMLElement, shown: HTMLElement | null): void {
  if (!shown) return;
  const top = shown.offsetTop;
  if (top >= list.scrollTop && top + shown.offsetHeight <= list.scrollTop + list.clientHeight) return;
  list.scrollTop = Math.max(0, top - list.clientHeight / 2 + shown.offsetHeight / 2);
}
