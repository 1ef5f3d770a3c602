// Marshals and photographers at the corners. A race with live sprites has cats of `dressing/people.ts` in their places.

import { ISO_H } from '../../render/projection.ts';
import { disc, oval, poly } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import { isFar, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import { groundAt } from '../track/segments.ts';
import type { Air } from '../weather/weather.ts';

/**
 * Places a marshal and a photographer near each corner, where the wall leaves room, and draws them
 * as small cats built from blocks, discs and lines. Placement leaves flash and flag time at zero;
 * drawing only reads them to choose the pose. A figure is measured in metres from its feet, with
 * one scale across and another, foreshortened, for heights. Parts are painted from back to front,
 * so their order matters.
 */
export interface TracksidePerson {
  x: number;
  z: number;
  d: number;
  tipo: 'fiscal' | 'foto';
  /** Brightness of the photographer's flash. */
  flash: number;
  /** Seconds that the marshal still waves. */
  bandeira: number;
}

/** Metres: along the lap from the corner's point, beyond the wall, and the least room to any other stretch of the wall. */
const MARSHAL = { tipo: 'fiscal', along: 25, out: 3.2, room: 2 } as const;
const PHOTOGRAPHER = { tipo: 'foto', along: 34, out: 2.6, room: 1.5 } as const;

/** Metres along the lap to the next place that will do, in the order tried. */
const SHIFTS = [0, 6, -6, 12, -12, 18, -18] as const;

export function placePeople({ tr, circ, free }: Pick<Site, 'tr' | 'circ' | 'free'>): TracksidePerson[] {
  const people: TracksidePerson[] = [];
  // A circuit without listed corners gets nobody.
  for (const { s } of circ.curvas ?? []) {
    const past = s * tr.length + MARSHAL.along;
    // The remainder wraps a point beyond the finish to the start of the lap: with 1000 samples on
    // 5000 metres, 5015 metres gives sample 3. Both people stand on the side chosen here.
    const side = isFar(tr.tan[Math.round((past / tr.length) * tr.n) % tr.n]!, 1) ? 1 : -1;
    for (const { tipo, along, out, room } of [MARSHAL, PHOTOGRAPHER]) {
      // The marshal is tried at 25, 31, 19, 37, 13, 43 and 7 metres past the corner's point,
      // always at the same distance from the road's middle.
      const places = SHIFTS.map((shift) => groundAt(tr, s * tr.length + along + shift, side * (tr.halfWidth + out)));
      const place = places.find((at) => free.isFree(at, { wall: room }));
      // When none of the seven places is free, that person is left out and the other is still
      // tried.
      if (place) people.push({ ...place, d: place.x + place.z, tipo, flash: 0, bandeira: 0 });
    }
  }
  return people;
}

const DRESS = {
  fiscal: { suit: '#FF7A00', dark: '#D65F00', legs: '#1E2430', hat: '#F4F4F0' },
  foto: { suit: '#2B2F38', dark: '#1B1E25', legs: '#1E2430', hat: '#14161B' },
} as const;
const FUR = '#E0A05C';

export function desenhaPessoa({ R, t }: Surface & Pick<Air, 't'>, g: Context, person: TracksidePerson): void {
  const s = R.toScreen(person.x, 0, person.z);
  // The margins, in pixels, keep a figure whose feet are just outside the picture but whose body
  // or flag may reach into it.
  if (s.x < -40 || s.x > R.W + 40 || s.y < -60 || s.y > R.H + 60) return;
  const P = R.ppm;
  // Pixels for a metre of height; P is for a metre across. Mixing them up would stretch or squash
  // the figure.
  const k = ISO_H * P;
  const { suit, dark, legs, hat } = DRESS[person.tipo];
  /** A block between two heights in metres; `from` and `to` are across, in metres of the screen. */
  const block = (color: string, from: number, to: number, low: number, high: number): void => {
    g.fillStyle = color;
    g.fillRect(s.x + from * P, s.y - high * k, (to - from) * P, (high - low) * k);
  };

  oval(g, s.x, s.y, 0.35 * P, 0.17 * P, 'rgba(0,0,0,0.25)');
  block(legs, -0.16, -0.02, 0, 0.85);
  block(legs, 0.02, 0.16, 0, 0.85);
  // The suit starts at 0.8, below the legs' top at 0.85, so no gap opens at the waist.
  block(suit, -0.22, 0.22, 0.8, 1.5);
  block(dark, 0.1, 0.22, 0.8, 1.5);
  if (person.tipo === 'fiscal') for (const height of [0.95, 1.2]) block('#F1F5C8', -0.22, 0.22, height, height + 0.07);
  for (const ear of [-0.11, 0.11]) {
    const [x, y] = [s.x + ear * P, s.y - 1.78 * k];
    g.fillStyle = FUR;
    // The tip leans outwards by 0.4 of the ear's offset: an ear at 0.11 has its tip at 0.154. The
    // head, painted next, hides the foot of the ear.
    poly(g, [{ x: x - 0.07 * P, y }, { x: x + 0.07 * P, y }, { x: x + 0.4 * ear * P, y: y - 0.22 * k }]);
  }
  disc(g, s.x, s.y - 1.68 * k, 0.16 * P, FUR);
  g.fillStyle = hat;
  g.beginPath();
  // Only the upper half circle, a little wider than the head's 0.16, so that the hat covers its
  // top.
  g.arc(s.x, s.y - 1.72 * k, 0.175 * P, Math.PI, 2 * Math.PI);
  g.fill();

  const limb = (color: string, x0: number, y0: number, x1: number, y1: number): void => {
    g.strokeStyle = color;
    g.lineWidth = 0.1 * P;
    g.beginPath();
    g.moveTo(s.x + x0 * P, s.y - y0 * k);
    g.lineTo(s.x + x1 * P, s.y - y1 * k);
    g.stroke();
  };
  if (person.tipo === 'foto') {
    limb(suit, -0.2, 1.4, 0.08, 1.5);
    limb(dark, 0.2, 1.38, 0.22, 1.5);
    g.fillStyle = '#111';
    g.fillRect(s.x - 0.05 * P, s.y - 1.62 * k, 0.38 * P, 0.18 * P);
    if (person.flash > 0) paintFlash(g, s.x + 0.3 * P, s.y - 1.55 * k, P, person.flash);
  } else if (person.bandeira > 0) {
    // Swings between -0.35 and 0.35. The arm stays still; only the pole's tip and the cloth move.
    const swing = Math.sin(14 * t) * 0.35;
    limb(suit, 0.18, 1.42, 0.26, 1.6);
    limb(suit, -0.2, 1.42, -0.27, 0.95);
    waveYellow(g, s.x, s.y, P, k, swing);
  } else {
    limb(suit, -0.2, 1.42, -0.26, 0.92);
    limb(dark, 0.2, 1.42, 0.26, 0.92);
  }
}

function waveYellow(g: Context, x: number, y: number, P: number, k: number, swing: number): void {
  const top = { x: x + (0.45 + 0.3 * swing) * P, y: y - 2.3 * k };
  g.strokeStyle = '#DDD';
  g.lineWidth = Math.max(1, 0.04 * P);
  g.beginPath();
  g.moveTo(x + 0.2 * P, y - 1.4 * k);
  g.lineTo(top.x, top.y);
  g.stroke();
  g.fillStyle = '#FFD400';
  // The cloth's width goes from 0.35 to 1.05 metres with the swing, as if it turned towards the
  // viewer and away, while the free edge dips and rises a little.
  const end = top.x + (0.7 + swing) * P;
  const dip = 0.12 * swing * P;
  poly(g, [top, { x: end, y: top.y + dip }, { x: end, y: top.y + dip + 0.45 * P }, { x: top.x, y: top.y + 0.45 * P }]);
}

function paintFlash(g: Context, x: number, y: number, P: number, flash: number): void {
  const light = g.createRadialGradient(x, y, 0, x, y, 1.2 * P);
  light.addColorStop(0, `rgba(255,255,255,${flash.toFixed(2)})`);
  light.addColorStop(1, 'rgba(255,255,255,0)');
  g.fillStyle = light;
  // The rectangle must hold the whole glow of radius 1.2; its corners stay clear because the
  // gradient has ended there.
  g.fillRect(x - 1.3 * P, y - 1.2 * P, 2.6 * P, 2.4 * P);
}
