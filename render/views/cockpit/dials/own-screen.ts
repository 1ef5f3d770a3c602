// The instrument screen that stands on the dashboard of a car.

import { clamp } from '../../../../maths/numbers.ts';
import { stops } from '../../../colors.ts';
import { disc, roundRect } from '../../../shapes.ts';
import { densityOf, withState, type Context } from '../../../view.ts';
import type { GaugeReadings } from '../state.ts';
import { ray } from './round-scale.ts';
import { guardado } from './lettering.ts';
import { ribbon } from './unit.ts';
import { angleOf } from './scales.ts';

const FONT = "'Chakra Petch', 'Unbounded', sans-serif";
const AMBER = '#FFC53D';

/**
 * Draws the stored background, then the bars, figures and pointer that follow the readings.
 * paintStill repeats the row height of 0.17 h and the start at 0.12 h, so a change to either must
 * be made in both.
 */
export function telaInstrumentos(g: Context, x: number, y: number, w: number, h: number, P: GaugeReadings): void {
  const line = 0.17 * h;
  // Each share maps a reading onto its bar: water runs from 40 to 130, so 85 fills half. Shares
  // may leave 0 to 1 here and are clamped when the bar is drawn.
  const rows: readonly (readonly [name: string, share: number, text: string])[] = [
    ['BOOST', (P.turbo + 1) / 3, P.turbo.toFixed(1)],
    ['OIL', P.oleo / 8, P.oleo.toFixed(1)],
    ['H2O', (P.agua - 40) / 90, String(Math.round(P.agua))],
    ['FUEL', P.comb, `${Math.round(100 * P.comb)}%`],
    ['AFR', (P.afr - 10) / 8, P.afr.toFixed(1)],
  ];
  // The radius obeys the tighter of height and width: 400 by 200 allows 84 and 80, so it is 80.
  const [cx, cy, R] = [0.77 * w, 0.52 * h, Math.min(0.42 * h, 0.2 * w)];
  const dense = densityOf(g);
  // The background is painted at the density of the target canvas and drawn back at w by h, which
  // keeps it sharp. At density 2, a width of 300 is stored as 600.
  const still = guardado('own screen', w * dense, h * dense, (b) => {
    b.scale(dense, dense);
    paintStill(b, w, h, rows.map(([name]) => name), cx, cy, R);
  });
  withState(g, () => {
    g.translate(x, y);
    g.drawImage(still, 0, 0, w, h);
    g.font = `700 ${Math.max(4, Math.round(0.5 * line))}px ${FONT}`;
    g.textBaseline = 'alphabetic';
    g.textAlign = 'right';
    rows.forEach(([, share, text], i) => {
      const top = 0.12 * h + i * line;
      ribbon(g, 0.16 * w, top + 0.15 * line, 0.3 * w, 0.42 * line, clamp(share, 0, 1), AMBER, 'rgba(255,255,255,.12)');
      g.fillStyle = '#fff';
      g.fillText(text, 0.55 * w, top + 0.57 * line);
    });
    g.lineCap = 'round';
    // The dial is numbered 0 to 10 and full revs count as 9, hence the factor: rpm 0.5 points at
    // 4.5.
    ray(g, cx, cy, angleOf(clamp(0.9 * P.rpm, 0, 1)), 0, 0.9 * R, AMBER, Math.max(1.2, 0.06 * R));
    disc(g, cx, cy, 0.1 * R, '#fff');
    g.font = `800 ${Math.round(0.32 * R)}px ${FONT}`;
    g.textAlign = 'center';
    g.fillText(P.mc, cx, cy + 0.55 * R);
  });
}

function paintStill(g: Context, w: number, h: number, names: readonly string[], cx: number, cy: number, R: number): void {
  roundRect(g, 0, 0, w, h, 0.05 * Math.min(w, h));
  g.fillStyle = stops(g.createLinearGradient(0, 0, 0, h), [0, '#10284a'], [1, '#061224']);
  g.fill();
  const line = 0.17 * h;
  g.font = `700 ${Math.max(4, Math.round(0.5 * line))}px ${FONT}`;
  g.fillStyle = 'rgba(255,255,255,.75)';
  // The baseline at 0.57 of a row matches that of the figures. A long name is squeezed to end at
  // 0.15 w, just short of the bar.
  names.forEach((name, i) => g.fillText(name, 0.02 * w, 0.12 * h + (i + 0.57) * line, 0.13 * w));
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.font = `700 ${Math.round(0.2 * R)}px ${FONT}`;
  // Marks use the same angleOf as the pointer, so the two agree. From 8 on they are red, and a
  // radius of 14 or less leaves out the numbers.
  for (let i = 0; i <= 10; i++) {
    const angle = angleOf(i / 10);
    const color = i >= 8 ? '#ff3b30' : 'rgba(255,255,255,.85)';
    ray(g, cx, cy, angle, 0.78 * R, R, color, Math.max(1, 0.03 * R));
    g.fillStyle = color;
    if (R > 14) g.fillText(String(i), cx + 0.58 * R * Math.cos(angle), cy + 0.58 * R * Math.sin(angle));
  }
}
