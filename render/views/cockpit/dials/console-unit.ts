// The display unit in the console: its body, and what shines and changes on it.

import { clamp } from '../../../../maths/numbers.ts';
import { stops } from '../../../colors.ts';
import { disc, roundRect } from '../../../shapes.ts';
import { densityOf, type Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import type { GaugeReadings } from '../state.ts';
import { displayed, guardado, txtFt, type Lettering } from './lettering.ts';
import { dialArc, dialFundo, dialVivo } from './round-scale.ts';
import { angleOf, SWEEP } from './scales.ts';
import { airTemperature, flashes, fuelPressure, isOilLow, logoOvitech, ODOMETER, ribbon, shownRevs } from './unit.ts';

type Round = readonly [x: number, y: number, r: number];

/** Across in shares of the unit's width, down and round in shares of its height. */
interface DisplayUnitGeometry {
  /**
   * Width divided by height. The height is worked out from it, so all shares below hold at any
   * size.
   */
  asp: number;
  ledY: number;
  /**
   * Middles of the outermost shift lights; the others are spread evenly between them.
   */
  ledX: readonly [first: number, last: number];
  /** Colours of the shift lights. */
  led: string;
  /**
   * Revs with the gear in the middle; the next dial shows speed.
   */
  dialE: Round;
  dialD: Round;
  start: Round;
  boost: Round;
  /**
   * Small lights at the sides. Their order is the link to the colours and conditions in
   * `paintLights`, so a light that is added or moved here has to be added or moved there too.
   */
  lados: readonly (readonly [x: number, y: number])[];
  nome: string;
  /** Ends of the bar at its top. */
  bar: readonly [x0: number, x1: number];
  label: number;
  brand: Round;
}

/**
 * The letters in `led` are keys of `COR_LED`, one for each light, and the length of the string
 * sets how many lights there are.
 */
const FT7: Record<'ft700' | 'plus', DisplayUnitGeometry> = {
  ft700: {
    asp: 1.6, ledY: 0.115, ledX: [0.16, 0.84], led: 'gggyyyyyrrbb', dialE: [0.33, 0.5, 0.255], dialD: [0.672, 0.5, 0.255],
    start: [0.19, 0.745, 0.082], boost: [0.815, 0.755, 0.075],
    lados: [[0.07, 0.3], [0.07, 0.46], [0.07, 0.62], [0.93, 0.3], [0.93, 0.46], [0.93, 0.62]],
    nome: 'OT700', bar: [0.2, 0.8], label: 0.215, brand: [0.79, 0.915, 0.078],
  },
  plus: {
    asp: 1.99, ledY: 0.115, ledX: [0.26, 0.7], led: 'gggyyyrrrbbb', dialE: [0.305, 0.5, 0.25], dialD: [0.665, 0.5, 0.25],
    start: [0.12, 0.31, 0.09], boost: [0.115, 0.715, 0.1], lados: [[0.955, 0.3], [0.955, 0.44], [0.955, 0.58], [0.955, 0.72]],
    nome: 'OT700 PLUS', bar: [0.3, 0.69], label: 0.15, brand: [0.85, 0.915, 0.078],
  },
};
/**
 * Bare channels instead of finished colours, because `light` puts them into rgb() and, for the
 * halo, into rgba().
 */
const COR_LED: Record<string, string> = { g: '40,235,95', y: '255,205,40', r: '255,50,45', b: '70,120,255' };
const COR_LADO = ['255,190,40', '230,235,240', '60,225,255', '255,230,70', '235,60,255', '80,110,255'] as const;
const RED = '#ff3b30';

/** Labels that never change: text, place, size, and how it is set. */
type Label = readonly [text: string, x: number, y: number, size: number, how?: Lettering];
const SMALL: Lettering = { al: 'left', peso: 600 };
/**
 * Places are tied to the figures that the live part writes: on the plain unit 'consumption' sits
 * at 0.769 and its figure at 0.815, on the wide one at 0.345 and 0.395. Move both together.
 */
const LABELS: Record<'ft700' | 'plus', readonly Label[]> = {
  ft700: [
    ['consumption', 0.385, 0.769, 0.026, SMALL], ['average', 0.385, 0.847, 0.026, SMALL],
    ['odometer', 0.52, 0.769, 0.026, SMALL], ['partial', 0.52, 0.847, 0.026, SMALL],
  ],
  plus: [
    ...['consumption', 'average speed', 'range', 'odometer', 'partial'].map((text, i): Label => [text, 0.443, 0.345 + 0.1 * i, 0.026, SMALL]),
    ['oil pres.', 0.79, 0.215, 0.027, SMALL], ['fuel pres.', 0.79, 0.31, 0.027, SMALL], ['Air', 0.828, 0.425, 0.034], ['Temp.', 0.828, 0.465, 0.034],
    ['TPS', 0.887, 0.445, 0.034], ['O2', 0.2, 0.7, 0.04], ['Battery', 0.54, 0.72, 0.036, SMALL],
  ],
};

/** Still part of a unit, `W` by `H` pixels. */
function aparelhoFundo(g: Context, W: number, H: number, M: DisplayUnitGeometry, plus: boolean): void {
  const shade = g.createLinearGradient(0, 0, 0, H);
  roundRect(g, 0, 0, W, H, 0.13 * H);
  g.fillStyle = stops(shade, [0, '#57536a'], [0.1, '#2c2a37'], [0.75, '#17161d'], [0.9, '#34313f'], [1, '#131218']);
  g.fill();
  g.strokeStyle = 'rgba(200,195,225,.35)';
  g.lineWidth = Math.max(1, 0.008 * H);
  g.stroke();
  // The dark glass inside the rim. `aparelhoFT` repeats this rectangle for the reflection, so the
  // two have to stay equal.
  roundRect(g, 0.032 * W, 0.045 * H, 0.936 * W, 0.91 * H, 0.104 * H);
  g.fillStyle = '#030408';
  g.fill();
  g.strokeStyle = 'rgba(0,0,0,.8)';
  g.stroke();
  roundRect(g, 0.115 * W, 0.175 * H, (plus ? 0.8 : 0.77) * W, 0.65 * H, 0.05 * H);
  const [cx, cy] = [0.5 * W, 0.55 * H];
  g.fillStyle = stops(g.createRadialGradient(cx, cy, 0, cx, cy, 0.52 * W), [0, '#111b2c'], [1, '#030408']);
  g.fill();

  paintTopBar(g, W, H, M);
  const dial = ([x, y, r]: Round, label: (i: number) => string, red: number, side: readonly [number, number]): void => {
    dialFundo(g, x * W, y * H, r * H, 9, label, red);
    dialArc(g, x * W, y * H, 1.1 * r * H, side[0] * Math.PI, side[1] * Math.PI, 'rgba(150,180,220,.4)', Math.max(1, 0.006 * H));
  };
  dial(M.dialE, String, 0.78, [0.8, 1.15]);
  // Steps of 30 up to 9 make 270, the same 270 by which `paintDials` divides the speed. If one
  // changes without the other, the lit arc no longer agrees with the figures.
  dial(M.dialD, (i) => String(30 * i), 0, [-0.2, 0.18]);
  paintStart(g, W, H, M.start);
  const [bx, by, br] = [M.boost[0] * W, M.boost[1] * H, M.boost[2] * H];
  // The dim track over the whole sweep. The live arc is laid on it with the same middle, radius
  // and width.
  dialArc(g, bx, by, br, angleOf(0), angleOf(1), 'rgba(120,130,150,.5)', 0.17 * br);
  txtFt(g, 'bar', bx, by + 0.5 * br, 0.3 * br, '#fff', { peso: 600 });
  txtFt(g, 'MAP', bx, by + 0.95 * br, 0.34 * br, '#fff');

  for (const [text, x, y, size, how] of LABELS[plus ? 'plus' : 'ft700']) txtFt(g, text, x * W, y * H, size * H, '#fff', how);
  if (plus) {
    g.fillStyle = 'rgba(150,170,200,.35)';
    for (let i = 0; i < 5; i++) g.fillRect(0.443 * W, (0.41 + 0.1 * i) * H, 0.087 * W, Math.max(0.6, 0.003 * H));
    // Empty columns for air temperature and throttle, from 0.495 to 0.715 of the height.
    // `paintWide` fills them from the foot up and relies on the same left edges, 0.822 and 0.881.
    for (const x of [0.828, 0.887]) g.fillRect((x - 0.006) * W, 0.495 * H, 0.012 * W, 0.22 * H);
  }
  txtFt(g, M.nome, M.label * W, 0.925 * H, 0.085 * H, '#fff', { ital: true, larg: 0.22 * W });
  logoOvitech(g, M.brand[0] * W, M.brand[1] * H, M.brand[2] * H);
}

function paintTopBar(g: Context, W: number, H: number, { bar: [x0, x1] }: DisplayUnitGeometry): void {
  const y = 0.235 * H;
  const size = 0.022 * H;
  g.strokeStyle = 'rgba(200,215,240,.75)';
  g.lineWidth = Math.max(0.8, 0.006 * H);
  // `way` mirrors the arrowhead: with -1 its tip points left, with 1 right.
  for (const [x, way] of [[x0 * W, -1], [x1 * W, 1]] as const) {
    g.beginPath();
    g.moveTo(x - way * size, y - size);
    g.lineTo(x + way * size, y);
    g.lineTo(x - way * size, y + size);
    g.closePath();
    g.stroke();
  }
  g.beginPath();
  // The line dips by 1.6 sizes between its ends and so leaves a tray for the lettering and the
  // clock.
  g.moveTo(x0 * W + 2 * size, y);
  g.lineTo((x0 + 0.05) * W, y);
  g.lineTo((x0 + 0.062) * W, y + 1.6 * size);
  g.lineTo((x1 - 0.062) * W, y + 1.6 * size);
  g.lineTo((x1 - 0.05) * W, y);
  g.lineTo(x1 * W - 2 * size, y);
  g.stroke();
  const middle = (x0 + x1) / 2;
  txtFt(g, 'OT', middle * W, y + 0.4 * size, 0.062 * H, '#fff', { ital: true });
  disc(g, (middle + 0.032) * W, y - 0.2 * size, 0.013 * H, '#ff2a2a');
  txtFt(g, 'Log on', (middle + 0.075) * W, y + 0.3 * size, 0.04 * H, '#fff', { peso: 600 });
}

function paintStart(g: Context, W: number, H: number, [x, y, r]: Round): void {
  const [cx, cy, R] = [x * W, y * H, r * H];
  disc(g, cx, cy, R, '#0c2410');
  dialArc(g, cx, cy, R, 0, 2 * Math.PI, '#7fc85a', Math.max(1, 0.09 * R));
  g.fillStyle = '#fff';
  g.fillRect(cx - 0.3 * R, cy - 0.52 * R, 0.6 * R, Math.max(0.8, 0.09 * R));
  txtFt(g, 'START', cx, cy + 0.14 * R, 0.46 * R, '#fff', { larg: 1.6 * R });
  txtFt(g, 'engine', cx, cy + 0.52 * R, 0.3 * R, '#fff', { peso: 600 });
}

/** Fitted into a box, where the car's picture has a black niche. */
export function aparelhoFT(g: Context, x: number, y: number, w: number, h: number, P: GaugeReadings, plus: boolean): void {
  const M = FT7[plus ? 'plus' : 'ft700'];
  const dense = densityOf(g);
  // The largest unit that fits both ways with a little air, in device pixels. A box of 200 by 100
  // with `asp` 1.6 and density 2 is limited by its height: 156.8 times 2 gives W = 313.6 and H =
  // 196.
  const W = Math.min(0.98 * w, 0.98 * h * M.asp) * dense;
  const H = W / M.asp;
  // Blackens the whole box first, because a unit of another shape leaves strips of it uncovered.
  g.fillStyle = '#050507';
  g.fillRect(x, y, w, h);
  const unit = displayed(M.nome, W, H, cam.tempo, (b) => {
    // The still body has to go down first: it is opaque and would hide the lights, dials and
    // figures.
    b.drawImage(guardado(M.nome, W, H, (body) => aparelhoFundo(body, W, H, M, plus)), 0, 0);
    paintLights(b, W, H, M, P, plus);
    paintDials(b, W, H, M, P);
    if (plus) paintWide(b, W, H, P);
    else paintPlain(b, W, H, P);
    // The reflection comes last, over everything live, and fades out before it reaches the middle
    // of the glass.
    roundRect(b, 0.032 * W, 0.045 * H, 0.936 * W, 0.91 * H, 0.104 * H);
    b.fillStyle = stops(b.createLinearGradient(0, 0, 0.45 * W, H), [0, 'rgba(255,255,255,.08)'], [0.42, 'rgba(255,255,255,0)']);
    b.fill();
  });
  g.drawImage(unit, x + (w - W / dense) / 2, y + (h - H / dense) / 2, unit.width / dense, unit.height / dense);
}

function light(g: Context, x: number, y: number, r: number, color: string, on: boolean): void {
  // The halo goes under the lamp, at 2.1 times its radius; an unlit lamp has none and is plain
  // grey.
  if (on) disc(g, x, y, 2.1 * r, `rgba(${color},.28)`);
  disc(g, x, y, r, on ? `rgb(${color})` : 'rgba(120,125,140,.3)');
}

function paintLights(g: Context, W: number, H: number, M: DisplayUnitGeometry, P: GaugeReadings, plus: boolean): void {
  const flash = flashes(P.rpm, cam.tempo);
  const [first, last] = M.ledX;
  for (let i = 0; i < M.led.length; i++) {
    const f = i / (M.led.length - 1);
    // Lights come on one after another, the first at 0.4 of the revs and the last at 0.92; the
    // seventh of twelve needs about 0.68. During a flash all of them are blue, whatever the revs.
    light(g, (first + (last - first) * f) * W, M.ledY * H, 0.021 * H, COR_LED[flash ? 'b' : M.led[i]!]!, flash || P.rpm >= 0.4 + 0.52 * f);
  }
  const colors = plus ? [COR_LADO[3], COR_LADO[3], COR_LADO[4], COR_LADO[1]] : COR_LADO;
  // Matched by index with `lados` and `colors`, so the three need the same length: four on the
  // wide unit, six on the plain one. An entry of `true` stays lit.
  const on = plus ? [true, true, P.tps > 0.5, true] : [P.turbo > 0.2, P.tps > 0.6, true, P.rpm > 0.8, P.turbo > 0.9, true];
  M.lados.forEach(([x, y], i) => light(g, x * W, y * H, 0.017 * H, colors[i]!, on[i]!));

  // Local time of the device, not the time of the race.
  const now = new Date();
  const clock = [now.getHours(), now.getMinutes()].map((n) => String(n).padStart(2, '0')).join(':');
  txtFt(g, clock, ((M.bar[0] + M.bar[1]) / 2 - 0.072) * W, 0.249 * H, 0.042 * H, '#fff', { larg: 0.075 * W });
}

function paintDials(g: Context, W: number, H: number, { dialE, dialD, boost }: DisplayUnitGeometry, P: GaugeReadings): void {
  // Asked with the same revs and time as in `paintLights`, so the dial changes colour together
  // with the shift lights.
  const flash = flashes(P.rpm, cam.tempo);
  const [ex, ey, er] = [dialE[0] * W, dialE[1] * H, dialE[2] * H];
  dialVivo(g, ex, ey, er, P.rpm, flash ? '255,60,50' : '40,90,255');
  txtFt(g, P.mc, ex, ey + 0.11 * er, 0.5 * er, flash ? '#7fb6ff' : '#fff');
  // The neighbouring gears stand smaller on either side: first has none below, sixth none above.
  // If the text is a letter this is NaN, both comparisons fail and neither is drawn.
  const gear = Number(P.mc);
  if (gear > 1) txtFt(g, String(gear - 1), ex - 0.3 * er, ey + 0.05 * er, 0.2 * er, '#fff');
  if (gear < 6) txtFt(g, String(gear + 1), ex + 0.3 * er, ey + 0.05 * er, 0.2 * er, '#fff');
  g.fillStyle = 'rgba(150,180,220,.6)';
  g.fillRect(ex - 0.36 * er, ey + 0.17 * er, 0.72 * er, Math.max(0.7, 0.012 * er));
  txtFt(g, `${shownRevs(P.rpm)} rpm`, ex, ey + 0.38 * er, 0.19 * er, '#fff', { larg: er });

  const [dx, dy, dr] = [dialD[0] * W, dialD[1] * H, dialD[2] * H];
  dialVivo(g, dx, dy, dr, P.vel / 270, '40,90,255');
  txtFt(g, String(Math.round(P.vel)), dx, dy + 0.14 * dr, 0.5 * dr, '#fff');
  txtFt(g, 'km/h', dx, dy + 0.39 * dr, 0.18 * dr, '#fff');

  const [bx, by, br] = [boost[0] * W, boost[1] * H, boost[2] * H];
  // Pressure from -1 to 2 becomes 0 to 1, so 0.8 fills 0.6 of the arc. The floor of 0.02 leaves a
  // sliver visible at the lowest reading.
  const full = clamp((P.turbo + 1) / 3, 0.02, 1);
  dialArc(g, bx, by, br, SWEEP.from, angleOf(full), P.turbo > 1.7 ? RED : '#fff', 0.17 * br);
  txtFt(g, P.turbo.toFixed(2), bx, by + 0.14 * br, 0.48 * br, '#fff');
}

/** Figures that are worked out from the readings. */
function trip({ dist, seg, vel, tps, rpm }: GaugeReadings): [consumption: string, average: string, odometer: string, distance: string] {
  // Kilometres over hours: 2 km in 60 seconds make 120 km/h. The first three seconds show 0, since
  // so short a time would make the figure jump.
  const average = seg > 3 ? dist / (seg / 3600) : 0;
  // The 3 keeps the divisor above zero with the throttle shut. At 180 km/h, full throttle and 0.8
  // of the revs the flow is 123, which shows as 1.5 km/l.
  const flow = 3 + 150 * Math.max(0, tps) * rpm;
  return [`${(vel / flow).toFixed(1)} km/l`, `${Math.round(average)} km/h`, `${(ODOMETER + dist).toFixed(1)} km`, `${dist.toFixed(2)} km`];
}

function paintPlain(g: Context, W: number, H: number, P: GaugeReadings): void {
  const [consumption, average, odometer, distance] = trip(P);
  const write = (text: string, x: number, y: number): void => txtFt(g, text, x * W, y * H, 0.036 * H, '#fff', { al: 'left' });
  write(consumption, 0.385, 0.815);
  write(average, 0.385, 0.89);
  write(odometer, 0.52, 0.815);
  write(distance, 0.52, 0.89);
}

function paintWide(g: Context, W: number, H: number, P: GaugeReadings): void {
  // Same figures as on the plain unit, with the range put in third place to follow the order of
  // the labels.
  const [consumption, average, odometer, distance] = trip(P);
  // Proportional to `comb`: 0.5 shows 170 km.
  const range = `${Math.round(340 * P.comb)} km`;
  [consumption, average, range, odometer, distance].forEach((text, i) =>
    txtFt(g, text, 0.443 * W, (0.395 + 0.1 * i) * H, 0.037 * H, '#fff', { al: 'left', larg: 0.087 * W }),
  );
  const right = (text: string, x: number, y: number, size: number, color = '#fff'): void => txtFt(g, text, x * W, y * H, size * H, color, { al: 'right' });
  right(`${P.oleo.toFixed(2)} bar`, 0.88, 0.265, 0.04, isOilLow(P) ? RED : '#fff');
  right(`${fuelPressure(P).toFixed(2)} bar`, 0.88, 0.36, 0.04);

  const air = airTemperature(P);
  const bar = (x: number, share: number, color: string): void => {
    // Measured upwards from the foot of the column and at least a pixel high, so an empty bar can
    // still be seen.
    const high = Math.max(1, 0.22 * H * share);
    g.fillStyle = color;
    g.fillRect(x * W, 0.715 * H - high, 0.012 * W, high);
  };
  // The column spans 10 to 80 degrees: 45 fills half of it, and colder air still shows a
  // twentieth.
  bar(0.822, clamp((air - 10) / 70, 0.05, 1), RED);
  bar(0.881, clamp(P.tps, 0, 1), '#fff');
  txtFt(g, `${Math.round(air)} °C`, 0.828 * W, 0.775 * H, 0.036 * H, '#fff');
  txtFt(g, `${Math.round(100 * P.tps)}%`, 0.887 * W, 0.775 * H, 0.036 * H, '#fff');

  const lambda = P.afr / 14.7;
  // Picks the one lamp of five that is lit. Lambda 1 gives 2.08, rounded to 2, the green one in
  // the middle; 0.87 gives 1, a yellow one. Values beyond the ends stay on the outer lamps.
  const shown = clamp(Math.round((lambda - 0.75) / 0.12), 0, 4);
  ['y', 'y', 'g', 'r', 'r'].forEach((color, i) => light(g, (0.205 + 0.027 * i) * W, 0.765 * H, 0.026 * H, COR_LED[color]!, i === shown));
  txtFt(g, `${lambda.toFixed(2)}λ`, 0.345 * W, 0.79 * H, 0.072 * H, '#fff');
  right(`${P.bat.toFixed(1)} v`, 0.745, 0.72, 0.042);
  // The ribbon spans 10 to 15 volts, so 12.5 fills half; the figure above it is not limited.
  ribbon(g, 0.54 * W, 0.755 * H, 0.205 * W, 0.026 * H, clamp((P.bat - 10) / 5, 0, 1), '#fff', 'rgba(150,170,200,.35)');
}
