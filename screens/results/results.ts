// The results as the shell paints them itself.
import { fmtTime } from '../../ui/format.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { fmt } from '../../wallet/amounts.ts';
import { element } from '../../ui/page.ts';
import type { ChampionshipRow, ResultRow, ResultScreenData } from './results-data.ts';
import { onPortrait } from '../drivers/portraits.ts';
import './results.css';

const COLUMNS = ['#', 'DRIVER', 'TIME', 'BEST LAP', 'TAKEDOWNS', 'REKT'];

let shown: ResultScreenData | null = null;

export function paintResults(data: ResultScreenData): void {
  if (!shown) {
    globalThis.ZNK_I18N?.aoTrocar(() => {
      if (shown) paintTexts(shown);
    });
  }
  shown = data;
  paintTexts(data);
  const paintFace = (): void => {
    const face = element<HTMLCanvasElement>('res-face');
    data.pintaRosto(face, data.order[0]!.car);
    // A portrait fills its card; here it fills a ring.
    face.removeAttribute('style');
  };
  paintFace();
  onPortrait(paintFace);
}

function paintTexts({ place, premio, order, pay, rpDepois, camp, pista, sub }: ResultScreenData): void {
  const [word, color] = place === 1 ? ['WINNER', '#39FF88'] : place <= 3 ? ['PODIUM', '#FFC53D'] : ['REKT', '#FF3B4E'];
  element('s-results').style.setProperty('--win', `${color}40`);
  const hero = element('res-title').parentElement!;
  hero.style.setProperty('--accent', color);
  hero.style.setProperty('--c', order[0]!.color);
  element('res-title').textContent = T(word);
  element('res-prize').textContent = premio && `+${premio} $MUZZO`;
  const took = place === 1 ? [] : [h('b', { class: 'ui-tint' }, order[0]!.name), ` ${T('TOOK IT')} · `];
  fill(element('res-driver'), took, `${pista} · ${sub}`);

  fill(
    element('res-table'),
    h('thead', null, h('tr', null, COLUMNS.map((label, i) => h('th', { class: i > 1 ? 'n' : '' }, T(label))))),
    h('tbody', { 'data-no-i18n': true }, order.map(tableRow)),
  );

  const line = (label: string, value: string, kind = ''): HTMLElement =>
    h('div', { class: `ui-row ${kind}` }, h('span', null, label), h('b', null, value));
  fill(
    element('res-pay'),
    pay.rows.map(([label, points]) => line(label(), points > 0 ? `+${fmt(points)} pts` : '—', points > 0 ? 'plus' : 'nil')),
    line(T('STAGE BONUS'), `x${pay.mult.toFixed(2)}`),
    line(T('RANK POINTS'), `+${fmt(pay.total)} pts`, 'tot'),
    line(T('TOTAL RANK'), `${fmt(rpDepois)} pts`),
  );
  fill(element('res-champ'), camp.map(championshipRow));
}

function tableRow({ me, name, color, foto, finished, time, best, take, wipe }: ResultRow, index: number): HTMLElement {
  const figure = (value: string | number): HTMLElement => h('td', { class: 'n' }, value);
  return h(
    'tr',
    { class: me ? 'me' : '' },
    h('td', null, index + 1),
    h('td', { class: 'ui-tint', style: { '--c': color } }, photo(foto), name),
    figure(finished ? fmtTime(time) : 'DNF'),
    figure(best ? fmtTime(best) : '—'),
    figure(take),
    figure(wipe),
  );
}

function championshipRow({ me, name, color, pts, car }: ChampionshipRow, index: number): HTMLElement {
  return h(
    'div',
    { class: `ui-row ${me ? 'me' : ''}` },
    h('span', null, `${index + 1}.`),
    me && 'fotoUrl' in car && photo(car.fotoUrl),
    h('span', { class: 'ui-tint', style: { '--c': color } }, name),
    h('b', null, `${pts} pts`),
  );
}

const photo = (address: string | undefined): HTMLElement | false => Boolean(address) && h('img', { class: 'foto', src: address, alt: '' });
