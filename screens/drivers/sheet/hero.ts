// The driver's name over the garage, and the car under it.
import type { DriverDef } from '../../../content/drivers.ts';
import type { CarConfig } from '../../../sim/cars.ts';
import { h, type Child } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { T } from '../../../ui/translate.ts';
import { identityOf } from '../identity.ts';

export function heroHTML({ id, name, crown }: DriverDef, car: CarConfig, sheet: string): Child[] {
  // A driver without an identity gets that of the first in the cast, so nickname and motto are
  // there in any case.
  const { apelido, lema } = identityOf(id);
  // Translates the label but not the value, which is why the class goes through T before it is
  // passed in, while the numbers go in as they are.
  const chip = (label: string, value: string | number): HTMLElement => h('span', { class: 'ui-chip' }, T(label), ' ', h('b', null, value));
  return [
    h('p', { class: 'id' }, h('b', null, sheet), ' ', T(apelido), crown && icon('coroa')),
    h('h2', { 'data-name': name }, name),
    h('p', { class: 'lema' }, T(lema)),
    h(
      'div',
      { class: 'car' },
      h('b', null, car.name),
      h('div', { class: 'chips' }, chip('CLASS', T(car.klass)), chip('ARMOR', Math.round(car.armor)), chip('AMMO', car.ammoMax), chip('MINES', car.dropMax)),
      h('span', { class: 'ui-chip own full' }, icon('cheque'), T('DRIVER SELECTED')),
    ),
  ];
}
