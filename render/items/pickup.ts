// An item box: a ring on the road, a shaft of light, and the item turning in the air above.

import type { Pickup } from '../../sim/pickups.ts';
import { baked } from '../baked.ts';
import { TUNE } from '../cars/tune.ts';
import { rgba } from '../colors.ts';
import { lightOf, shine, softDisc, stamp } from '../effects/light.ts';
import { oval } from '../shapes.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import { iconeDesenho, iconeEscuro, PICKUP_COLOR } from './icons.ts';
import { item3d, ITENS3D } from './spin.ts';

const GLOW = TUNE.pickupGlow;
/** Turns a second of the pictures from many sides. */
const TURNS = 0.21;
/** Side of an icon in pickup units; a picture's longer side is LARGER times that. */
const ICON = 4.4 * 0.54;
const LARGER = 1.15;
/** Copies of a flat icon that make its edge, and its thickness in icon sides. */
const LAYERS = 7;
const THICK = 0.16;

export function drawPickup(view: View, g: Context, box: Readonly<Pickup>): void {
  const { time } = view;
  const { s, x, z } = box;
  const unit = view.ppm * TUNE.pickupScale;
  const ground = view.toScreen(x, 0, z);
  if (!view.onScreen(ground, 6 * unit)) return;
  const center = view.toScreen(x, 1.75 + TUNE.pickupBob * Math.sin(2.6 * time + s), z);
  const color = PICKUP_COLOR[box.kind];
  const pulse = 0.5 + 0.5 * Math.sin(3.1 * time + s);
  const rr = unit * (1.25 + 0.12 * pulse);
  drawRing(g, ground, rr, unit, color, pulse);
  drawShaft(g, ground, center, unit, color);
  const side = ICON * unit;
  if (!drawTurning(g, box, center, side, time)) drawFlat(g, box, center, side, time);
  if (view.quality === 0) return;
  softDisc(view.gg, center.x, center.y, 1.7 * unit, color, (0.55 + 0.25 * pulse) * GLOW);
  oval(view.gg, ground.x, ground.y, 0.9 * rr, 0.38 * rr, rgba(color, 0.28 * GLOW));
}

function drawRing(g: Context, at: Point, rr: number, unit: number, color: string, pulse: number): void {
  const pool = baked(`ring ${color}`, 160, 68, (b) => {
    const light = b.createRadialGradient(80, 34, 28, 80, 34, 80);
    light.addColorStop(0, rgba(color, 0));
    light.addColorStop(0.72, rgba(color, 0.16 * GLOW));
    light.addColorStop(1, rgba(color, 0));
    oval(b, 80, 34, 80, 33.6, light);
  });
  g.drawImage(pool, at.x - rr, at.y - 0.425 * rr, 2 * rr, 0.85 * rr);
  g.strokeStyle = rgba(color, 0.55 + 0.3 * pulse);
  g.lineWidth = Math.max(1.5, 0.075 * unit);
  g.beginPath();
  g.ellipse(at.x, at.y, 0.8 * rr, 0.34 * rr, 0, 0, 2 * Math.PI);
  g.stroke();
}

function drawShaft(g: Context, ground: Point, top: Point, unit: number, color: string): void {
  const shaft = baked(`shaft ${color}`, 104, 64, (b) => {
    const light = b.createLinearGradient(0, 64, 0, 0);
    light.addColorStop(0, rgba(color, 0.3 * GLOW));
    light.addColorStop(1, rgba(color, 0));
    b.fillStyle = light;
    b.beginPath();
    b.moveTo(0, 64);
    b.lineTo(104, 64);
    b.lineTo(72, 0);
    b.lineTo(32, 0);
    b.fill();
    // Light has no hard sides.
    const soft = b.createLinearGradient(0, 0, 104, 0);
    for (const [place, alpha] of [[0, 0], [0.35, 1], [0.65, 1], [1, 0]] as const) soft.addColorStop(place, rgba('#000', alpha));
    b.globalCompositeOperation = 'destination-in';
    b.fillStyle = soft;
    b.fillRect(0, 0, 104, 64);
  });
  g.drawImage(shaft, ground.x - 0.52 * unit, top.y, 1.04 * unit, ground.y - top.y);
}

/** The item from the side that it now shows, fading into the next one; false while that picture is missing. */
function drawTurning(g: Context, { kind, s }: Readonly<Pickup>, at: Point, side: number, time: number): boolean {
  const views = ITENS3D[kind];
  if (!views) return false;
  const turn = TURNS * time + 0.37 * s;
  const place = (turn - Math.floor(turn)) * views;
  const now = Math.floor(place) % views;
  const image = item3d(kind, now);
  if (!image) return false;
  const w = LARGER * side;
  const h = w;
  g.drawImage(image, at.x - w / 2, at.y - h / 2, w, h);
  const blend = place - Math.floor(place);
  const next = blend > 0.02 ? item3d(kind, (now + 1) % views) : null;
  if (next) stamp(g, next, at.x - w / 2, at.y - h / 2, w, h, blend);
  if (kind === 'drop') {
    const lamp = lightOf('mine lamp', [
      [0, 'rgba(255,138,42,0.75)'],
      [1, 'rgba(255,90,10,0)'],
    ]);
    const r = 0.12 * side;
    shine(g, lamp, at.x - r, at.y - 0.13 * h - r, 2 * r, 2 * r, blinks(time, s));
  }
  return true;
}

/** The flat icon, seven times with a little shift, so that its turning shows an edge. */
function drawFlat(g: Context, { kind, s }: Readonly<Pickup>, at: Point, side: number, time: number): void {
  const icon = iconeDesenho(kind);
  if (!icon) return;
  const dark = iconeEscuro(kind, icon);
  const angle = kind === 'muzzo' ? 1.09 * time + 1.7 * s : 0.75 * Math.sin(1.9 * time + 1.7 * s);
  const cos = Math.cos(angle);
  const mirror = cos < 0 ? -1 : 1;
  const w = Math.abs(cos) * side;
  withState(g, () => {
    g.translate(at.x, at.y);
    g.scale(mirror, 1);
    for (let i = 0; i < LAYERS; i++) {
      const shift = -Math.sin(angle) * THICK * side * (i / (LAYERS - 1) - 0.5);
      g.drawImage(i < LAYERS - 1 ? dark : icon, shift - w / 2, -side / 2, w, side);
    }
  });
  if (kind === 'drop') {
    const lamp = lightOf('mine lamp, flat', [
      [0, 'rgba(255,58,26,0.95)'],
      [0.45, 'rgba(255,42,26,0.35)'],
      [1, 'rgba(255,26,10,0)'],
    ]);
    const r = 0.2 * side;
    shine(g, lamp, at.x - r, at.y - 0.02 * side - r, 2 * r, 2 * r, blinks(time, s));
  }
}

function blinks(time: number, s: number): number {
  return Math.sin(7 * time + s) > 0.1 ? 1 : 0.18;
}
