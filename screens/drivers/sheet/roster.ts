// The six drivers in a row, one of them chosen.
import type { DriverDef } from '../../../content/drivers.ts';
import type { Simulation } from '../../../sim/sim.ts';
import { h } from '../../../ui/h.ts';
import { T } from '../../../ui/translate.ts';
import { tell } from '../../hook.ts';
import { plainPortrait } from '../portraits.ts';

export interface Roster {
  element: HTMLElement;
  /** Only the chosen one can be reached by Tab. */
  mark(id: string): void;
  /** Upright phones have a strip to push along: brings a driver into sight. */
  reveal(id: string): void;
  /** Puts the keyboard on a driver. */
  focus(id: string): void;
}

export function roster(drivers: readonly DriverDef[], S: Simulation, choose: (id: string) => void): Roster {
  const tiles = new Map(drivers.map((driver) => [driver.id, tile(driver, S.CARS[driver.car]!.klass, choose)]));
  const element = h('div', { class: 'zv-roster', role: 'radiogroup', 'aria-label': T('PICK YOUR ZINKO') }, [...tiles.values()]);
  return {
    element,
    mark(id) {
      for (const [driver, button] of tiles) {
        const chosen = driver === id;
        button.classList.toggle('sel', chosen);
        button.setAttribute('aria-checked', String(chosen));
        button.tabIndex = chosen ? 0 : -1;
      }
    },
    reveal(id) {
      const button = tiles.get(id);
      if (button) element.scrollLeft = button.offsetLeft + (button.offsetWidth - element.clientWidth) / 2;
    },
    focus: (id) => tiles.get(id)?.focus({ preventScroll: true }),
  };
}

function tile({ id, name, tag }: DriverDef, klass: string, choose: (id: string) => void): HTMLButtonElement {
  const hover = (): void => tell(globalThis.ZNK_ZINKO_HOOKS, 'onCharacterHover', id);
  return h(
    'button',
    {
      class: 'zv-t', role: 'radio', 'data-id': id, title: `${name} · ${T(tag)}`,
      on: { click: () => choose(id), pointerenter: hover, focus: hover },
    },
    h('span', { class: 't-img' }, plainPortrait(id)),
    h('b', null, name),
    h('small', null, T(klass)),
  );
}
