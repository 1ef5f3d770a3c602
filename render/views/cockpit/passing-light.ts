// Shadows of trees by day, and light of lamps by night, that run over the dashboard towards the driver.

import type { Vehicle } from '../../../sim/vehicle.ts';
import { lightOf } from '../../effects/light.ts';
import { drawsInSoftware } from '../../software.ts';
import { withState, type Context } from '../../view.ts';
import { cam } from '../eye/camera.ts';
import { dice } from '../eye/road/wear.ts';

/** Metres of road with at most one of them, the share that has one, and metres in which it passes. */
const CELL = 13;
const SHARE = 0.6;
const PASSES = 5;
/** Strength of a lamp's light, and of a shadow against the sun's own shadows. */
const LAMP = 0.13;
const SHADE = 1.2;

/** Over the cabin from its row `top` on: above it one looks out. */
export function passingLight(g: Context, W: number, H: number, top: number, { s }: Vehicle): void {
  const clima = cam.R?.cena?.clima;
  const strength = clima?.noite ? LAMP : (clima?.sombra ?? 0) * SHADE;
  const cell = Math.floor(s / CELL);
  const t = (s - cell * CELL - dice(cell, 11) * (CELL - PASSES)) / PASSES;
  if (strength < 0.02 || t <= 0 || t >= 1 || dice(cell, 12) > SHARE) return;
  const light = clima?.noite
    ? lightOf('lamp passing', [[0, 'rgba(255,222,170,1)'], [1, 'rgba(255,222,170,0)']])
    : lightOf('shadow passing', [[0, 'rgba(0,0,0,1)'], [0.5, 'rgba(0,0,0,.8)'], [1, 'rgba(0,0,0,0)']]);
  const deep = H - top;
  const high = deep * (0.25 + 0.5 * t);
  withState(g, () => {
    g.beginPath();
    g.rect(0, Math.ceil(top), W, Math.ceil(deep));
    g.clip();
    g.globalAlpha *= strength * Math.sin(Math.PI * t);
    if (clima?.noite) g.globalCompositeOperation = 'lighter';
    // It comes from one side or the other.
    g.transform(1, (dice(cell, 13) - 0.5) * 0.5, 0, 1, 0, 0);
    // It is so faint and soft that nobody sees pixels, and without a graphics card they are much faster.
    g.imageSmoothingEnabled = !drawsInSoftware();
    g.drawImage(light, -0.6 * W, top + deep * t ** 1.6 - high / 2, 2.2 * W, high);
  });
}
