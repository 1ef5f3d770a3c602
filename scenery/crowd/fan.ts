// One cat of the crowd, in strip pixels.

import { poly } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import { Rnd } from '../random.ts';

export type FanSide = 'front' | 'back' | 'profile';

const FURS = ['#E59A4E', '#F1EDE4', '#8F929B', '#3B3A42', '#D9B98C', '#7A563D'] as const;
/** Yellow and green stand twice, so they come up twice as often. */
const CAMISAS = [
  '#FFD21F', '#FFD21F', '#1F9D4A', '#1F9D4A', '#FFFFFF', '#1B3FA0', '#D62828', '#111111', '#F2F2F2', '#FF7A00',
  '#2BB673', '#FFE066', '#3A86FF', '#8338EC', '#E9C46A',
] as const;
/**
 * Drawn independently of the fur, so equal positions in the two lists don't belong together. One
 * colour stands twice and comes up in a third of the draws.
 */
const MARKS = ['#B96A2B', '#F7F3EA', '#5E616B', '#24232A', '#A97F4F', '#F7F3EA'] as const;
const CAPS = ['#FFD21F', '#1F9D4A', '#D62828', '#111', '#FFF'] as const;

/**
 * Drawn once by `seatFans` and only read by `paintFan`, so a person keeps the same looks through
 * all frames.
 */
export interface Fan {
  x: number;
  fur: string;
  shirt: string;
  mark: string;
  /** Colour of the cap, if there is one. */
  cap: string | null;
  /**
   * Matters in frame 4 alone, where its owner waves it while the others cheer.
   */
  flag: boolean;
  /**
   * Matters in frame 2 alone.
   */
  phone: boolean;
  /** How far this one goes along with every movement, 0 to 1. */
  mexe: number;
  /**
   * Factor on the body's height, from 0.9 up to 1.1.
   */
  alto: number;
  /**
   * Factor on the body's width, from 0.85 up to 1.2.
   */
  gordo: number;
}

/** The people of a row up to `length` strip pixels, the same for the same seed. */
export function seatFans(seed: number, length: number): Fan[] {
  // The whole row hangs on the order of the draws below: one draw more, fewer or moved changes the
  // people after it.
  const rnd = new Rnd(seed);
  const fans: Fan[] = [];
  // The step comes before the seat, so the first one lies between 14.5 and 19.5. A length of 2 or
  // less gives an empty row.
  for (let x = 2; x < length; ) {
    x += 12.5 + 5 * rnd.next();
    // An empty seat still goes through the draws that follow and leaves a gap in the row.
    const empty = rnd.next() < 0.11;
    const [fur, shirt, mark] = [rnd.pick(FURS), rnd.pick(CAMISAS), rnd.pick(MARKS)];
    const capped = rnd.next() < 0.25;
    const [flag, phone] = [rnd.next() < 0.22, rnd.next() < 0.12];
    const [mexe, alto, gordo] = [rnd.next(), 0.9 + 0.2 * rnd.next(), 0.85 + 0.35 * rnd.next()];
    // The cap's colour is drawn only for a taken seat whose owner wears one.
    if (!empty) fans.push({ x, fur, shirt, mark, cap: capped ? rnd.pick(CAPS) : null, flag, phone, mexe, alto, gordo });
  }
  return fans;
}

/** One person around `x`, with the feet on `floor`; profiles look to the right. */
export function paintFan(g: Context, fan: Fan, x: number, floor: number, frame: number, side: FanSide): void {
  const { fur, shirt, mexe, alto, gordo } = fan;
  // Frames 0 and 1 show people seated, those from 2 on standing.
  const stands = frame >= 2;
  const height = (stands ? 19 : 11) * alto;
  const half = (side === 'profile' ? 3.2 : 4) * gordo;
  // Splits the row by `mexe`, so it doesn't move as one: in frame 3 some rise 3 pixels and the
  // others 1, in frame 1 only the first group rises.
  const raise = frame === 3 ? (mexe < 0.5 ? 3 : 1) : frame === 1 && mexe < 0.5 ? 1 : 0;
  // The last term leaves room for the legs. With `alto` 1, a seated body in frame 0 spans floor −
  // 17 to floor − 6, a standing one in frame 2 floor − 23 to floor − 4.
  const top = floor - height - raise - (stands ? 4 : 6);
  const waves = frame === 4 && fan.flag;
  const cheers = frame === 3 || (frame === 4 && !fan.flag);

  // Legs: dark trousers, and the knees of those who sit.
  g.fillStyle = '#2A2F3A';
  // Someone seated in profile needs a thigh reaching forward and a shin below the knee; otherwise
  // one block does. Both ways end one pixel below the floor.
  if (side === 'profile' && !stands) {
    g.fillRect(x - half * 0.8, top + height - 3, half + 6.5, 3.6);
    g.fillRect(x + 4.6, top + height - 2, 2.6, floor + 3 - top - height);
  } else {
    g.fillRect(x - half * 0.8, top + height - 1, half * 1.6, floor + 2 - top - height);
  }
  if (cheers) {
    // The arms share 3 pixels of extra reach, so they rise unevenly: with `mexe` 0.2 the hands are
    // 7.6 and 9.4 above `top`.
    arm(g, fur, x - half, top + 2, x - half - 3, top - 7 - 3 * mexe);
    arm(g, fur, x + half, top + 2, x + half + 3, top - 7 - 3 * (1 - mexe));
  }
  // Covers the upper end of the legs and the shoulders of raised arms. The resting arms come later
  // because they lie on the shirt.
  paintShirt(g, shirt, x, top, half, height);
  if (side === 'profile') {
    if (!cheers) arm(g, fur, x - 0.5, top + height * 0.3, x + half + 1.4, top + height * 0.72);
  } else if (!cheers && side === 'front') {
    arm(g, fur, x - half + 0.6, top + height * 0.62, x - half * 0.35, top + height * 0.86);
    // Left out for someone waving, since the flag is on this side.
    if (!waves) arm(g, fur, x + half - 0.6, top + height * 0.62, x + half * 0.35, top + height * 0.86);
  }
  if (frame === 2 && fan.phone) {
    arm(g, fur, x + half, top + 3, x + half + 2, top - 4);
    g.fillStyle = '#111';
    g.fillRect(x + half, top - 8, 4, 5);
    g.fillStyle = '#BFE3FF';
    // The lit screen faces its owner, so it shows only from behind.
    if (side === 'back') g.fillRect(x + half + 0.6, top - 7.4, 2.8, 3.6);
  }
  if (side === 'back') paintTail(g, fur, x, floor);
  // The head's half height is 4, so its centre 4 above `top` sets the chin right on the shirt.
  paintHead(g, fan, x, top - 4, side);
  if (waves) paintFlag(g, x, top, mexe);
}

function arm(g: Context, fur: string, x0: number, y0: number, x1: number, y1: number): void {
  g.strokeStyle = fur;
  g.lineWidth = 2;
  g.lineCap = 'round';
  g.beginPath();
  g.moveTo(x0, y0);
  g.lineTo(x1, y1);
  g.stroke();
}

function paintShirt(g: Context, shirt: string, x: number, top: number, half: number, height: number): void {
  const shape = (from: number, to: number): void => {
    g.beginPath();
    g.roundRect(from, top, to - from, height, [2.4, 2.4, 0.6, 0.6]);
    g.fill();
  };
  g.fillStyle = shirt;
  shape(x - half, x + half);
  g.fillStyle = 'rgba(0,0,0,0.2)';
  shape(x + half - 2, x + half);
  g.fillStyle = 'rgba(255,255,255,0.22)';
  g.fillRect(x - half + 1, top, 2 * half - 3, 1.2);
}

/** Taller than wide, since a row is stretched along the screen. */
function paintHead(g: Context, { fur, mark, cap }: Fan, x: number, y: number, side: FanSide): void {
  // Angles run clockwise from the right, as the canvas has it: −π/2 to π/2 fills the right half, π
  // to 2π the upper one.
  const oval = (color: string, cx: number, cy: number, rx: number, ry: number, from = 0, to = 2 * Math.PI): void => {
    g.fillStyle = color;
    g.beginPath();
    g.ellipse(cx, cy, rx, ry, 0, from, to);
    g.fill();
  };
  const ear = (color: string, at: number, wide: number, high: number): void => {
    g.fillStyle = color;
    // The tip lies a quarter further out than the base, so the ears spread: a base at 2 has its
    // tip at 2.5.
    poly(g, [{ x: x + at - wide, y: y - 2 }, { x: x + at + wide, y: y - 2 }, { x: x + at * 1.25, y: y - 2 - high }]);
  };
  const ears = side === 'profile' ? [-0.9] : [-2, 2];
  for (const at of ears) ear(fur, at, 1.6, 4.8);
  if (side !== 'back') for (const at of ears) ear('#E8A79B', at, 0.7, 3);
  // Painted over the ears, so that it hides their lower edge.
  oval(fur, x, y, 3.4, 4, 0);
  oval('rgba(0,0,0,0.12)', x, y, 3.4, 4, -0.5 * Math.PI, 0.5 * Math.PI);
  // A patch on the crown, the muzzle and the eyes.
  oval(mark, x, y - 1.4, 1.3, 2.4, Math.PI, 2 * Math.PI);
  const looks = side === 'profile' ? 2.2 : 0;
  if (side !== 'back') {
    oval('#F6EFE4', x + looks, y + 1.7, 1.7, 1.4);
    g.fillStyle = '#1B1A20';
    for (const eye of side === 'front' ? [-1.9, 1.1] : [1.1]) g.fillRect(x + eye, y - 0.6, 0.9, 1.6);
  }
  if (!cap) return;
  oval(cap, x, y - 1.5, 3.2, 3, Math.PI, 2 * Math.PI);
  g.fillStyle = cap;
  // From the front the brim sticks out on both sides, in profile only forwards; from behind there
  // is none.
  if (side === 'front') g.fillRect(x - 3.8, y - 2, 7.6, 1.3);
  if (side === 'profile') g.fillRect(x, y - 2.2, 5, 1.2);
}

function paintTail(g: Context, fur: string, x: number, floor: number): void {
  g.strokeStyle = fur;
  g.lineWidth = 1.7;
  g.beginPath();
  g.moveTo(x, floor - 7);
  g.quadraticCurveTo(x + 6, floor - 3, x + 6.5, floor - 10);
  g.stroke();
}

function paintFlag(g: Context, x: number, top: number, mexe: number): void {
  g.strokeStyle = '#ddd';
  g.lineWidth = 1;
  g.beginPath();
  g.moveTo(x + 3, top + 4);
  g.lineTo(x + 4, top - 16);
  g.stroke();
  // The cloth starts at the upper end of the pole, and `mexe` sets it one pixel lower for some, so
  // neighbouring flags don't line up.
  const left = x + 4;
  const y = top - 17 + (mexe < 0.5 ? 1 : 0);
  g.fillStyle = '#1F9D4A';
  g.fillRect(left, y, 13, 9);
  g.fillStyle = '#FFD21F';
  poly(g, [{ x: left + 6.5, y: y + 1 }, { x: left + 12, y: y + 4.5 }, { x: left + 6.5, y: y + 8 }, { x: left + 1, y: y + 4.5 }]);
  g.fillStyle = '#1B3FA0';
  g.beginPath();
  g.arc(left + 6.5, y + 4.5, 2.2, 0, 2 * Math.PI);
  g.fill();
}
