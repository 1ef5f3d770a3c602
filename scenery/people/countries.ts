// The countries of the circuits: their colours and their flags.

import type { SceneDef } from '../../content/circuits/scene.ts';
import { baked, type Picture } from '../../render/baked.ts';
import { disc, poly } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';

/**
 * Holds a pair of colours for each known country code and paints its flag into a small picture.
 * Both lookups accept only the tables' own keys and fall back to Brazil, so callers get a result
 * for an unknown code too. The designs paint from back to front on one fixed canvas size, and
 * three small helpers lay the plain fields and bands that several of them start from.
 */
export type CountryColors = readonly [string, string];

const JAPAN_RED = '#BC002D';

const CORES_PAIS: Record<string, CountryColors> = {
  BR: ['#1F9D4A', '#FFD21F'],
  US: ['#B22234', '#3C3B6E'],
  GB: ['#C8102E', '#012169'],
  JP: [JAPAN_RED, '#F4F4F0'],
  KR: ['#CD2E3A', '#0047A0'],
  HK: ['#DE2910', '#F4F4F0'],
  ES: ['#AA151B', '#F1BF00'],
  BE: ['#C8102E', '#FDDA24'],
  NL: ['#F36C21', '#21468B'],
  IT: ['#008C45', '#CD212A'],
  AE: ['#00732F', '#C8102E'],
};

/** A country's colours; those of Brazil for a country that the table does not know. */
export function countryColors(code: string): CountryColors {
  // A plain object also inherits names such as "toString"; the own-key test keeps those from
  // passing as countries.
  return (Object.hasOwn(CORES_PAIS, code) && CORES_PAIS[code]) || CORES_PAIS.BR!;
}

/** Pixels of every flag. */
const W = 60;
/**
 * Many designs use plain pixel positions, such as the centre at 30, 21, so a change of size means
 * changing them too.
 */
const H = 42;

const DESIGNS: Record<string, (g: Context) => void> = {
  BR(g) {
    field(g, '#1F9D4A');
    g.fillStyle = '#FFD21F';
    poly(g, [{ x: 30, y: 4 }, { x: 55, y: 21 }, { x: 30, y: 38 }, { x: 5, y: 21 }]);
    disc(g, 30, 21, 10, '#1B3FA0');
    g.strokeStyle = '#FFFFFF';
    g.lineWidth = 2;
    g.beginPath();
    // Canvas angles grow clockwise, so negative ones lie above the centre at 34, 35. The band
    // enters the disc near 21, 24 and leaves it near 40, 19.
    g.arc(34, 35, 17, -2.45, -1.2);
    g.stroke();
  },
  US(g) {
    for (let k = 0; k < 13; k++) {
      g.fillStyle = k % 2 === 0 ? '#B22234' : '#FFFFFF';
      // A stripe is 42 / 13, about 3.23 pixels, high. The extra half pixel closes the seam and is
      // painted over by the next stripe.
      g.fillRect(0, (k * H) / 13, W, H / 13 + 0.5);
    }
    g.fillStyle = '#3C3B6E';
    g.fillRect(0, 0, 0.42 * W, (7 * H) / 13);
    g.fillStyle = '#FFFFFF';
    // Five columns by four rows: k = 7 lands in column 2, row 1, at 12, 7.5.
    for (let k = 0; k < 20; k++) g.fillRect(2 + 5 * (k % 5), 2 + 5.5 * Math.floor(k / 5), 1.6, 1.6);
  },
  GB(g) {
    field(g, '#012169');
    // The wide white goes under the narrow red and leaves 2.5 pixels of white on either side. The
    // upright cross must follow, since it covers the diagonals.
    for (const [color, width] of [['#FFFFFF', 8], ['#C8102E', 3]] as const) {
      g.strokeStyle = color;
      g.lineWidth = width;
      g.beginPath();
      g.moveTo(0, 0);
      g.lineTo(W, H);
      g.moveTo(W, 0);
      g.lineTo(0, H);
      g.stroke();
    }
    for (const [color, width] of [['#FFFFFF', 14], ['#C8102E', 8]] as const) {
      g.fillStyle = color;
      g.fillRect((W - width) / 2, 0, width, H);
      g.fillRect(0, (H - width) / 2, W, width);
    }
  },
  JP(g) {
    field(g, '#F4F4F0');
    disc(g, 30, 21, 12, JAPAN_RED);
  },
  KR(g) {
    field(g, '#F4F4F0');
    // From π the arc runs over the top, from 0 under the bottom; the fill closes each half along
    // the diameter.
    for (const [color, from] of [['#CD2E3A', Math.PI], ['#0047A0', 0]] as const) {
      g.fillStyle = color;
      g.beginPath();
      g.arc(30, 21, 10, from, from + Math.PI);
      g.fill();
    }
    g.fillStyle = '#111';
    for (const [x, y] of [[9, 7], [45, 7], [9, 29], [45, 29]] as const) for (const bar of [0, 2.6, 5.2]) g.fillRect(x, y + bar, 6, 1.6);
  },
  HK(g) {
    field(g, '#DE2910');
    g.fillStyle = '#FFFFFF';
    for (let k = 0; k < 5; k++) {
      // Petals stand 72 degrees apart, and the -90 points the first one up, with its centre at 30,
      // 15. The same angle turns the ellipse so that its length points outwards.
      const a = ((k * 72 - 90) * Math.PI) / 180;
      g.beginPath();
      g.ellipse(30 + 6 * Math.cos(a), 21 + 6 * Math.sin(a), 5, 2.4, a, 0, 2 * Math.PI);
      g.fill();
    }
  },
  ES(g) {
    field(g, '#AA151B');
    g.fillStyle = '#F1BF00';
    g.fillRect(0, 10.5, W, 21);
  },
  BE: (g) => upright(g, ['#111111', '#FDDA24', '#EF3340']),
  IT: (g) => upright(g, ['#008C45', '#F4F5F0', '#CD212A']),
  NL: (g) => level(g, ['#AE1C28', '#FFFFFF', '#21468B']),
  AE(g) {
    level(g, ['#00732F', '#FFFFFF', '#111111']);
    g.fillStyle = '#C8102E';
    // Painted after the bands, which span the full width and would otherwise cover it.
    g.fillRect(0, 0, W / 4, H);
  },
};

function field(g: Context, color: string): void {
  g.fillStyle = color;
  g.fillRect(0, 0, W, H);
}

function upright(g: Context, colors: readonly string[]): void {
  colors.forEach((color, k) => {
    g.fillStyle = color;
    g.fillRect((k * W) / colors.length, 0, W / colors.length, H);
  });
}

function level(g: Context, colors: readonly string[]): void {
  colors.forEach((color, k) => {
    g.fillStyle = color;
    g.fillRect(0, (k * H) / colors.length, W, H / colors.length);
  });
}

/** The national flag, as the stands fly it. */
export function nationalFlag({ bandeira: code = 'BR' }: Pick<SceneDef, 'bandeira'>): Picture {
  // An unknown code gets Brazil's design but is still baked under its own name.
  return baked(`flag ${code}`, W, H, (Object.hasOwn(DESIGNS, code) && DESIGNS[code]) || DESIGNS.BR!);
}
