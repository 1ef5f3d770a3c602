// The choice of the cat. The driver sheet draws it where it is there; else these cards do.
import { audio } from '../../audio/audio.ts';
import { content } from '../../content/content.ts';
import { CAST, type DriverDef } from '../../content/drivers.ts';
import { clamp } from '../../maths/numbers.ts';
import { sim } from '../../sim/sim.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { element, girado, isTouch } from '../../ui/page.ts';
import { profile, save } from '../../race/profile.ts';
import { realWager, state } from '../../race/state.ts';
import { niveisDoPiloto } from '../../race/upgrades.ts';
import { lateView } from '../late-view.ts';
import { refill } from '../refill.ts';
import { drawPortrait, onPortrait } from './portraits.ts';
import { carOf, setTurntables } from './turntable.ts';
import '../screens.css';
import './driver-select.css';

/** What fills a stat's bar. */
const BEST = { topSpeed: 88, accel: 32, grip: 30, armor: 195 };

/** Set while a click on the way on is pressed again for the player who now owns the car. */
let _veicLiberado = false;

/**
 * Says no until setUpDriverSelect puts the answer of lateView here. While it says yes, buildGarage
 * draws nothing and a press on the way on is remembered.
 */
let coming = (): boolean => false;
/** The way on was pressed while the part that knows the player's cars was still coming. */
let early = false;

/** Races that count need a car of one's own. */
export function setUpDriverSelect(): void {
  // Whatever bears a driver's id has their colours.
  wear(...CAST.map(({ id, identity: { cp, cs, cg, cd } }) => `[data-id="${id}"] { --cp: ${cp}; --cs: ${cs}; --cg: ${cg}; --cd: ${cd}; }`));
  // Once the sheet's modules have loaded, the screen is built again, since buildGarage left it
  // undrawn while they were coming.
  coming = lateView('s-garage', loadSheet, () => {
    // Read before buildGarage, which sets early back to false; read after it, the press would be
    // lost.
    const pressed = early;
    buildGarage();
    // This click passes through the listener below once more, which now finds ZNK_VEICULOS set by
    // loadSheet.
    if (pressed) element('b-to-stage').click();
  });
  // Listens in the capture phase on the document, so it runs before the button's own handlers and
  // can keep the click from them.
  document.addEventListener(
    'click',
    (event) => {
      const wayOn = (event.target as Element).closest<HTMLElement>('#b-to-stage');
      // Clicks elsewhere, the repeated click from below, and races that need no car of one's own
      // go on untouched.
      if (!wayOn || _veicLiberado || !needsOwnCar()) return;
      // True only while the modules are loading. The click is then swallowed, and the callback
      // given to lateView presses again.
      early = coming();
      if (!globalThis.ZNK_VEICULOS && !early) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      // With the module there, exigir decides when to run the callback. While it is still coming,
      // nothing is asked here and only early keeps the press.
      globalThis.ZNK_VEICULOS?.exigir(state.driver, () => {
        _veicLiberado = true;
        try {
          // click() runs its listeners before it returns, so the flag is up for this one click and
          // the next press is checked afresh.
          wayOn.click();
        } finally {
          _veicLiberado = false;
        }
      });
    },
    true,
  );
}

/**
 * Both modules load side by side, and the globals are set only after both have arrived. If either
 * fails, neither is set and buildGarage falls back to the cards.
 */
async function loadSheet(): Promise<void> {
  const [{ zinko }, { veiculos }] = await Promise.all([import('./zinko.ts'), import('../garage/veiculos.ts')]);
  globalThis.ZNK_VEICULOS = veiculos;
  globalThis.ZNK_ZINKO = zinko;
}

/**
 * Decides both whether the way on is held back and what marcar is told.
 */
const needsOwnCar = (): boolean => state.arcade || state.apostaReal;

/** What the way on leads to. */
function nextLabel(): string {
  // Asked first, so a real wager leads to the tables even when arcade is set too.
  if (realWager()) return 'NEXT · PICK TABLE';
  return state.arcade ? 'NEXT · PICK CITY' : 'ENTER GARAGE';
}

/**
 * An unknown id gives the first driver, so callers need no check of their own, but the list must
 * not be empty.
 */
export const driverById = (id: string): DriverDef =>
  content.DRIVERS.find((driver) => driver.id === id) ?? content.DRIVERS[0]!;

/**
 * Draws the screen from the current state and may be called again at any time: after a choice, or
 * once the sheet has loaded. It tries the sheet first and the cards second.
 */
export function buildGarage(): void {
  const host = element('driver-grid');
  // Replaces only the button's first node, the label, and leaves whatever follows it in place. The
  // button must have a first node.
  element('b-to-stage').firstChild!.replaceWith(`${T(nextLabel())} `);
  // A press made before this build no longer counts; the callback in setUpDriverSelect takes its
  // copy beforehand.
  early = false;
  if (coming()) return;
  if (globalThis.ZNK_ZINKO) {
    try {
      setTurntables('s-garage', []);
      globalThis.ZNK_ZINKO.montar({
        host,
        S: sim,
        drivers: content.DRIVERS,
        // Passed as a function, so the sheet can ask for the present choice instead of keeping the
        // one from when it was mounted.
        atual: () => state.driver,
        niveis: niveisDoPiloto,
        escolher: chooseDriver,
      });
      globalThis.ZNK_VEICULOS?.marcar(needsOwnCar());
      return;
    } catch (error) {
      // A sheet that throws is logged, and the code goes on to the cards below.
      console.error('driver sheet', error);
    }
  }
  // Looks the canvases up when the portraits arrive, not now, so it also finds those of a later
  // rebuild. The id comes from the span that portrait() puts around each canvas.
  onPortrait(() => {
    for (const canvas of host.querySelectorAll<HTMLCanvasElement>('.face canvas')) {
      drawPortrait(canvas, driverById(canvas.parentElement!.dataset['id']!));
    }
  });
  element('s-garage').classList.remove('zvx');
  if (isTouch() || girado()) buildCards(host);
  else buildDesk(host);
}

/** The player's choice, kept for the next visit. */
export function chooseDriver(id: string): void {
  // Draws nothing itself: the cards call buildGarage afterwards, and the sheet gets this function
  // as escolher.
  audio.sfx.ui();
  state.driver = id;
  profile.driver = id;
  save();
}

/** One cat large, the others in a row below. */
function buildDesk(host: HTMLElement): void {
  const driver = driverById(state.driver);
  const canvas = h('canvas');
  const tile = (d: DriverDef): HTMLElement =>
    choice(d, 'tile', portrait(d), h('b', { class: 'ui-tint' }, d.name), h('small', null, carOf(d).klass));
  refill(
    host,
    h(
      'div',
      { class: 'pick', 'data-id': driver.id, style: { '--c': driver.color } },
      h(
        'section',
        { class: 'stage' },
        canvas,
        h('h2', { class: 'ui-name ui-tint' }, driver.name),
        h('p', null, carOf(driver).name, h('span', { class: 'ui-chip own full' }, carOf(driver).klass)),
      ),
      h('section', { class: 'ui-panel gloss sheet' }, portrait(driver), facts(driver)),
      h('div', { class: 'roster', role: 'radiogroup', 'aria-label': T('PICK YOUR ZINKO') }, content.DRIVERS.map(tile)),
    ),
  );
  // One turntable, for the large canvas just placed. The options are a function, so ZNK_UIK is
  // read at each call, with 1 when it is unset.
  setTurntables('s-garage', [
    { canvas, driver, phase: 0.6, options: () => ({ w: 900, h: 440, fit: true, k: globalThis.ZNK_UIK ?? 1, base: 0.78 }) },
  ]);
}

/** All cats side by side, for thumbs. */
function buildCards(host: HTMLElement): void {
  // Each canvas made here goes both into its card and into the turntable list, so the two must
  // come from the same array. The phases run 0, 1.05, 2.1 and so on, which keeps the cars from all
  // standing alike.
  const tables = content.DRIVERS.map((driver, index) => ({
    canvas: h('canvas'),
    driver,
    phase: index * 1.05,
    options: () => ({ w: 250, h: 150, fit: true, k: 1, carro: 0.72, base: 0.74, semNitidez: true }),
  }));
  const cards = tables.map(({ canvas, driver }) =>
    choice(
      driver,
      'card',
      h('div', { class: 'stage' }, canvas, portrait(driver), h('span', { class: 'ui-chip own full' }, carOf(driver).klass)),
      facts(driver),
    ),
  );
  refill(host, h('div', { class: 'strip', role: 'radiogroup', 'aria-label': T('PICK YOUR ZINKO') }, cards));
  setTurntables('s-garage', tables);
  // Once the screen is on.
  requestAnimationFrame(() => host.querySelector('.sel')?.scrollIntoView({ inline: 'center', block: 'nearest' }));
}

/**
 * Shared by the desk's tiles and the cards; kind is the class that tells them apart.
 */
function choice(driver: DriverDef, kind: string, ...inside: Node[]): HTMLButtonElement {
  const chosen = driver.id === state.driver;
  // The choice is stored first, because the rebuild reads state.driver to decide which button is
  // marked.
  const click = (): void => {
    chooseDriver(driver.id);
    buildGarage();
  };
  return h(
    'button',
    {
      class: `choice ${kind} ${chosen ? 'sel' : ''}`,
      role: 'radio',
      'aria-checked': String(chosen),
      'aria-label': driver.name,
      'data-id': driver.id,
      style: { '--c': driver.color },
      on: { click },
    },
    ...inside,
  );
}

function portrait(driver: DriverDef): HTMLElement {
  const canvas = h('canvas');
  drawPortrait(canvas, driver);
  return h('span', { class: 'face', 'data-id': driver.id }, canvas);
}

function facts(driver: DriverDef): HTMLElement {
  const car = carOf(driver);
  return h(
    'div',
    { class: 'facts' },
    h(
      'div',
      { class: 'who' },
      h('small', null, driver.tag),
      h('b', { class: 'ui-tint' }, driver.name),
      h('span', { class: 'ui-tint' }, car.name),
    ),
    statBar('SPD', car.topSpeed / BEST.topSpeed),
    statBar('ACC', car.accel / BEST.accel),
    statBar('GRIP', car.grip / BEST.grip),
    statBar('ARMR', car.armor / BEST.armor),
    h('p', { class: 'arm gun' }, h('b', null, 'GUN'), ' ', h('span', null, car.weaponName)),
    h('p', { class: 'arm drop' }, h('b', null, 'DROP'), ' ', h('span', null, car.dropName)),
    h('p', { class: 'bio' }, driver.bio),
  );
}

/** A label and a bar; the value is a share of the best. */
function statBar(label: string, value: number): HTMLElement {
  // Kept between 5% and 100%: a top speed of 66 against 88 gives 75%, a value of 0 still shows a
  // sliver, and a car above the best fills the bar.
  const width = `${Math.round(clamp(value, 0.05, 1) * 100)}%`;
  return h('div', { class: 'stat' }, h('b', null, label), h('span', { class: 'meter' }, h('i', { style: { width } })));
}
