// The first three on their blocks, the others beside them.
import { assetUrl } from '../../render/images.ts';
import { h } from '../../ui/h.ts';
import type { ResultRow } from '../../race/results/solo-figures.ts';
import type { Racer } from '../../race/identity.ts';
import type { ResultScreenData } from '../results/face.ts';
import { art, line, type Line } from './icons.ts';
import { clock, enters, face, finishTime, panel, sparkles, you, type FacePainter } from './pieces.ts';

/** From left to right: the place, and when its block rises. */
const BLOCKS = [
  [2, 700],
  [1, 1050],
  [3, 450],
] as const;
/** Milliseconds until a picture that couldn't be had is asked for again. */
const PAUSE = 3000;
/** Places beside the blocks come in one by one, from the fourth on. */
const REST = { from: 4, to: 6, at: 1300, apart: 180 };

/** Who stands on a block, and what is written under the name. */
export interface OnBlock {
  car: Racer;
  name: string;
  color: string;
  me: boolean;
  figures: (readonly [icon: Line, text: string])[];
}

export const blockPicture = (place: number): string => assetUrl(`ui/podio-${place}.webp`);

export function podium(data: ResultScreenData): HTMLElement {
  const { order } = data;
  const rest = order.slice(REST.from - 1, REST.to);
  return panel(
    `gloss ra-podium ${rest.length > 0 ? 'full' : ''}`,
    350,
    'PODIUM',
    'trofeu',
    blocks(data, order.map((row) => ({ ...row, figures: [['tempo', finishTime(row)], ['flag', clock(row.best)]] }))),
    rest.length > 0 && h('ol', { class: 'ra-rest' }, rest.map((row, i) => beside(data, row, REST.from + i, REST.at + i * REST.apart))),
    beams(),
  );
}

export const beams = (): HTMLElement => h('div', { class: 'ra-beams' }, h('i'), h('i'));

export const blocks = (painter: FacePainter, order: readonly OnBlock[]): HTMLElement =>
  h(
    'div',
    { class: `blocks ${order.length < BLOCKS.length ? 'two' : ''}` },
    BLOCKS.map(([place, at]) => order[place - 1] && block(painter, order[place - 1]!, place, at)),
  );

function block(painter: FacePainter, row: OnBlock, place: number, at: number): HTMLElement {
  const first = place === 1;
  const { class: look, style } = enters(`ra-block p${place} ${row.me ? 'me' : ''}`, at, { '--c': row.color });
  return h(
    'div',
    { class: look, style },
    face(painter, row.car, first && art('crown', 'medal ra-float'), first && sparkles()),
    h('img', { src: blockPicture(place), alt: place, draggable: 'false', on: { error: askAgain, load: show } }),
    h('b', { class: 'ui-tint' }, h('span', null, row.name), row.me && you()),
    row.figures.map(([icon, text]) => h('span', null, line(icon), h('b', { class: 'ui-num' }, text))),
  );
}

const show = ({ target }: Event): void => (target as Element).classList.remove('missing');

/** On a dead line nothing broken is shown, and the picture comes when it can be had. */
function askAgain({ target }: Event): void {
  const image = target as HTMLImageElement;
  image.classList.add('missing');
  setTimeout(() => {
    if (image.isConnected) image.src = image.getAttribute('src')!;
  }, PAUSE);
}

const beside = (data: ResultScreenData, row: ResultRow, place: number, at: number): HTMLElement =>
  h(
    'li',
    enters(row.me ? 'me' : '', at, { '--c': row.color }),
    h('span', null, place),
    face(data, row.car),
    h('b', { class: 'ui-tint' }, row.name),
    h('span', { class: 'ui-num' }, finishTime(row)),
  );
