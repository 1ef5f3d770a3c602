// A finished build is celebrated: the car shows the part, and a banner says what it is good for now.
import { fill, h } from '../../../ui/h.ts';
import { T } from '../../../ui/translate.ts';
import { tell } from '../../hook.ts';
import { go, type Garage } from './actions.ts';
import type { CATEGORIAS, Key } from './context.ts';

/** Milliseconds. */
const CELEBRATED = 2200;
const SUCESSO: Record<Key, string> = {
  engine: 'ENGINE CALIBRATION COMPLETE',
  tires: 'GRIP CALIBRATION COMPLETE',
  armor: 'CHASSIS REINFORCEMENT COMPLETE',
  nitro: 'BOOST SYSTEM CALIBRATED',
};

export interface Banner {
  element: HTMLElement;
  /** The parts that are better now, if any are. */
  concluir(done: typeof CATEGORIAS): void;
  stop(): void;
}

export function buildBanner(garage: Garage): Banner {
  const element = h('div', { class: 'banner', role: 'status' });
  let timer = 0;
  const ended = (): void => {
    fill(element);
    garage.state.cala = false;
    go(garage, 'frente');
  };
  return {
    element,
    concluir(done) {
      const [first] = done;
      if (!first) return;
      tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradeComplete', done.map(({ id }) => id));
      const more = done.length > 1 ? ` +${done.length - 1}` : '';
      fill(element, h('div', null, h('b', null, T(SUCESSO[first.id])), h('span', null, T(first.sub) + more)));
      Object.assign(garage.state, { sel: first.id, cala: true });
      go(garage, first.cam);
      clearTimeout(timer);
      timer = window.setTimeout(ended, CELEBRATED);
    },
    stop: () => clearTimeout(timer),
  };
}
