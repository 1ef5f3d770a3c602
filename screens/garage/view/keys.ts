// The garage's keys, while its screen is shown.
import { isShortcut, onKeys, watchKeys } from '../../../ui/keys.ts';
import { focus, trocaCat, turn, type Garage } from './actions.ts';
import { zoomBy } from './camera.ts';

/** Radians that a press turns the car by. */
const TURN = 0.22;

const KEYS: Record<string, ((garage: Garage) => void) | undefined> = {
  a: (garage) => turn(garage, -TURN),
  arrowleft: (garage) => turn(garage, -TURN),
  d: (garage) => turn(garage, TURN),
  arrowright: (garage) => turn(garage, TURN),
  w: ({ state }) => zoomBy(state.camera, 1.1),
  s: ({ state }) => zoomBy(state.camera, 0.9),
  q: (garage) => trocaCat(garage, -1),
  e: (garage) => trocaCat(garage, 1),
};

/** F also fills the screen, and whoever does that keeps the key: the garage only hears of it. */
let focusKey: (() => void) | null = null;
watchKeys({
  pressed(event) {
    if (event.code === 'KeyF' && !event.repeat && !isShortcut(event)) focusKey?.();
  },
});

/** Calling the answer ends it. */
export function listen(secao: HTMLElement, garage: Garage): () => void {
  const isShown = (): boolean => secao.classList.contains('on');
  const stop = onKeys('screen', (event) => {
    if (!isShown() || isShortcut(event)) return false;
    const key = event.key.toLowerCase();
    if (key === 'escape' && garage.state.camera.foco) focus(garage);
    else if (KEYS[key]) KEYS[key](garage);
    else return false;
    event.preventDefault();
    return true;
  });
  focusKey = () => {
    if (isShown()) focus(garage);
  };
  return () => {
    stop();
    focusKey = null;
  };
}
