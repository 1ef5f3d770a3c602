// The technical panel: what the driver's car really does, its engine, its weapons, and who drives it.
import { MOTORES } from '../../../content/cars/engines.ts';
import type { DriverDef } from '../../../content/drivers.ts';
import type { CarConfig } from '../../../sim/cars.ts';
import { h, type Child } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { T } from '../../../ui/translate.ts';
import type { AbilityInfo, StatAxis } from '../figures.ts';
import { identityOf } from '../identity.ts';
import { radarSVG } from './radar.ts';

/** Bars for the first axes; the radar has them all. */
const BARS = 4;

export interface PanelData {
  driver: DriverDef;
  car: CarConfig;
  /** ZKO-001 and so on. */
  sheet: string;
  /**
   * The order counts: the first four become bars, and the radar places all of them around its ring
   * in this order.
   */
  axes: readonly StatAxis[];
  abilities: readonly AbilityInfo[];
}

/**
 * Returns the sections as a list without a wrapper, for the caller to place. Texts pass through T
 * here, except the ability descriptions, which habilidades has already translated.
 */
export function panelHTML({ driver, car, sheet, axes, abilities }: PanelData): Child[] {
  return [
    facts('ident', [['ID', sheet], [T('CLASS'), T(car.klass)], [T('TEAM'), 'ZERO'], [T('STATUS'), h('span', { class: 'on' }, T('ACTIVE'))]]),
    section(
      'specs',
      T('SPECS'),
      h('div', { class: 'zv-specs' }, h('div', null, axes.slice(0, BARS).map(barraHTML)), radarSVG(axes)),
      h('div', { class: 'zv-key' }, ['UPGRADED', 'STOCK', 'MAX'].map((name) => h('span', { class: name.toLowerCase() }, T(name)))),
      h('p', { class: 'note' }, T('Same chassis for all. Upgrades and skill decide.')),
    ),
    engine(car),
    section('more', T('ABILITIES'), abilities.map(skill)),
    section('more traits', T('TRAITS'), h('div', { class: 'zv-traits' }, identityOf(driver.id).traits.map((trait) => h('span', { class: 'ui-chip own' }, T(trait))))),
    section(
      'more',
      T('PROFILE'),
      h('q', null, T(driver.bio)),
      h('p', { class: 'fine ui-label' }, `${T('TEAM')} ZERO · ${T('SEASON')} 8 · ${T('CLASS')} ${T(car.klass)}`),
    ),
  ];
}

const section = (kind: string, title: string, ...inside: Child[]): HTMLElement => h('section', { class: kind }, h('h3', null, title), inside);

/**
 * Values may be elements as well as text, as the status row shows. Labels are written as they
 * come, so callers translate them.
 */
const facts = (kind: string, rows: readonly (readonly [label: string, value: Child])[]): HTMLElement =>
  h('dl', { class: kind }, rows.map(([label, value]) => h('div', null, h('dt', null, label), h('dd', null, value))));

function engine({ id }: CarConfig): Child {
  // Looked up by the car's id, not the driver's. A car without an entry gives null instead of a
  // section.
  const sheet = MOTORES[id];
  if (!sheet) return null;
  const { name, layout, displacement, aspiration, power, torque, redline, sound } = sheet;
  // The keys serve as labels and as translation keys, and their order is the order of the rows.
  const rows = Object.entries({ LAYOUT: layout, DISPLACEMENT: displacement, ASPIRATION: aspiration, POWER: power, TORQUE: torque, REDLINE: redline });
  return section(
    'motor',
    `${T('ENGINE')} · ${name}`,
    facts('engine', rows.map(([label, value]) => [T(label), T(value)])),
    h('p', { class: 'som' }, h('b', null, T('SOUND')), ' ', T(sound)),
  );
}

/** Stock in the driver's colour, what upgrades add in white. */
function barraHTML({ curto, base, cur, max, txt, un, txtMax }: StatAxis): HTMLElement {
  // Shares are measured against the fully upgraded value and stop at 100, so a bar cannot leave
  // its track.
  const share = (value: number): number => Math.min(1, value / max) * 100;
  const stock = share(base);
  // With base 60, cur 70 and max 80, stock fills 75% and the added part starts there and is 12.5%
  // wide. A current value below stock adds nothing.
  const added = Math.max(0, share(cur) - stock);
  const percent = (value: number): string => `${value.toFixed(1)}%`;
  // An axis without a unit, such as grip, shows its maximum after the value instead.
  return h(
    'div',
    { class: 'zv-stat' },
    h('span', null, T(curto)),
    h('i', null, h('i', { style: { width: percent(stock) } }), h('i', { class: 'added', style: { left: percent(stock), width: percent(added) } })),
    h('b', null, txt, ' ', h('small', null, un || `/ ${txtMax}`)),
  );
}

/**
 * The name and the description are written as they come; slot, type and the label of the load are
 * translated here.
 */
function skill({ slot, nome, ico, tipo, cd, carga, cargaRot, desc }: AbilityInfo): HTMLElement {
  return h(
    'div',
    { class: 'zv-skill' },
    icon(ico),
    h('div', { class: 'top' }, h('strong', null, nome), h('small', null, T(slot))),
    h('p', { class: 'desc' }, desc),
    h('small', { class: 'load' }, `${T(tipo)} · ${T('COOLDOWN')} `, h('b', null, cd), ` · ${T(cargaRot)} `, h('b', null, carga)),
  );
}
