// What boards cost, and the circuits that they stand on.
import { CATEGORIES, type Category } from '../../protocol/board-catalogue.ts';
import { h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { say, T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { abrirPista } from './cart.ts';
import { diasTxt } from './language.ts';
import { paint } from './paint.ts';
import { cot, fmtN, muzzoDe, precoDe } from './prices.ts';
import { photoOfKind } from './showcase.ts';
import { paints, S, type Days, type Track } from './state.ts';

export const CATEGORY: Record<Category, [name: string, text: string]> = {
  premium: ['Premium', 'Large board on posts. The biggest on the track.'],
  pro: ['Pro', 'Medium board, along the wall.'],
  starter: ['Starter', 'Fence-side board.'],
};

export function setUpCircuits(): void {
  paints(() => {
    paint(element('precos'), [S.pistas, S.precos, S.duracoes, S.muzzo, S.venda], () => [
      S.pistas && CATEGORIES.map(priceCard),
      S.venda !== 'aberta' && h('p', { class: 'aviso ruim' }, T('Sponsorship sales are closed right now.')),
    ]);
    if (S.atual === 1) paint(element('pistas'), [S.pistas, S.carrinho], () => S.pistas?.map(circuitCard));
  });
}

function priceCard(category: Category): HTMLElement {
  const all = S.pistas!.flatMap(({ categorias }) => categorias[category] ?? []);
  const [free, count] = [all.reduce((sum, { livres }) => sum + livres, 0), all.reduce((sum, { total }) => sum + total, 0)];
  const [name, text] = CATEGORY[category];
  const short = (days: Days): HTMLElement => h('div', null, h('span', null, diasTxt(days)), h('b', { class: 'ui-num' }, precoDe(category, days)));
  return h(
    'article',
    { class: 'ui-panel preco' },
    photoOfKind(category, T(name).toUpperCase()),
    h('header', null, h('h3', { class: 'ui-name' }, T(name)), h('span', { class: 'ui-chip go' }, `${free} / ${count} ${T('free')}`)),
    h('p', null, T(text)),
    h('p', { class: 'valor' }, h('b', { class: 'ui-num' }, fmtN(precoDe(category, 30))), ` USDT / ${diasTxt(30)}`),
    cot() > 0 && h('p', { class: 'muzzo' }, `≈ ${fmtN(muzzoDe(precoDe(category, 30)))} ${CONFIG.SYMBOL} / ${diasTxt(30)}`),
    h('div', { class: 'shorter' }, short(1), short(7)),
  );
}

function circuitCard({ pista, nome, subtitulo, livres, total, comprimentoM }: Track): HTMLElement {
  const chosen = S.carrinho.filter((board) => board.pista === pista).length;
  return h(
    'button',
    { class: 'pista', on: { click: () => abrirPista(pista) } },
    h('img', { src: `assets/cidade/${pista}.webp`, alt: '', loading: 'lazy', width: 600, height: 400 }),
    chosen > 0 && h('span', { class: 'ui-chip you full' }, say('{0} selected', chosen)),
    h('b', { class: 'ui-name' }, nome),
    h('small', null, subtitulo),
    h(
      'span',
      { class: 'dados' },
      h('span', { class: livres ? 'livres' : 'livres none' }, `${livres} ${T('free')}`),
      h('span', null, `${total} ${T('boards')}`),
      h('span', null, `${Math.round(comprimentoM)} m`),
    ),
  );
}
