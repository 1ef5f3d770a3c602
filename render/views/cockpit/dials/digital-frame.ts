// The lit frame behind the wheel of a car without round gauges: revs as an arc, and figures in boxes.

import { clamp } from '../../../../maths/numbers.ts';
import { stops } from '../../../colors.ts';
import { withState, type Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import type { Box, DigitalFrame, Placing } from '../cabins.ts';
import type { GaugeReadings } from '../state.ts';
import { flashes, isOilLow, shownRevs } from './unit.ts';

const FONT = "'Chakra Petch', 'Unbounded', sans-serif";
const GROUND = '#03080d';
const RADIAN = Math.PI / 180;

/**
 * Moves the origin to the placing and scales by k, so that the boxes and radii of Q stay in the
 * units of Q. The helpers that write text get k as well, because they work out sizes or gaps in
 * pixels and must undo the scale. The arc goes first, so a box that overlaps it stays readable.
 */
export function quadroWhale(g: Context, Q: DigitalFrame, { x: ix, y: iy, k }: Placing, P: GaugeReadings): void {
  const flash = flashes(P.rpm, cam.tempo);
  withState(g, () => {
    g.translate(ix, iy);
    g.scale(k, k);
    paintArc(g, Q, P.rpm, flash);
    boxed(g, Q.vel, String(Math.round(P.vel)), 0.62, '#fff', k);
    if (Q.rpm) boxed(g, Q.rpm, String(shownRevs(P.rpm)), 0.9, '#fff', k);
    boxed(g, Q.marcha, P.mc, 0.8, flash ? '#7fb6ff' : '#ffd21e', k);
    // Text, unit and alarm for each channel that Q.canais can name. The alarm limits are strict:
    // water at exactly 110 is still normal. Mixture is shown as a ratio to 14.7, so an afr of 14.7
    // reads 1.00 and 13.2 reads 0.90.
    const shown = {
      agua: [String(Math.round(P.agua)), '°C', P.agua > 110],
      oleo: [P.oleo.toFixed(1), 'bar', isOilLow(P)],
      turbo: [P.turbo.toFixed(2), 'bar', P.turbo > 1.7],
      afr: [(P.afr / 14.7).toFixed(2), 'λ', false],
    } as const;
    for (const [channel, ...box] of Q.canais) {
      const [number, unit, alarm] = shown[channel];
      measured(g, box, number, unit, alarm ? '#ff3b30' : '#eafcff', k);
    }
  });
}

/**
 * Angles come in degrees. A stroke lies half on each side of its path, so the middle radius with
 * the full width fills the ring: radii 80 and 100 give a stroke 20 wide at 90.
 */
function paintArc(g: Context, { c: [cx, cy], r: [inner, outer], a: [from, to] }: DigitalFrame, rpm: number, flash: boolean): void {
  const wide = outer - inner;
  const arc = (share: number, color: string | CanvasGradient, width: number): void => {
    g.strokeStyle = color;
    g.lineWidth = width;
    g.beginPath();
    g.arc(cx, cy, (inner + outer) / 2, from * RADIAN, (from + (to - from) * share) * RADIAN);
    g.stroke();
  };
  arc(1, 'rgba(4,10,16,.92)', wide);
  // The colors run from left to right over the whole ring, not along the arc, so a spot keeps its
  // color while the revs move past it.
  const across = g.createLinearGradient(cx - outer, 0, cx + outer, 0);
  if (flash) stops(across, [0, '#3c8cff'], [1, '#7fb6ff']);
  else stops(across, [0, '#1fb8ff'], [0.65, '#31e0ff'], [0.8, '#ffd21e'], [1, '#ff2a20']);
  // The lower limit leaves a sliver of light at standstill, and the upper one keeps the arc from
  // running past its end.
  const share = clamp(rpm, 0.002, 1);
  // Two wide faint strokes glow much cheaper than a blur.
  arc(share, 'rgba(49,208,255,.14)', wide + 9);
  arc(share, 'rgba(49,208,255,.2)', wide + 3);
  arc(share, across, 0.7 * wide);
}

/** A figure over the painted one. Sizes are whole screen pixels. */
function boxed(g: Context, [x0, y0, x1, y1]: Box, text: string, high: number, color: string, k: number): void {
  const [w, h] = [x1 - x0, y1 - y0];
  g.fillStyle = GROUND;
  g.fillRect(x0, y0, w, h);
  // The size is rounded in pixels after scaling, then divided by k because the canvas multiplies
  // it again: h 20, k 1.5 and high 0.8 give 24, set as a 16px font.
  const size = Math.max(5, Math.round(h * k * high));
  g.font = `800 ${size / k}px ${FONT}`;
  const { width } = g.measureText(text);
  // Width grows in step with size, so one division finds the size that fits: 24 with a text 48
  // wide in a box of 40 becomes 19.2, floored to 19. At the minimum of 4 a long text may still
  // stick out.
  if (width > 0.96 * w) g.font = `800 ${Math.max(4, Math.floor((0.96 * size * w) / width)) / k}px ${FONT}`;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillStyle = color;
  g.fillText(text, (x0 + x1) / 2, y0 + 0.55 * h);
}

/** A number and its smaller unit, at one size in all boxes. */
function measured(g: Context, [x0, y0, x1, y1]: Box, number: string, unit: string, color: string, k: number): void {
  g.fillStyle = GROUND;
  g.fillRect(x0, y0, x1 - x0, y1 - y0);
  const font = (px: number): string => `800 ${px}px ${FONT}`;
  g.font = font(10.5);
  const wide = g.measureText(number).width + 1.2;
  g.font = font(6.5);
  // One factor shrinks number, gap and unit together, and never enlarges them. A box 30 wide with
  // 25 for number and gap and 10 for the unit gives 29.1 / 35, about 0.83.
  const fit = Math.min(1, (0.97 * (x1 - x0)) / (wide + g.measureText(unit).width));
  g.textAlign = 'left';
  g.textBaseline = 'alphabetic';
  g.fillStyle = color;
  const [x, y] = [x0 + 1 / k, y1 - 1.6];
  g.font = font(10.5 * fit);
  g.fillText(number, x, y);
  g.font = font(6.5 * fit);
  g.fillText(unit, x + wide * fit, y);
}
