// Turning the car by finger, mouse, wheel, buttons and keys.
import { h } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { girado } from '../../../ui/page.ts';
import { T } from '../../../ui/translate.ts';
import { zoomBy, type Camera } from './camera.ts';

/** Radians a pixel, and the share of the last step that a fling begins with. */
const PER_PIXEL = 0.0085;
const FLING = 0.9;

interface Turning {
  camera(): Camera;
  /** The player turns the car now. */
  turned(): void;
  /** The player knows by now how it goes. */
  touched(): void;
  front(): void;
}

/** A drag on the stage turns the car, the wheel zooms, a double click shows the front. */
export function ligar(stage: HTMLElement, { camera, turned, touched, front }: Turning): void {
  let last: number | null = null;
  let step = 0;
  // A page turned by software has its width where the screen has its height.
  const along = (event: PointerEvent): number => (girado() ? event.clientY : event.clientX);
  stage.addEventListener('pointerdown', (event) => {
    if (event.button !== 0) return;
    last = along(event);
    step = 0;
    Object.assign(camera(), { vel: 0, held: true });
    stage.setPointerCapture(event.pointerId);
    touched();
  });
  stage.addEventListener('pointermove', (event) => {
    if (last === null) return;
    step = along(event) - last;
    last += step;
    camera().yawAlvo -= step * PER_PIXEL;
    turned();
  });
  const release = (): void => {
    if (last === null) return;
    last = null;
    Object.assign(camera(), { held: false, vel: -step * PER_PIXEL * FLING });
  };
  stage.addEventListener('pointerup', release);
  stage.addEventListener('pointercancel', release);
  stage.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      zoomBy(camera(), event.deltaY < 0 ? 1.08 : 0.926);
      touched();
    },
    { passive: false },
  );
  stage.addEventListener('dblclick', front);
}

const BUTTONS = [['frente', 'FRONT'], ['lado', 'SIDE'], ['trasa', 'REAR'], ['roda', 'WHEEL']] as const;

export interface CameraBar {
  element: HTMLElement;
  mark(camera: Camera, inside: boolean): void;
}

export function cameraBar(go: (preset: string) => void, sitDown: () => void, focus: () => void): CameraBar {
  const presets = BUTTONS.map(([preset, name]) => ({ preset, button: h('button', { on: { click: () => go(preset) } }, T(name)) }));
  const reset = h('button', { title: T('RESET VIEW'), 'aria-label': T('RESET VIEW'), on: { click: () => go('frente') } }, icon('reset'));
  const seat = h('button', { on: { click: sitDown } }, T('COCKPIT'));
  const alone = h('button', { title: 'F', on: { click: focus } }, T('FOCUS'));
  return {
    element: h('div', { class: 'cams', role: 'group', 'aria-label': T('CAMERA') }, presets.map(({ button }) => button), seat, reset, alone),
    mark({ cam, foco }, inside) {
      for (const { preset, button } of presets) button.setAttribute('aria-pressed', String(preset === cam && !inside));
      seat.setAttribute('aria-pressed', String(inside));
      alone.setAttribute('aria-pressed', String(foco));
    },
  };
}
