// The weather over the finished world, and under whatever of the car lies before the camera.

import type { Scenery } from '../../../scenery.ts';
import { withState, type Context } from '../../../view.ts';
import { cam, horizonRow } from '../camera.ts';

/** Whether snow lies on the land. */
export const snows = (): boolean => Boolean(cam.R?.cena?.clima?.neve);
export const SNOW = '#cfd6de';

/** It doesn't shake with the world. A fault in it costs no more than the rest of it. */
export function tempo(g: Context, W: number, H: number, cena: Scenery | null, dt: number): void {
  const clima = cena?.clima;
  if (!clima) return;
  const step = dt || 0.016;
  try {
    withState(g, () => {
      g.resetTransform();
      if (clima.tom) {
        g.fillStyle = `rgba(${clima.tom.join()})`;
        g.fillRect(0, 0, W, H);
      }
      if (clima.chuva > 0) cena.chover(g, step, horizonRow());
      if (clima.neve) cena.nevar(g, step);
      if (clima.raios) cena.trovejar(g, step);
    });
  } catch {
    // The race goes on in better weather.
  }
}
