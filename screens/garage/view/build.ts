// The build in figures: now, as chosen, and as the car came; what it costs, and on what terms.
import { AXES } from '../../drivers/figures.ts';
import { h, fill } from '../../../ui/h.ts';
import { icon, type IconName } from '../../../ui/icon.ts';
import { T } from '../../../ui/translate.ts';
import { wholeTokens } from '../../../wallet/amounts.ts';
import type { CarConfig } from '../../../sim/cars.ts';
import { preview, type Garage } from './actions.ts';
import { CATEGORIAS, NOT_RANKED, SCOPE, type GarageContext } from './context.ts';

/** In the order of `AXES`. */
const ESTATS = ['TOP SPEED', 'ACCELERATION', 'Grip', 'ARMOR', 'NITRO'];
/** What is no difference. */
const SAME = 0.0001;
/** Milliseconds left from which the countdown warns. */
const ENDING = 3_600_000;

/** The car as it came, as it is now, as chosen, and with everything. */
type Cars = Record<'base' | 'now' | 'wanted' | 'full', CarConfig>;

export function carsOf({ S, base, pagos, esc }: GarageContext): Cars {
  const full = Object.fromEntries(CATEGORIAS.map(({ id }) => [id, S.UPGRADE[id].max]));
  return { base, now: S.applyUpgrades(base, pagos), wanted: S.applyUpgrades(base, esc), full: S.applyUpgrades(base, full) };
}

export interface Build {
  element: HTMLElement;
  paint(ctx: GarageContext, cars: Cars, preview: boolean): void;
  /** Once a second. */
  atualizaRelogio(ctx: GarageContext): void;
}

export function buildPanel(garage: Garage): Build {
  const title = h('h2', { class: 'ui-head' });
  const mode = (on: boolean): HTMLElement => h('button', { on: { click: () => preview(garage, on) } });
  const [current, chosen] = [mode(false), mode(true)];
  const stats = AXES.map((axis, i) => statRow(axis, ESTATS[i]!));
  const seals = h('p', { class: 'seals' });
  const burn = h('div', { class: 'burn' });
  const element = h(
    'section',
    { class: 'ui-panel gloss build' },
    h('header', null, title, h('div', { class: 'ui-pick' }, current, chosen)),
    h('div', { class: 'stats' }, stats.map((row) => row.element)),
    seals,
    burn,
  );
  const atualizaRelogio = (ctx: GarageContext): void => {
    const clock = seals.querySelector('.clock');
    if (!clock || ctx.loja) return;
    const left = ctx.resta();
    clock.className = `clock ui-chip ${left > 0 ? (left < ENDING ? 'harm ending' : 'go') : ''}`;
    clock.lastChild!.textContent = [T('24H BUILD'), left > 0 && ctx.relogio(left)].filter(Boolean).join(' · ');
  };
  return {
    element,
    atualizaRelogio,
    paint(ctx, cars, on) {
      title.textContent = T('CURRENT BUILD');
      current.textContent = T('CURRENT');
      chosen.textContent = T('PREVIEW');
      current.setAttribute('aria-pressed', String(!on));
      chosen.setAttribute('aria-pressed', String(on));
      for (const row of stats) row.paint(cars, on);
      fill(seals, sealsOf(ctx));
      atualizaRelogio(ctx);
      fill(burn, ctx.loja ? purse(ctx) : burned(ctx));
    },
  };
}

function statRow({ field, un, times, text }: (typeof AXES)[number], label: string): { element: HTMLElement; paint(cars: Cars, preview: boolean): void } {
  const [name, value, from] = [h('span', { class: 'name' }), h('p'), h('small', { class: 'from' })];
  const [solid, more, mark] = [h('i'), h('i', { class: 'gain' }), h('s')];
  return {
    element: h('div', { class: 'line' }, name, value, h('div', { class: 'meter' }, solid, more, mark), from),
    paint({ base, now, wanted, full }, preview) {
      const share = (car: CarConfig): number => (100 * car[field]) / full[field];
      const added = preview ? (wanted[field] - now[field]) * times : 0;
      name.textContent = T(label).toUpperCase();
      from.textContent = `${T('BASE')} ${text(base[field] * times)}`;
      fill(
        value,
        added > SAME && h('span', { class: 'was' }, h('b', { class: 'ui-num' }, text(now[field] * times)), ' → '),
        h('b', { class: 'ui-num' }, text((added > SAME ? wanted : now)[field] * times)),
        un && [' ', h('small', null, un)],
        added > SAME && [' ', h('em', null, `+${text(added)}`)],
      );
      solid.style.width = `${share(now)}%`;
      more.style.left = `${share(now)}%`;
      more.style.width = added > SAME ? `${share(wanted) - share(now)}%` : '0';
      mark.style.left = `${share(base)}%`;
    },
  };
}

const seal = (name: IconName, text: string, tip: string, kind = ''): HTMLElement =>
  h('span', { class: `ui-chip ${kind}`, title: T(tip) }, icon(name), h('span', null, text));

function sealsOf({ loja }: GarageContext): HTMLElement[] {
  const own = (tip: string): HTMLElement => seal('carro', T('THIS VEHICLE ONLY'), tip);
  if (loja) return [seal('relogio', T('PERMANENT'), 'Upgrades are permanent.'), own('This car only.')];
  return [
    seal('relogio', '', 'The upgrade lasts 24 hours, then resets and you burn again.', 'clock'),
    own('This car only. Another driver is another 5,000.'),
    seal('fogo', T('PRACTICE + TABLES'), SCOPE),
  ];
}

const purse = ({ moedas }: GarageContext): HTMLElement[] =>
  box('MUZZO COINS', 'Coins you collect on the track in races. Spend them on upgrades.', 'YOUR BALANCE · IN-GAME ONLY', String(moedas()), 'COINS');

const burned = ({ custoAberto, ranked }: GarageContext): HTMLElement[] =>
  box(
    '$MUZZO BURN',
    '$MUZZO used for upgrades is permanently burned and removed from total supply.',
    ranked ? NOT_RANKED : 'DESTROYED PERMANENTLY · NOBODY RECEIVES IT',
    wholeTokens(custoAberto()),
    '$MUZZO',
  );

/** An amount, and a mark that says more while the pointer or the keyboard is on it. */
function box(title: string, tip: string, terms: string, amount: string, unit: string): HTMLElement[] {
  const says = T(tip);
  return [
    h('h3', null, T(title), ' ', h('span', { class: 'info', tabindex: 0, role: 'note', 'aria-label': says, 'data-tip': says }, icon('info'))),
    h('p', { class: 'ui-sum' }, h('b', { class: 'ui-num' }, amount), ` ${T(unit)}`),
    h('p', { class: 'ui-label' }, T(terms)),
  ];
}
