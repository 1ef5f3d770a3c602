// The round scales on the display units.

import { clamp } from '../../../../maths/numbers.ts';
import { stops } from '../../../colors.ts';
import { disc } from '../../../shapes.ts';
import type { Context } from '../../../view.ts';
import { txtFt } from './lettering.ts';
import { angleOf, SWEEP } from './scales.ts';

/** Radians of light behind the pointer. */
const TAIL = 1.1;

function arc(g: Context, cx: number, cy: number, r: number, from: number, to: number, color: string | CanvasGradient, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  g.arc(cx, cy, r, from, to);
  g.stroke();
}

export function ray(g: Context, cx: number, cy: number, angle: number, from: number, to: number, color: string, width: number): void {
  const [x, y] = [Math.cos(angle), Math.sin(angle)];
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  g.moveTo(cx + x * from, cy + y * from);
  g.lineTo(cx + x * to, cy + y * to);
  g.stroke();
}

/** What stands still: `passos` numbered steps, red from the share `vermelho` of the way on, 0 for none. */
export function dialFundo(g: Context, cx: number, cy: number, r: number, passos: number, rotulo: (i: number) => string, vermelho: number): void {
  disc(g, cx, cy, r, stops(g.createRadialGradient(cx, cy, 0.5 * r, cx, cy, 1.02 * r), [0, '#0a1220'], [1, '#05080f']));
  arc(g, cx, cy, r, angleOf(0), angleOf(1), 'rgba(170,200,240,.55)', Math.max(1, 0.022 * r));
  if (vermelho) arc(g, cx, cy, 0.76 * r, angleOf(vermelho), angleOf(1) - 0.12, 'rgba(200,20,20,.85)', 0.24 * r);
  for (let i = 0; i <= 2 * passos; i++) {
    const angle = angleOf(i / (2 * passos));
    if (i % 2 === 1) {
      ray(g, cx, cy, angle, 0.92 * r, 0.99 * r, 'rgba(255,255,255,.5)', Math.max(0.7, 0.016 * r));
      continue;
    }
    ray(g, cx, cy, angle, 0.88 * r, 0.99 * r, '#fff', Math.max(0.7, 0.028 * r));
    const [x, y] = [cx + 0.73 * r * Math.cos(angle), cy + 0.73 * r * Math.sin(angle) + 0.06 * r];
    txtFt(g, rotulo(i / 2), x, y, 0.16 * r, '#fff', { larg: 0.28 * r, peso: 700 });
  }
}

/** What moves: the pointer at the share `f` and the light behind it, in "red,green,blue". */
export function dialVivo(g: Context, cx: number, cy: number, r: number, f: number, cor: string): void {
  const angle = angleOf(clamp(f, 0, 1));
  const before = g.globalCompositeOperation;
  g.globalCompositeOperation = 'lighter';
  g.fillStyle = stops(g.createRadialGradient(cx, cy, 0.58 * r, cx, cy, r), [0, `rgba(${cor},0)`], [1, `rgba(${cor},.85)`]);
  g.beginPath();
  const tail = Math.max(SWEEP.from, angle - TAIL);
  g.arc(cx, cy, 0.99 * r, tail, angle);
  g.arc(cx, cy, 0.58 * r, angle, tail, true);
  g.fill();
  g.globalCompositeOperation = before;
  ray(g, cx, cy, angle, 0.6 * r, r, '#fff', Math.max(1.2, 0.045 * r));
  disc(g, cx, cy, 0.56 * r, '#060a12');
  arc(g, cx, cy, 0.56 * r, 0, 2 * Math.PI, 'rgba(150,180,220,.6)', Math.max(1, 0.02 * r));
}

/** An arc of a scale that is no circle of light. */
export const dialArc = arc;
