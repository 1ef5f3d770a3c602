// The display in the middle of the steering wheel.

import { clamp } from '../../../../maths/numbers.ts';
import { stops } from '../../../colors.ts';
import { disc, roundRect } from '../../../shapes.ts';
import { densityOf, type Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import type { GaugeReadings } from '../state.ts';
import type { WheelScreenData } from '../wheel-data.ts';
import { displayed, guardado, txtFt, type Lettering } from './lettering.ts';
import { airTemperature, flashes, fuelPressure, isOilLow, logoOvitech, ODOMETER, ribbon, shownRevs } from './unit.ts';

/**
 * Width over height of the whole unit. `telaOT450` takes the largest fit: a box of 200 by 100
 * gives 166 by 100, one of 100 by 100 gives 100 by about 60.
 */
const ASPECT = 1.66;
/** The screen in shares of the unit: left, top, width, height. */
const SCREEN = [0.125, 0.15, 0.75, 0.72] as const;
/** Times the drawn size at which its picture is kept: the wheel turns. */
const FINE = 1.5;
const AMBER = '#ffa01e';
const GREEN = '#14b414';
const RED = '#d81e1e';

/** A place on the screen, in shares of it. */
type At = (x: number, y: number) => [x: number, y: number];

/**
 * Painted by `paintBody`, which gets no readings, so only words that stay the same belong here.
 * Entries without a colour become amber. The figures in `paintFigures` and `paintStores` have
 * their own hand-set places, so moving a label means moving its figure too.
 */
const LABELS: readonly (readonly [text: string, x: number, y: number, al: CanvasTextAlign, color?: string])[] = [
  ['RPM', 0.43, 0.155, 'left', '#fff'], ['REC', 0.69, 0.12, 'left', '#ff2a20'], ['Odometer', 0.3, 0.45, 'right'], ['Total', 0.3, 0.52, 'right'],
  ['Trip', 0.3, 0.64, 'right'], ['Gear', 0.48, 0.45, 'center'], ['Speed', 0.97, 0.45, 'right'], ['km/h', 0.97, 0.685, 'right', '#fff'],
  ['Water', 0.02, 0.755, 'left'], ['Oil P.', 0.255, 0.755, 'left'], ['Lambda', 0.56, 0.755, 'center'], ['Fuel P.', 0.75, 0.755, 'left'],
  ['Air', 0.98, 0.755, 'right'], ['Tank', 0.5, 0.875, 'center'],
];

/**
 * Turns shares of the screen into pixels of the unit. With W 400 and H 240 the screen starts at
 * 50, 36 and measures 300 by 172.8, so `at(0.5, 0.5)` gives 200, 122.4. Lengths need `sw` and `sh`
 * instead, since `at` adds the margin.
 */
function onScreen(W: number, H: number): { at: At; sw: number; sh: number } {
  const [left, top, wide, high] = SCREEN;
  const [sw, sh] = [wide * W, high * H];
  return { at: (x, y) => [left * W + x * sw, top * H + y * sh], sw, sh };
}

function paintBody(g: Context, W: number, H: number): void {
  const { at, sw, sh } = onScreen(W, H);
  roundRect(g, 0, 0, W, H, 0.2 * H);
  g.fillStyle = stops(g.createLinearGradient(0, 0, 0, H), [0, '#3a3a40'], [0.15, '#17171b'], [1, '#08080a']);
  g.fill();
  g.strokeStyle = 'rgba(210,215,230,.4)';
  g.lineWidth = Math.max(1, 0.01 * H);
  g.stroke();
  roundRect(g, 0.075 * W, 0.045 * H, 0.85 * W, 0.91 * H, 0.13 * H);
  g.fillStyle = '#101013';
  g.fill();
  logoOvitech(g, 0.5 * W, 0.12 * H, 0.082 * H);
  txtFt(g, 'OT', 0.455 * W, 0.955 * H, 0.095 * H, '#ff2b25', { al: 'right', ital: true });
  txtFt(g, '450', 0.465 * W, 0.955 * H, 0.095 * H, '#fff', { al: 'left', ital: true });
  g.fillStyle = '#000';
  g.fillRect(...at(0, 0), sw, sh);
  // Must follow the black fill, which would cover the words.
  for (const [text, x, y, al, color = AMBER] of LABELS) txtFt(g, text, ...at(x, y), 0.065 * sh, color, { al, peso: 700 });
  disc(g, ...at(0.66, 0.09), 0.028 * sh, '#ff2a20');
  g.fillStyle = '#3b3b3e';
  // The empty track of the revs. `paintRevs` lays its bar on it with the same corner and height,
  // so change both together.
  g.fillRect(...at(0.015, 0.185), 0.97 * sw, 0.13 * sh);
  // Each numeral sits in the middle of one of ten equal cells: the 1 at 0.0635, the 10 at 0.9365.
  for (let i = 1; i <= 10; i++) txtFt(g, String(i), ...at(0.015 + (0.97 * (i - 0.5)) / 10, 0.385), 0.065 * sh, '#fff', { peso: 700 });
}

/** Readings before the first cockpit was seen. */
const parked = ({ rpm, kmh }: WheelScreenData): GaugeReadings => ({
  rpm, vel: kmh, turbo: 0, oleo: 3, agua: 88, afr: 14.7, comb: 0.9, tps: 0, bat: 13.9, mc: 'N', mcR: 'N', sel: null, larg: 0, corrida: null, dist: 0, seg: 0,
});

/** Fitted into the middle of a box. */
export function telaOT450(g: Context, x: number, y: number, w: number, h: number, d: WheelScreenData): void {
  // Without readings from the cockpit the parked ones fill in, with only revs and speed taken from
  // `d`.
  const P = cam.painel ?? parked(d);
  const W = Math.min(w, ASPECT * h);
  const H = W / ASPECT;
  const fine = FINE * densityOf(g);
  const [wide, high] = [fine * W, fine * H];
  // Inside the picture everything is measured in these enlarged pixels; `W` and `H` count again
  // only when it is drawn to `g`.
  const { at, sw, sh } = onScreen(wide, high);
  const unit = displayed('450', wide, high, d.t, (b) => {
    // The body goes first because its black screen would hide the figures.
    b.drawImage(guardado('450', wide, high, paintBody), 0, 0);
    paintRevs(b, at, sw, sh, P, flashes(P.rpm, d.t));
    paintFigures(b, at, sw, sh, P);
    paintStores(b, at, sw, sh, P, d);
    // Comes last, to lie over the figures like glass. The gloss is gone at 0.45 of this slanting
    // line, and beyond it the screen stays clear, since a gradient keeps the colour of its last
    // stop.
    b.fillStyle = stops(b.createLinearGradient(...at(0, 0), ...at(0.6, 1)), [0, 'rgba(255,255,255,.09)'], [0.45, 'rgba(255,255,255,0)']);
    b.fillRect(...at(0, 0), sw, sh);
  });
  g.drawImage(unit, x + (w - W) / 2, y + (h - H) / 2, W, H);
}

function paintRevs(g: Context, at: At, sw: number, sh: number, { rpm }: GaugeReadings, flash: boolean): void {
  txtFt(g, String(shownRevs(rpm)), ...at(0.41, 0.155), 0.2 * sh, '#fff', { al: 'right' });
  // Spans the whole track and not just the filled part, so a colour belongs to a place: low revs
  // show only yellow, and the bar grows into the red.
  const heat = g.createLinearGradient(at(0.015, 0)[0], 0, at(0.985, 0)[0], 0);
  if (flash) stops(heat, [0, '#3c8cff'], [1, '#8fc0ff']);
  else stops(heat, [0, '#fff23a'], [0.4, '#ffc21e'], [0.65, '#ff6a14'], [0.82, '#f01414']);
  g.fillStyle = heat;
  // The factor 0.9 suits the ten cells: `shownRevs` makes 9000 of a full 1, and the bar then ends
  // where the ninth cell does. The clamp keeps it there at higher revs.
  g.fillRect(...at(0.015, 0.185), 0.97 * sw * clamp(rpm, 0, 1) * 0.9, 0.13 * sh);
}

function paintFigures(g: Context, at: At, sw: number, sh: number, P: GaugeReadings): void {
  const write = (text: string, x: number, y: number, size: number, al: Lettering['al'], color = '#fff'): void =>
    txtFt(g, text, ...at(x, y), size * sh, color, { al });
  // With 12.34 driven the total reads 12492.3 and the trip below it 12.34.
  write((ODOMETER + P.dist).toFixed(1), 0.3, 0.58, 0.07, 'right');
  write(P.dist.toFixed(2), 0.3, 0.69, 0.07, 'right');
  write(P.mc, 0.48, 0.685, 0.27, 'center');
  write(String(Math.round(P.vel)), 0.87, 0.635, 0.27, 'right');
  write(P.agua.toFixed(1), 0.02, 0.835, 0.075, 'left', P.agua > 110 ? '#ff3b30' : '#fff');
  // The mixture as a share of 14.7: 14.7 reads 1.00 and 13.2 reads 0.90.
  write((P.afr / 14.7).toFixed(2), 0.56, 0.835, 0.075, 'center');
  write(airTemperature(P).toFixed(1), 0.98, 0.835, 0.075, 'right');

  // A gauge that fills from below. Only the bar is clamped, while the figure shows the value
  // itself: oil at 3 of 8 fills 0.375, and at 0 a strip of 0.05 remains.
  const column = (x: number, value: number, full: number, color: string): void => {
    const share = clamp(value / full, 0.05, 1);
    const [left, top] = at(x, 0.775);
    g.fillStyle = '#2a2a2e';
    g.fillRect(left, top, 0.13 * sw, 0.215 * sh);
    g.fillStyle = color;
    g.fillRect(left, top + 0.215 * sh * (1 - share), 0.13 * sw, 0.215 * sh * share);
    write(value.toFixed(1), x + 0.065, 0.775 + 0.72 * 0.215, 0.085, 'center');
  };
  column(0.255, P.oleo, 8, isOilLow(P) ? RED : GREEN);
  column(0.75, fuelPressure(P), 6, '#e8650f');
}

function paintStores(g: Context, at: At, sw: number, sh: number, { comb }: GaugeReadings, { nitro, pos, volta, voltas }: WheelScreenData): void {
  const small = { peso: 700 };
  ribbon(g, ...at(0.36, 0.905), 0.28 * sw, 0.075 * sh, comb, comb < 0.2 ? RED : '#14d414', '#2a2a2e');
  txtFt(g, `${Math.round(100 * comb)}%`, ...at(0.5, 0.968), 0.065 * sh, '#fff', small);
  g.fillStyle = GREEN;
  g.fillRect(...at(0.855, 0.89), 0.125 * sw, 0.095 * sh);
  g.font = `700 ${(0.06 * sh).toFixed(1)}px 'Chakra Petch', sans-serif`;
  g.textAlign = 'center';
  g.fillStyle = '#000';
  // The last argument squeezes the word to 0.12 of the screen, so that it stays within its field
  // of 0.125.
  g.fillText('Engine', ...at(0.9175, 0.957), 0.12 * sw);
  // Bar and percentage share the clamped value, so neither leaves the range from 0 to 100%.
  const left = clamp(nitro, 0, 1);
  ribbon(g, ...at(0.02, 0.89), 0.14 * sw, 0.095 * sh, left, GREEN, '#2a2a2e');
  txtFt(g, `N2O ${Math.round(100 * left)}%`, ...at(0.09, 0.96), 0.06 * sh, '#fff', { ...small, larg: 0.14 * sw });
  txtFt(g, `P${pos}  ${volta}/${voltas}`, ...at(0.98, 0.12), 0.12 * sh, '#ffd21e', { al: 'right' });
}
