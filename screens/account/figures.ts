// What a player has raced and won.
import type { AccountProfile } from '../../protocol/profile.ts';
import { count } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';

type Tile = [value: string, label: string, look?: 'gold' | 'red'];

export function figures({ stats, arcade }: AccountProfile): Child {
  const rate = stats.corridas > 0 ? `${Math.round((100 * stats.vitorias) / stats.corridas)}%` : '—';
  return [
    block('$MUZZO RACES', points(stats.pontos), 'six', [
      [count(stats.corridas), 'RACES'],
      [count(stats.vitorias), 'WINS', 'gold'],
      [count(stats.podios), 'PODIUMS'],
      [rate, 'WIN RATE'],
      [wholeTokens(stats.premioRaw), '$MUZZO WON', 'gold'],
      [wholeTokens(stats.queimadoRaw), '$MUZZO BURNED', 'red'],
    ]),
    block('ARCADE', [arcade.pos > 0 && `#${arcade.pos} · `, points(arcade.pontos)], 'four', [
      [count(arcade.pontos), 'PTS', 'gold'],
      [count(arcade.vitorias), 'WINS', 'gold'],
      [count(arcade.podios), 'PODIUMS'],
      [count(arcade.corridas), 'RACES'],
    ]),
  ];
}

const points = (amount: number): Child => [h('b', null, count(amount)), ` ${T('PTS')}`];

const block = (title: string, aside: Child, columns: string, tiles: Tile[]): HTMLElement =>
  h(
    'section',
    null,
    h('h3', { class: 'ui-head' }, T(title), h('span', null, aside)),
    h('div', { class: `tiles ${columns}` }, tiles.map(([value, label, look = '']) => h('div', { class: look }, h('b', { class: 'ui-num' }, value), h('span', null, T(label))))),
  );
