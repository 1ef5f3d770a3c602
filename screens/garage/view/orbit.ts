// Turning the car by finger, mouse, wheel, buttons and keys.
import { h } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { girado } from '../../../ui/page.ts';
import { T } from '../../../ui/translate.ts';
import { drag, focus, go, outside, sitDown, touch, type Garage } from './actions.ts';
import { zoomBy } from './camera.ts';
import type { GarageViewState } from './state.ts';

/** Radians a pixel, and the share of the last step that a fling begins with. */
const PER_PIXEL = 0.0085;
const FLING = 0.9;

/** A drag on the stage turns the car, the wheel zooms, a double click shows the front. */
export function ligar(stage: HTMLElement, garage: Garage): void {
  let last: number | null = null;
  let step = 0;
  // A page turned by software has its width where the screen has its height.
  const along = (event: PointerEvent): number => (girado() ? event.clientY : event.clientX);
  stage.addEventListener('pointerdown', (event) => {
    if (event.button !== 0) return;
    last = along(event);
    step = 0;
    Object.assign(garage.state.camera, { vel: 0, held: true });
    stage.setPointerCapture(event.pointerId);
    touch(garage);
  });
  stage.addEventListener('pointermove', (event) => {
    if (last === null) return;
    step = along(event) - last;
    last += step;
    drag(garage, -step * PER_PIXEL);
  });
  const release = (): void => {
    if (last === null) return;
    last = null;
    Object.assign(garage.state.camera, { held: false, vel: -step * PER_PIXEL * FLING });
  };
  stage.addEventListener('pointerup', release);
  stage.addEventListener('pointercancel', release);
  stage.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      zoomBy(garage.state.camera, event.deltaY < 0 ? 1.08 : 0.926);
      touch(garage);
    },
    { passive: false },
  );
  stage.addEventListener('dblclick', () => go(garage, 'frente'));
}

const BUTTONS = [['frente', 'FRONT'], ['lado', 'SIDE'], ['trasa', 'REAR'], ['roda', 'WHEEL']] as const;

export interface CameraBar {
  element: HTMLElement;
  mark(state: GarageViewState): void;
}

export function cameraBar(garage: Garage): CameraBar {
  const view = (preset: string) => ({ click: () => outside(garage, () => go(garage, preset)) });
  const presets = BUTTONS.map(([preset, name]) => ({ preset, button: h('button', { on: view(preset) }, T(name)) }));
  const reset = h('button', { title: T('RESET VIEW'), 'aria-label': T('RESET VIEW'), on: view('frente') }, icon('reset'));
  const seat = h('button', { on: { click: () => sitDown(garage) } }, T('COCKPIT'));
  const alone = h('button', { title: 'F', on: { click: () => outside(garage, focus) } }, T('FOCUS'));
  return {
    element: h('div', { class: 'cams', role: 'group', 'aria-label': T('CAMERA') }, presets.map(({ button }) => button), seat, reset, alone),
    mark({ camera: { cam, foco }, ckOn }) {
      for (const { preset, button } of presets) button.setAttribute('aria-pressed', String(preset === cam && !ckOn));
      seat.setAttribute('aria-pressed', String(ckOn));
      alone.setAttribute('aria-pressed', String(foco));
    },
  };
}
