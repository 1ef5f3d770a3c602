// Words over the race: texts that rise from the road, and what the drivers shout.

import type { Vehicle } from '../../sim/vehicle.ts';
import { rgba } from '../colors.ts';
import { iso } from '../projection.ts';
import { withState, type Context, type GroundPoint, type View } from '../view.ts';
import type { FloatingText, SpeechBubble, Stage } from './stage.ts';

const TEXTS_AT_ONCE = 20;
const BUBBLES_AT_ONCE = 6;
/** Seconds. */
const TEXT_LIFE = 1.5;
const BUBBLE_LIFE = 1.9;
/** Shares of the frame's height that a bubble's letters take, and the least that they and other words take of the page, in its pixels. */
const BUBBLE_SHARE = 1 / 66;
const LEAST = 12;
/** Metres above the road at which a text begins, and by which it rises: it stays under the bubbles. */
const RISE = { from: 2.8, by: 1.5 };
/** Size of its letters against those of names, and of its dark rim against them. */
const LOUD = 1.4;
const RIM = 0.24;
/** Metres on the screen within which one word would lie on another: across and down. */
const TEXT_ROOM = { x: 5, y: 1 };
const BUBBLE_ROOM = { x: 9, y: 2 };
const BUBBLE_FONT = "700 12px 'Chakra Petch',sans-serif";

/** Height of the letters over the race, in pixels of the frame. */
export const textSize = ({ dot, ppm }: Pick<View, 'dot' | 'ppm'>): number => Math.round(Math.max(LEAST * dot, 0.7 * ppm));

/** Lets a text rise from a point of the road. */
export function float(stage: Stage, x: number, z: number, text: string, color?: string): void {
  const row = freeRow(stage.floaters, { x, z }, TEXT_ROOM);
  stage.floaters.push({ x, z, row, text, color: color || '#FFF', life: TEXT_LIFE });
  if (stage.floaters.length > TEXTS_AT_ONCE) stage.floaters.shift();
}

/** Puts a speech bubble over a car, in place of the one that it has. */
export function say(stage: Stage, car: Vehicle, text: string, color?: string): void {
  stage.bubbles = stage.bubbles.filter((bubble) => bubble.car !== car);
  const row = freeRow(stage.bubbles.map(({ car: { x, z }, row }) => ({ x, z, row })), car, BUBBLE_ROOM);
  stage.bubbles.push({ car, row, text: String(text).toUpperCase(), color: color || '#FFF', life: BUBBLE_LIFE });
  if (stage.bubbles.length > BUBBLES_AT_ONCE) stage.bubbles.shift();
}

/** The lowest row that no other words near this place have. It is theirs for good: nothing jumps while cars pass each other. */
function freeRow(others: readonly (GroundPoint & { row: number })[], { x, z }: GroundPoint, room: typeof TEXT_ROOM): number {
  const taken = others.filter((other) => {
    const apart = iso(other.x - x, 0, other.z - z);
    return Math.abs(apart.x) < room.x && Math.abs(apart.y) < room.y;
  });
  let row = 0;
  while (taken.some((other) => other.row === row)) row++;
  return row;
}

export function stepTexts(stage: Stage, dt: number): void {
  stage.floaters = aged(stage.floaters, dt);
  stage.bubbles = aged(stage.bubbles, dt);
}

export function drawFloaters(stage: Stage, g: Context): void {
  if (stage.floaters.length + stage.bubbles.length === 0) return;
  g.textAlign = 'center';
  g.font = `700 ${LOUD * textSize(stage)}px 'Chakra Petch',sans-serif`;
  g.lineJoin = 'round';
  // The newest first: older ones come to lie on top.
  for (let i = stage.floaters.length - 1; i >= 0; i--) drawText(stage, g, stage.floaters[i]!);
  for (let i = stage.bubbles.length - 1; i >= 0; i--) drawBubble(stage, g, stage.bubbles[i]!);
  g.textAlign = 'left';
}

function aged<Thing extends { life: number }>(things: Thing[], dt: number): Thing[] {
  if (things.length === 0) return things;
  for (const thing of things) thing.life -= dt;
  return things.filter((thing) => thing.life > 0);
}

function drawText(view: View, g: Context, { x, z, row, text, color, life }: FloatingText): void {
  const at = view.toScreen(x, RISE.from + RISE.by * (1 - (life / TEXT_LIFE) ** 3), z);
  const alpha = Math.min(1, life / 0.6);
  const size = LOUD * textSize(view);
  const y = at.y + 1.2 * size * row;
  g.strokeStyle = rgba('#08060F', 0.9 * alpha);
  g.lineWidth = RIM * size;
  g.strokeText(text, at.x, y);
  g.fillStyle = rgba(color, alpha);
  g.fillText(text, at.x, y);
}

function drawBubble(view: View, g: Context, { car, row, text, color, life }: SpeechBubble): void {
  const at = view.toScreen(car.x, 5.4, car.z);
  const alpha = Math.min(1, life / 0.45);
  const size = Math.max(view.H * BUBBLE_SHARE, LEAST * view.dot) / 12;
  const scale = size * pop(BUBBLE_LIFE - life);
  withState(g, () => {
    g.translate(at.x, at.y - (14 + 30 * row) * size);
    g.scale(scale, scale);
    g.globalAlpha = alpha;
    g.font = BUBBLE_FONT;
    traceBubble(g, (g.measureText(text).width + 18) / 2, 22);
    g.fillStyle = 'rgba(8,6,16,.88)';
    g.fill();
    const ink = rgba(color, alpha);
    g.strokeStyle = ink;
    g.lineWidth = 2;
    g.shadowColor = color;
    g.shadowBlur = 10;
    g.stroke();
    g.shadowBlur = 0;
    g.fillStyle = ink;
    g.fillText(text, 0, -7);
  });
}

/** Size of a bubble at an age in seconds: it springs in past its full size and settles. */
function pop(age: number): number {
  if (age < 0.14) return (1.18 * age) / 0.14;
  if (age < 0.24) return 1.18 - (0.18 * (age - 0.14)) / 0.1;
  return 1;
}

/** A box that stands on the origin, `half` its width, with round corners and a tail. */
function traceBubble(g: Context, half: number, height: number): void {
  const r = 6;
  g.beginPath();
  g.moveTo(-half + r, -height);
  g.lineTo(half - r, -height);
  g.quadraticCurveTo(half, -height, half, -height + r);
  g.lineTo(half, -r);
  g.quadraticCurveTo(half, 0, half - r, 0);
  g.lineTo(5, 0);
  g.lineTo(0, 7);
  g.lineTo(-5, 0);
  g.lineTo(-half + r, 0);
  g.quadraticCurveTo(-half, 0, -half, -r);
  g.lineTo(-half, -height + r);
  g.quadraticCurveTo(-half, -height, -half + r, -height);
  g.closePath();
}
