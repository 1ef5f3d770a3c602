// The painted icon of the mine: a steel dome with ears, hot seams and a paw on top.

import { withState, type Context } from '../view.ts';
import { along, crown, ellipse, fillStroke, glow, GOLD, INK, noGlow, outline } from './icon-tools.ts';

const RED = '#FF4A1C';
const RED2 = '#FF9A3C';
const CX = 0.5;
const BASE = 0.7;
/** Half the dome's width, and its height. */
const HW = 0.44;
const HH = 0.47;
/**
 * Factors for x offsets from CX: one set of numbers draws the left part with -1 and its mirror
 * image with 1.
 */
const SIDES = [-1, 1];

/**
 * Works on a square of 1 by 1 with y running down; `size` is needed for the glows alone. The order
 * is from back to front: the dome overlaps the feet of the ears, and paw, panel and clamps lie on
 * the dome.
 */
export function pintarMina(g: Context, size: number): void {
  withState(g, () => {
    g.lineJoin = 'round';
    ground(g, size);
    for (const side of SIDES) ear(g, side, size);
    dome(g, size);
    paw(g, size);
    panel(g);
    for (const side of SIDES) clamp(g, side);
    shine(g);
  });
}

function ground(g: Context, size: number): void {
  ellipse(g, CX, BASE + 0.05, 0.4, 0.085);
  g.fillStyle = 'rgba(0,0,0,0.45)';
  g.fill();
  ellipse(g, CX, BASE + 0.04, 0.43, 0.1);
  glow(g, 'rgba(255,170,40,0.9)', 0.05, size);
  g.strokeStyle = '#FFC53D';
  g.lineWidth = 0.016;
  g.stroke();
  // A shadow stays set until it is changed, so without this the ears would glow amber too.
  noGlow(g);
}

function ear(g: Context, side: number, size: number): void {
  outline(g, [[CX + 0.22 * side, BASE - 0.3], [CX + 0.33 * side, BASE - 0.6], [CX + 0.4 * side, BASE - 0.22]]);
  // The gradient's ends are mirrored along with the points, so both ears shade from their inner
  // edge to their outer one.
  const metal = along(g, [CX + 0.22 * side, 0], [CX + 0.4 * side, 0], ['#0C0D12', '#4A5062', '#14161D']);
  fillStroke(g, metal, INK, 0.018);
  outline(g, [[CX + 0.27 * side, BASE - 0.3], [CX + 0.33 * side, BASE - 0.5], [CX + 0.37 * side, BASE - 0.22]]);
  glow(g, RED, 0.04, size);
  g.fillStyle = RED2;
  g.fill();
  noGlow(g);
}

function dome(g: Context, size: number): void {
  const curve = (): void => {
    g.beginPath();
    g.moveTo(CX - HW, BASE);
    // A curve like this rises to three quarters of its control points' height: 0.75 * 1.25 * 0.47
    // is about 0.44, which puts the top near y = 0.26.
    g.bezierCurveTo(CX - HW, BASE - 1.25 * HH, CX + HW, BASE - 1.25 * HH, CX + HW, BASE);
  };
  curve();
  // Goes on from the curve's right end and runs through the lower half back to the left, which
  // gives the dome a rounded foot.
  g.ellipse(CX, BASE, HW, 0.085, 0, 0, Math.PI);
  g.closePath();
  const light = g.createLinearGradient(CX - HW, BASE - HH, CX + 0.7 * HW, BASE);
  light.addColorStop(0, '#5A6074');
  light.addColorStop(0.35, '#242836');
  light.addColorStop(0.8, '#0D0F15');
  light.addColorStop(1, '#050508');
  fillStroke(g, light, INK, 0.022);
  // The clip needs a state of its own, because the clamps reach 0.01 beyond the dome's side and
  // would be cut by it. This path closes straight along BASE, so the seams stay off the rounded
  // foot.
  withState(g, () => {
    curve();
    g.closePath();
    g.clip();
    seams(g, size);
  });
}

/**
 * Leaves its glow and round line ends set and relies on the `withState` around its call to undo
 * them.
 */
function seams(g: Context, size: number): void {
  g.strokeStyle = 'rgba(0,0,0,0.65)';
  g.lineWidth = 0.012;
  for (let k = -2; k <= 2; k++) {
    // Both ends overshoot on purpose of the clip: for k = 2 the line runs from (0.68, 0.24), above
    // the dome's top, to (0.9, 0.72), below BASE.
    outline(g, [[CX + 0.09 * k, BASE - 0.46], [CX + 0.2 * k, BASE + 0.02]], false);
    g.stroke();
  }
  glow(g, RED, 0.05, size);
  g.strokeStyle = RED2;
  g.lineWidth = 0.018;
  g.lineCap = 'round';
  for (const side of SIDES) {
    g.beginPath();
    g.moveTo(CX + 0.92 * HW * side, BASE - 0.07);
    g.quadraticCurveTo(CX + 0.55 * HW * side, BASE - 0.26, CX + 0.2 * HW * side, BASE - 0.24);
    g.stroke();
  }
  outline(g, [[CX - 0.7 * HW, BASE - 0.02], [CX + 0.7 * HW, BASE - 0.02]], false);
  g.stroke();
}

function paw(g: Context, size: number): void {
  const y = BASE - 0.3;
  ellipse(g, CX, y, 0.145, 0.07);
  glow(g, RED, 0.06, size);
  fillStroke(g, '#0A0B10', RED2, 0.016);
  // A weaker glow for the pads. They share one fill colour, set once, since `ellipse` replaces the
  // path but not the style.
  glow(g, RED, 0.04, size);
  g.fillStyle = '#FF6A2A';
  ellipse(g, CX, y + 0.012, 0.036, 0.022);
  g.fill();
  for (const [dx, dy] of [[-0.06, -0.02], [-0.022, -0.036], [0.022, -0.036], [0.06, -0.02]] as const) {
    ellipse(g, CX + dx, y + dy, 0.013, 0.01);
    g.fill();
  }
  noGlow(g);
}

function panel(g: Context): void {
  const y = BASE - 0.115;
  outline(g, [
    [CX - 0.1, y - 0.065], [CX + 0.1, y - 0.065], [CX + 0.125, y + 0.02],
    [CX + 0.085, y + 0.075], [CX - 0.085, y + 0.075], [CX - 0.125, y + 0.02],
  ]);
  fillStroke(g, '#11131A', INK, 0.014);
  crown(g, CX, y + 0.005, 0.14, 0.085);
  // The gradient spans 0.1 in height, a little more than the crown's 0.085, so the crown shows
  // nearly the full run of gold.
  g.fillStyle = along(g, [0, y - 0.045], [0, y + 0.055], GOLD);
  g.fill();
}

function clamp(g: Context, side: number): void {
  const x = CX + side * (HW - 0.025);
  g.beginPath();
  g.rect(x - 0.035, BASE - 0.115, 0.07, 0.115);
  // Not mirrored, unlike the ears: the gold runs from left to right on both clamps, as if lit from
  // one side.
  fillStroke(g, along(g, [x - 0.03, 0], [x + 0.03, 0], GOLD), INK, 0.012);
}

function shine(g: Context): void {
  const x = CX - 0.45 * HW;
  const y = BASE - 0.95 * HH;
  // The radius is just above the ellipse's 0.15, so the light has almost faded at the two long
  // ends.
  const light = g.createRadialGradient(x, y, 0, x, y, 0.16);
  light.addColorStop(0, 'rgba(255,255,255,0.55)');
  light.addColorStop(1, 'rgba(255,255,255,0)');
  g.beginPath();
  g.ellipse(x, y, 0.15, 0.07, -0.5, 0, 2 * Math.PI);
  g.fillStyle = light;
  g.fill();
}
