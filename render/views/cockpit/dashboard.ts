// Makes the painted dashboard live.

import { byArt } from '../../../content/cars/cars.ts';
import type { GaugeStyle } from '../../../content/cars/car.ts';
import type { Race } from '../../../sim/race.ts';
import { disc } from '../../shapes.ts';
import { densityOf, type Context } from '../../view.ts';
import { cam } from '../eye/camera.ts';
import type { InteriorCar } from '../interior/car.ts';
import { CABINS, type Box, type Placing } from './cabins.ts';
import { aparelhoFT } from './dials/console-unit.ts';
import { quadroWhale } from './dials/digital-frame.ts';
import { faceMostrador, ponteiro } from './dials/gauge.ts';
import { DIGITS } from './dials/lettering.ts';
import { telaInstrumentos } from './dials/own-screen.ts';
import type { GaugeKind } from './dials/scales.ts';
import { leituras } from './readings.ts';
import type { GaugeReadings } from './state.ts';

/**
 * Looked up with the same key as the cabins; a car that lacks either entry keeps its painted
 * dashboard as it is.
 */
const STYLES = byArt((car) => car.dials);

/** Pixels: smaller gauges and screens are left out, smaller rev counters have no gear. */
const LEAST = { gauge: 5, screen: 30, gear: 30 };
/** Live faces reach a little over the painted ones. */
const OVER = { bare: 1.03, ringed: 1.04 };

export function painelCarro(g: Context, key: string, at: Placing, hero: InteriorCar, race: Race | null): void {
  const cabin = CABINS[key];
  const S = STYLES[key];
  if (!cabin || !S) return;
  const P = leituras(hero, race, key);
  for (const [tipo, x, y, radius] of cabin.g) {
    // From pixels of the picture to pixels of the screen: a ringed gauge of radius 60 at k = 0.5
    // gets 31.2, just enough for a rev counter to show its gear.
    const r = radius * at.k * (S.semAro ? OVER.bare : OVER.ringed);
    if (r >= LEAST.gauge) paintGauge(g, key, tipo, at.x + x * at.k, at.y + y * at.k, r, S, P);
  }
  const screen = ([x0, y0, x1, y1]: Box, paint: (x: number, y: number, w: number, h: number) => void): void => {
    // Width alone decides whether a screen is worth painting. The digital frame below skips this
    // test and gets the placing itself, since it has several boxes.
    if ((x1 - x0) * at.k > LEAST.screen) paint(at.x + x0 * at.k, at.y + y0 * at.k, (x1 - x0) * at.k, (y1 - y0) * at.k);
  };
  if (cabin.tela) screen(cabin.tela, (x, y, w, h) => telaInstrumentos(g, x, y, w, h, P));
  screen(cabin.ap, (x, y, w, h) => aparelhoFT(g, x, y, w, h, P, cabin.plus));
  if (cabin.quadro) quadroWhale(g, cabin.quadro, at, P);
}

function paintGauge(g: Context, key: string, tipo: GaugeKind, x: number, y: number, r: number, S: GaugeStyle, P: GaugeReadings): void {
  const dense = densityOf(g);
  // The face is made in device pixels and drawn at its size divided by the density, which keeps it
  // sharp on dense screens.
  const face = faceMostrador(key, tipo, r * dense, S);
  const [w, h] = [face.width / dense, face.height / dense];
  g.drawImage(face, x - w / 2, y - h / 2, w, h);
  if (tipo === 'tach') {
    // Above 0.86 of the revs a lamp flickers between alpha 0.1 and 1, nearly five times a second.
    if (P.rpm > 0.86) disc(g, x, y - 0.38 * r, 0.07 * r, `rgba(255,60,40,${0.55 + 0.45 * Math.sin(30 * cam.tempo)})`);
    if (r >= LEAST.gear) {
      g.font = `800 ${Math.round(0.26 * r)}px ${DIGITS}`;
      g.textAlign = 'center';
      g.textBaseline = 'middle';
      g.fillStyle = S.claro ? S.num : `rgb(${S.luz})`;
      g.fillText(P.mc, x, y + 0.68 * r);
    }
  }
  // Comes last so that the needle lies over the gear. Revs are a share and are stretched to a
  // scale of 9, so 0.5 points at 4.5; other gauges take their reading as it is.
  ponteiro(g, x, y, r, tipo, tipo === 'tach' ? 9 * P.rpm : P[tipo], S);
}
