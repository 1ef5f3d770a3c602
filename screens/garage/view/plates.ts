// The four parts that can be tuned: a plate each, tied to its place on the car.
import type { CarConfig } from '../../../sim/cars.ts';
import { tenths } from '../../../ui/format.ts';
import { fill, h } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { svg } from '../../../ui/svg.ts';
import { T } from '../../../ui/translate.ts';
import { wholeTokens } from '../../../wallet/amounts.ts';
import { choose, select, type Garage } from './actions.ts';
import { onCar, type Standing } from './car.ts';
import { CATEGORIAS, type GarageContext, type Key } from './context.ts';

const whole = (value: number): string => String(Math.round(value));

/** What a level of each part is felt in. */
const GANHOS: Record<Key, readonly { of(car: CarConfig): number; label: string; text(value: number): string }[]> = {
  engine: [
    { of: ({ topSpeed }) => topSpeed * 3.6, label: 'KM/H', text: whole },
    { of: ({ accel }) => accel, label: 'ACC', text: tenths },
  ],
  tires: [{ of: ({ grip }) => grip, label: 'GRIP', text: tenths }],
  armor: [{ of: ({ armor }) => armor, label: 'HP', text: whole }],
  nitro: [{ of: ({ boostTop }) => boostTop, label: 'BOOST', text: tenths }],
};

/** Where each part sits, in car lengths: ahead of the middle, beside it on the side that is seen, above the ground. */
const SPOTS: Record<Key, readonly [ahead: number, aside: number, up: number]> = {
  engine: [-0.16, 0, 0.2],
  tires: [0.26, 0.25, 0.08],
  armor: [0, 0.25, 0.1],
  nitro: [-0.42, 0.05, 0.16],
};

export interface Plates {
  element: HTMLElement;
  /** Lines from the plates to the car. */
  leads: SVGElement;
  paint(ctx: GarageContext, now: CarConfig): void;
  /** Lights one of them. */
  mark(selected: Key): void;
  /** Ties them to a car that stands there, on a surface whose corner lies at `left`, `top` of the view. */
  tie(standing: Standing | null, left: number, top: number): void;
}

export function plates(garage: Garage): Plates {
  const all = CATEGORIAS.map(({ id }) => ({ id, ...plate(id, garage), lead: lead() }));
  const leads = svg('svg', { class: 'leads', 'aria-hidden': 'true' }, ...all.map((one) => one.lead));
  return {
    element: h('div', { class: 'parts' }, all.map(({ element }) => element)),
    leads,
    paint: (ctx, now) => all.forEach((one) => one.paint(ctx, now)),
    mark(selected) {
      for (const { id, element, lead } of all) {
        element.classList.toggle('sel', id === selected);
        lead.classList.toggle('sel', id === selected);
      }
    },
    tie(standing, left, top) {
      leads.toggleAttribute('hidden', !standing);
      if (!standing) return;
      const [sin, cos] = [Math.sin((standing.heading * Math.PI) / 180), Math.cos((standing.heading * Math.PI) / 180)];
      for (const { id, element, lead } of all) {
        const onLeft = element.offsetLeft + element.offsetWidth / 2 < left + standing.x;
        // The side that is seen; of both sides the plate's own.
        const side = Math.abs(sin) > 0.1 ? Math.sign(sin) : onLeft ? -cos : cos;
        const [ahead, aside, up] = SPOTS[id];
        const spot = onCar(standing, ahead, side * aside, up);
        const [x, y] = [left + spot.x, top + spot.y];
        const edge = element.offsetLeft + (onLeft ? element.offsetWidth : 0);
        lead.firstElementChild!.setAttribute('d', `M${edge} ${element.offsetTop + element.offsetHeight / 2}L${x.toFixed(1)} ${y.toFixed(1)}`);
        lead.lastElementChild!.setAttribute('transform', `translate(${x.toFixed(1)} ${y.toFixed(1)})`);
      }
    },
  };
}

const lead = (): SVGElement => svg('g', null, svg('path', null), svg('circle', { r: 5 }));

function plate(id: Key, garage: Garage): { element: HTMLElement; paint(ctx: GarageContext, now: CarConfig): void } {
  const category = CATEGORIAS.find((one) => one.id === id)!;
  const { max } = garage.state.ctx.S.UPGRADE[id];
  const [name, sub, level, owned, gain, price] = [h('span'), h('p', { class: 'sub' }), h('p', { class: 'lv' }), h('p', { class: 'owned' }), h('p', { class: 'gain' }), h('p', { class: 'price' })];
  const nodes = Array.from({ length: max }, (_, i) =>
    h(
      'button',
      {
        on: {
          click(event) {
            event.stopPropagation();
            choose(garage, id, i + 1);
          },
        },
      },
      i + 1,
    ),
  );
  const row = h('div', { class: 'ui-nodes' }, nodes);
  const pointerenter = (): void => {
    garage.state.sel = id;
    garage.mark();
  };
  const element = h(
    'article',
    { class: `part ${id}`, on: { click: () => select(garage, id), pointerenter } },
    h('h3', null, icon(category.icon), name),
    level,
    sub,
    owned,
    row,
    h('div', { class: 'worth' }, gain, price),
  );
  return {
    element,
    paint({ S, C, base, meta, esc, pagos, loja, porNivel }, now) {
      const [chosen, paid] = [esc[id], pagos[id]];
      const reached = Math.max(chosen, paid);
      element.style.setProperty('--part', meta[id].color);
      row.style.setProperty('--reach', `${(Math.max(0, reached - 1) / (max - 1)) * 80}%`);
      name.textContent = T(category.nome);
      sub.textContent = T(category.sub);
      fill(level, `${T('LV')} `, h('b', null, chosen), ` / ${max}`);
      owned.textContent = paid > 0 ? `${T('PAID')} ${paid}` : T('STOCK');
      nodes.forEach((node, i) => {
        node.className = i < paid ? 'paid' : i < chosen ? 'on' : i === reached ? 'next' : '';
        node.setAttribute('aria-label', `${T(category.nome)} ${i + 1}`);
        node.setAttribute('aria-pressed', String(i < reached));
      });
      const tuned = S.applyUpgrades(base, { ...pagos, [id]: chosen });
      const gains = GANHOS[id].flatMap(({ of, label, text }) => (of(tuned) - of(now) > 0.0001 ? `+${text(of(tuned) - of(now))} ${T(label)}` : []));
      gain.classList.toggle('none', gains.length === 0);
      gain.textContent = gains.join('  ') || T('NO CHANGE');
      const one = loja ? porNivel : C.QUEIMA.porNivel;
      const open = Math.max(0, chosen - paid) * one;
      const amount = (value: number): string => (loja ? String(value) : wholeTokens(value));
      if (open > 0) fill(price, h('b', null, amount(open)), loja ? ` ${T('COINS')}` : ' $MUZZO');
      else price.textContent = `${amount(one)} / ${T('LV')}`;
    },
  };
}
