// The garage's layouts: plates around the car, plates in the panel, low as a phone on its side, upright.
import { girado } from '../../../ui/page.ts';
import { squeeze } from '../../fit.ts';
import { centroCirculo } from './car.ts';

interface Parts {
  element: HTMLElement;
  palco: HTMLElement;
  room: HTMLElement;
  build: HTMLElement;
}

/** Narrower than this there is no room beside the car. */
const ROOMY = 1120;

export function medir({ element, palco, room, build }: Parts): void {
  const [w, h] = [element.clientWidth, element.clientHeight];
  if (!w || !h) return;
  const retrato = h > 1.1 * w;
  const baixo = !retrato && h < 560;
  const layout = { retrato, baixo, estreito: !retrato && w < 1000, junto: retrato || baixo || w < ROOMY || girado() };
  for (const [name, on] of Object.entries(layout)) element.classList.toggle(name, on);
  squeeze(element, build, retrato ? [] : ['curto', 'curto2', 'curto3']);
  // The turntable stands in the middle of what the panel leaves free.
  room.style.objectPosition = `${centroCirculo(room, palco)?.left ?? 0}px 60%`;
}
