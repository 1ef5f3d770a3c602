// The driver sheet: who races. It shows and reports; what is chosen belongs to the game.
import type { DriverDef } from '../../../content/drivers.ts';
import type { UpgradeLevels } from '../../../sim/header.ts';
import type { Simulation } from '../../../sim/sim.ts';
import { semErro } from '../../../ui/attempt.ts';
import { fill, h } from '../../../ui/h.ts';
import { isShortcut, onKeys } from '../../../ui/keys.ts';
import { T } from '../../../ui/translate.ts';
import { wear } from '../../../ui/wear.ts';
import { tell } from '../../hook.ts';
import { ficha, habilidades } from '../figures.ts';
import { colours, identityOf } from '../identity.ts';
import { medir } from './fit.ts';
import { heroHTML } from './hero.ts';
import { panelHTML } from './panel.ts';
import { roster } from './roster.ts';
import { preloadScenes, scene } from './scene.ts';
import { wheel } from './wheel.ts';
import sheetStyles from './sheet.css' with { type: 'text' };
import sceneStyles from './scene.css' with { type: 'text' };
import layoutStyles from './layouts.css' with { type: 'text' };

wear(sheetStyles, sceneStyles, layoutStyles);

export interface DriverSelectOptions {
  /** Its content is replaced, its size counts. */
  host: HTMLElement;
  S: Simulation;
  drivers: readonly DriverDef[];
  atual(): string;
  /** Without it cars are shown as they come. */
  niveis?(id: string): UpgradeLevels;
  /** Only for the player's own choice. */
  escolher(id: string): void;
}

export interface SheetMount {
  fim(): void;
  selecionar(id: string, byUser: boolean): void;
}

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** One a page, with the driver that it shows. */
let corrente: (SheetMount & { host: HTMLElement; shows(): string }) | null = null;

export function montar({ host, S, drivers, atual, niveis, escolher }: DriverSelectOptions): SheetMount {
  const section = host.closest<HTMLElement>('.screen');
  // Whoever looks at the sheet already sees no entrance again, and keeps the keyboard where it was.
  const before = corrente?.host === host && section?.classList.contains('on') ? corrente.shows() : null;
  const onTile = host.contains(document.activeElement);
  corrente?.fim();
  section?.classList.add('zvx');

  const root = h('div', { class: 'zv', 'data-no-i18n': true });
  const back = scene(root);
  const count = h('b');
  const hero = h('section', { class: 'zv-hero' });
  const panel = h('section', { class: `zv-panel ${before === null ? 'new' : ''}`, 'aria-live': 'polite' });
  const canvas = h('canvas', { class: 'zv-wheel', 'aria-hidden': 'true' });
  const steering = wheel(canvas);
  const tiles = roster(drivers, S, (id) => selecionar(id, true));
  const head = h('p', { class: 'zv-head' }, h('span', null, T('PICK YOUR ZINKO')), h('span', { class: 'ui-num' }, count, ` / ${twoDigits(drivers.length)}`));
  fill(root, back.elements, head, hero, panel, canvas, tiles.element);
  fill(host, root);
  let current = '';

  const goOn = (): HTMLElement | null => document.getElementById('b-to-stage');

  const selecionar = (id: string, byUser: boolean): void => {
    if (id === current) {
      if (byUser) goOn()?.focus();
      return;
    }
    const first = current === '';
    const driver = drivers.find((one) => one.id === id) ?? drivers[0]!;
    current = driver.id;
    root.classList.toggle('still', first && before === current);
    tiles.mark(current);
    pintar(driver);
    back.show(current, S.CARS[driver.car]!.weaponName, first);
    steering.turn(driver.car, current);
    if (!byUser) return;
    semErro(() => escolher(id));
    tell(globalThis.ZNK_ZINKO_HOOKS, 'onCharacterSelect', id);
  };

  const pintar = (driver: DriverDef): void => {
    const place = drivers.indexOf(driver) + 1;
    const sheet = `ZKO-${String(place).padStart(3, '0')}`;
    const car = S.CARS[driver.car]!;
    Object.assign(root.dataset, { id: driver.id, fx: identityOf(driver.id).fx });
    for (const [name, value] of Object.entries({ ...colours(driver.id), '--focus': identityOf(driver.id).fx_foco })) {
      root.style.setProperty(name, String(value));
      section?.style.setProperty(name, String(value));
    }
    count.textContent = twoDigits(place);
    fill(hero, heroHTML(driver, car, sheet));
    fill(panel, panelHTML({ driver, car, sheet, axes: ficha(S, car, niveis?.(driver.id)), abilities: habilidades(S, car) }));
    measure();
  };

  const tecla = (event: KeyboardEvent): boolean => {
    if (!section?.classList.contains('on') || !root.isConnected || isShortcut(event)) return false;
    const { key } = event;
    const at = drivers.findIndex(({ id }) => id === current);
    const step = STEPS[key];
    const wanted =
      step !== undefined ? drivers.at((at + step) % drivers.length) : key === 'Home' ? drivers[0] : key === 'End' ? drivers.at(-1) : drivers[Number(key) - 1];
    // Enter and Escape are the same on every screen.
    if (!wanted) return false;
    event.preventDefault();
    const follow = tiles.element.contains(document.activeElement);
    selecionar(wanted.id, true);
    if (follow && document.activeElement !== goOn()) tiles.focus(wanted.id);
    return true;
  };

  const onClick = ({ target }: Event): void => {
    if (!(target instanceof Element)) return;
    if (target.closest('#b-to-stage')) tell(globalThis.ZNK_ZINKO_HOOKS, 'onCharacterConfirm', current);
    if (target.closest('[data-back]')) tell(globalThis.ZNK_ZINKO_HOOKS, 'onCharacterBack');
  };

  const measure = (): void => {
    medir({ host, section, root, panel, head });
    tiles.reveal(current);
  };
  const observer = globalThis.ResizeObserver && new ResizeObserver(measure);
  observer?.observe(host);
  addEventListener('resize', measure);
  section?.addEventListener('click', onClick, true);
  const stopKeys = onKeys('screen', tecla);

  corrente = {
    host,
    shows: () => current,
    selecionar,
    fim() {
      observer?.disconnect();
      removeEventListener('resize', measure);
      section?.removeEventListener('click', onClick, true);
      stopKeys();
      back.stop();
      steering.stop();
    },
  };
  selecionar(atual(), false);
  if (onTile) tiles.focus(current);
  preloadScenes([current, ...drivers.map(({ id }) => id)]);
  requestAnimationFrame(measure);
  void document.fonts?.ready.then(measure);
  return corrente;
}

const twoDigits = (n: number): string => String(n).padStart(2, '0');
