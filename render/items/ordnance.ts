// What lies on the road: mines and oil.

import type { Ordnance } from '../../sim/weapons.ts';
import { baked, type Picture } from '../baked.ts';
import { rgba } from '../colors.ts';
import { shine, stamp } from '../effects/light.ts';
import { disc, oval } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import { iconeDesenho } from './icons.ts';

const RED = '#FF2A1A';

export function drawOrdnance(view: View, g: Context, thing: Readonly<Ordnance>): void {
  const at = view.toScreen(thing.x, 0.25, thing.z);
  if (!view.onScreen(at)) return;
  if (thing.kind === 'slick') drawSlick(g, at, view.ppm);
  else drawMine(view, g, at, thing);
}

function drawSlick(g: Context, { x, y }: Point, unit: number): void {
  oval(g, x, y, 1.5 * unit, 0.72 * unit, 'rgba(9,7,16,0.86)');
  oval(g, x, y, unit, 0.46 * unit, rgba('#9B5BFF', 0.35));
  g.beginPath();
  g.ellipse(x, y, 1.5 * unit, 0.72 * unit, 0, 0, 2 * Math.PI);
  g.strokeStyle = rgba('#C9A6FF', 0.5);
  g.lineWidth = Math.max(1, 0.06 * unit);
  g.stroke();
}

function drawMine(view: View, g: Context, at: Point, mine: Readonly<Ordnance>): void {
  const { ppm, time } = view;
  const arming = mine.arm > 0;
  const blink = arming ? stutter(time) : 0.55 + 0.45 * Math.sin(7 * time);
  if (!arming) {
    const reach = mine.def.radius * ppm;
    g.beginPath();
    g.ellipse(at.x, at.y + 0.2 * ppm, reach, reach / 2, 0, 0, 2 * Math.PI);
    g.strokeStyle = rgba(RED, 0.22 + 0.16 * blink);
    g.lineWidth = Math.max(1.5, 0.09 * ppm);
    g.stroke();
    g.fillStyle = rgba(RED, 0.05 + 0.07 * blink);
    g.fill();
  }
  const side = 2.3 * ppm;
  const icon = iconeDesenho('drop');
  if (icon) stamp(g, icon, at.x - side / 2, at.y - 0.66 * side, side, side, arming ? 0.55 + 0.45 * blink : 1);
  shine(g, lamp(), at.x - 0.6 * side, at.y - 0.6 * side, 1.2 * side, 0.76 * side, blink);
  if (view.quality > 0) disc(view.gg, at.x, at.y - 0.18 * side, 0.9 * ppm, rgba(RED, 0.55 * blink));
}

/** About six flashes a second. */
function stutter(time: number): number {
  return Math.sin(38 * time) > 0 ? 0.95 : 0.12;
}

/** The red light over a mine, 1.2 by 0.76 of its side. */
function lamp(): Picture {
  return baked('mine light', 120, 76, (g) => {
    const light = g.createRadialGradient(60, 38, 0, 60, 38, 52);
    light.addColorStop(0, 'rgba(255,58,26,0.3)');
    light.addColorStop(0.6, 'rgba(255,42,26,0.1)');
    light.addColorStop(1, 'rgba(255,26,10,0)');
    oval(g, 60, 38, 60, 38, light);
  });
}
