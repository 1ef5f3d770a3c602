// Who leads, who is just ahead and just behind, and by how much.
import { orderOnShow } from '../../render/order-on-show.ts';
import { fill, h } from '../../ui/h.ts';
import type { PlayerCar } from '../identity.ts';
import { isTouch } from '../../ui/page.ts';
import { state } from '../state.ts';
import { gapTo, rowLimit, shownCars } from './running-order.ts';
import { hudCls, hudNo, hudNodes, hudTxt } from './writer.ts';

interface Row {
  line: HTMLElement;
  place: HTMLElement;
  name: HTMLElement;
  gap: HTMLElement;
}

let rows: Row[] = [];
/** Rows that fit; 0 until measured. */
let limit = 0;

export function setUpStandings(): void {
  addEventListener('resize', () => (limit = 0));
}

/** Each cell is written by itself: the gaps change all the time, the names hardly ever. */
export function drawStandings(): void {
  const { race, hero } = state;
  const box = hudNo('grid-pos');
  if (!race || !box) return;
  limit ||= rowLimit(isTouch(), innerHeight);
  const order = orderOnShow(race);
  const cars = shownCars<PlayerCar>(order, hero, limit);
  if (rows.length !== cars.length) {
    rows = cars.map(newRow);
    fill(box, rows.map((row) => row.line));
  }
  for (const [i, { line, place, name, gap }] of rows.entries()) {
    const car = cars[i]!;
    hudCls(line, `l${car === hero ? ' eu' : ''}${car.wiped > 0 ? ' fora' : ''}`);
    hudTxt(place, String(order.indexOf(car) + 1));
    hudNodes(name, `${car.fotoUrl ?? ''} ${car.name}`, () => [
      car.fotoUrl && h('img', { class: 'fv', src: car.fotoUrl, alt: '' }),
      car.name,
    ]);
    hudTxt(gap, gapTo(order[0]!, car, race.track.length));
  }
}

function newRow(): Row {
  const place = h('b');
  const name = h('span');
  const gap = h('i');
  return { line: h('div', { class: 'l' }, place, name, gap), place, name, gap };
}

/** The next race shows nothing of the one before. */
export function forgetStandings(): void {
  rows = [];
  hudNo('grid-pos')?.replaceChildren();
}
