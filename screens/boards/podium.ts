// The three best of a board on their blocks.
import { assetUrl } from '../../render/images.ts';
import { h, type Child } from '../../ui/h.ts';
import { svg } from '../../ui/svg.ts';
import { T } from '../../ui/translate.ts';
import { crown, face, named } from './pieces.ts';

export interface OnPodium {
  nick?: string | null;
  pais?: string | null;
  foto?: string | null;
  wallet?: string | null;
}

interface Podium<Row> {
  /** Nothing is known yet. */
  carrega?: boolean;
  /** Under the name of whoever stands there. */
  pts?(row: Row): Child;
  /** Under each block, whoever stands on it. */
  pr(index: number): Child;
}

/** From left to right, by index. */
const ORDER = [1, 0, 2];

export function podium<Row extends OnPodium>(rows: readonly Row[], { carrega, pts, pr }: Podium<Row>): HTMLElement {
  return h('section', { class: `podium ${carrega ? 'carrega' : ''}`, 'aria-label': T('PODIUM') }, ORDER.map((index) => {
    const row = rows[index];
    const place = index + 1;
    const block = [
      h('img', { class: 'step', src: assetUrl(`ui/podio-${place}.webp`), alt: place, draggable: 'false' }),
      h('small', null, pr(index)),
    ];
    if (!row) {
      const words = !carrega && [h('b', null, T('OPEN SPOT')), h('span', { class: 'pts' }, T('waiting for a challenger'))];
      return h('div', { class: `p${place} vacant` }, nobody(), words, block);
    }
    // Some boards show a wallet's ends only.
    const whole = row.wallet && !row.wallet.includes('…');
    return h(
      whole ? 'button' : 'div',
      { class: `p${place}`, 'data-ver': whole ? row.wallet : null },
      crown(place) || (place === 1 && drawnCrown()),
      face(row),
      h('span', { class: 'nome' }, named(row)),
      h('span', { class: 'pts' }, pts?.(row)),
      block,
    );
  }));
}

/** A cat that has yet to come. */
const nobody = (): HTMLElement =>
  h('span', { class: 'ui-face' }, svg('svg', { viewBox: '0 0 48 48', 'aria-hidden': 'true' }, svg('path', { d: 'M24 13a9 9 0 0 0-9 9c0 6 4 10 9 10s9-4 9-10a9 9 0 0 0-9-9ZM8 48c0-9 7-13 16-13s16 4 16 13Z' })));

/** For the winner, where the painted ones are missing. */
const drawnCrown = (): SVGElement =>
  svg(
    'svg',
    { class: 'crown', viewBox: '0 0 60 44' },
    svg('path', { fill: '#ffc53d', d: 'M4 8l14 14L30 3l12 19L56 8l-6 26H10Z' }),
    svg('path', { fill: '#d5aa50', d: 'M10 34h40v7H10Z' }),
    svg('circle', { fill: '#ff3b4e', cx: 30, cy: 30, r: 4 }),
    svg('circle', { fill: '#7a5a1c', cx: 18, cy: 37, r: 2 }),
    svg('circle', { fill: '#7a5a1c', cx: 42, cy: 37, r: 2 }),
  );
