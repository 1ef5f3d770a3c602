// Painted trees.

import type { Species } from '../../content/circuits/dress.ts';
import { dressOf } from '../../content/circuits/drawn.ts';
import { baked, type Picture } from '../../render/baked.ts';
import { css, mix, shade } from '../../render/colors.ts';
import { disc, strokeLine } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import { Rnd } from '../random.ts';

export interface TreeArt {
  readonly cv: Picture;
  /** Pixel of the trunk's foot. */
  ax: number;
  ay: number;
  /** Height in metres. */
  alt: number;
}

/** The kinds of tree that grow at a circuit, by their index. */
export interface TreeKinds {
  arvTipos: readonly TreeArt[];
}

/** Pixels for each metre of a painted tree: near trees are drawn larger than life. */
export const ARVORE_PPM = 34;

/** Metres of each picture. */
const SIZES: Record<Species, { w: number; h: number }> = {
  redonda: { w: 9, h: 11 },
  ipe: { w: 7, h: 11 },
  pinheiro: { w: 6, h: 15 },
  palmeira: { w: 8, h: 12 },
};

const PINK = ['#C2408B', '#D85BA4', '#B53A80', '#9E2F70'];
const GREENS = [
  ['#3A5E2A', '#466B30', '#2F5224', '#51773A'],
  ['#2E5A26', '#355F2A', '#3F6E31', '#25491F'],
];
const BARK = '#4E3A29';

/** Street circuits with palms. */
const PALM_STREETS = ['LONG BEACH', 'CENTRAL HARBOURFRONT', 'EIVISSA'];

/** The six kinds that stand on a circuit, by the `tipo` of a tree. */
export function treeKinds(street: boolean, name: string, circuit: string): TreeArt[] {
  const kinds = [...dressOf(circuit).trees];
  if (street) {
    kinds[2] = ['redonda', 7];
    if (!PALM_STREETS.some((place) => name.includes(place))) kinds[4] = ['pinheiro', 8];
  }
  return kinds.map(([species, seed]) => pintaArvore(species, seed));
}

function pintaArvore(species: Species, seed: number): TreeArt {
  // Every pine is the same one.
  const key = species === 'pinheiro' ? 'pine' : `${species} ${seed}`;
  const { w, h } = SIZES[species];
  const [wide, high] = [w * ARVORE_PPM, h * ARVORE_PPM];
  const foot = { ax: wide / 2, ay: high - 2 };
  return {
    get cv() {
      return baked(`tree ${key}`, wide, high, (g) => {
        g.translate(foot.ax, foot.ay);
        g.scale(ARVORE_PPM, ARVORE_PPM);
        const rnd = new Rnd(seed);
        if (species === 'pinheiro') pine(g);
        else if (species === 'palmeira') palm(g, rnd);
        else crown(g, rnd, w, species === 'ipe' ? PINK : GREENS[seed % 2]!);
      });
    },
    ...foot,
    alt: h,
  };
}

/** Seven tiers of branches, each a fringe of needles that is light on the left. */
function pine(g: Context): void {
  const rnd = new Rnd(77);
  g.fillStyle = '#4A3424';
  g.fillRect(-0.25, -4, 0.5, 4);
  for (let k = 0; k < 7; k++) {
    const y = -(3 + 1.55 * k);
    const w = 2.7 - 0.32 * k;
    const color = k % 2 ? '#24452A' : '#2D5532';
    g.fillStyle = color;
    g.beginPath();
    g.moveTo(-w * 0.86, y + 0.35);
    g.lineTo(0, y - 1.6);
    g.lineTo(w * 0.86, y + 0.35);
    g.closePath();
    g.fill();
    for (let i = 0; i < 190; i++) {
      const t = Math.sqrt(rnd.next());
      const side = rnd.range(-1, 1);
      const x = side * w * t;
      const top = y - 1.6 + 2.1 * t;
      const light = 0.62 - 0.5 * side - 0.35 * (1 - t) + rnd.range(-0.22, 0.22);
      g.strokeStyle = css(mix(mix(color, '#000000', 0.45), '#7FA862', Math.min(0.85, Math.max(0, light * 0.75))));
      g.lineWidth = rnd.range(0.05, 0.1);
      g.beginPath();
      g.moveTo(x, top - 0.1);
      g.lineTo(x + side * 0.42, top + rnd.range(0.22, 0.5));
      g.stroke();
    }
  }
}

function palm(g: Context, rnd: Rnd): void {
  const top = { x: 0.2, y: -9.2 };
  for (const [width, color] of [[0.36, '#5B4733'], [0.2, '#8C7154']] as const) {
    g.strokeStyle = color;
    g.lineWidth = width;
    g.beginPath();
    g.moveTo(width === 0.2 ? -0.05 : 0, 0);
    g.quadraticCurveTo(0.6, -5, top.x, top.y);
    g.stroke();
  }
  const fronds = Array.from({ length: 9 }, (_, f) => ({
    f,
    a: -Math.PI / 2 + (f - 4) * 0.42 + rnd.range(-0.1, 0.1),
    length: rnd.range(2.6, 3.4),
  }));
  // The outer ones hang behind the ones that stand up.
  fronds.sort((a, b) => Math.abs(b.f - 4) - Math.abs(a.f - 4));
  for (const { f, a, length } of fronds) {
    const bend = { x: top.x + 0.6 * length * Math.cos(a), y: top.y + 0.6 * length * Math.sin(a) - 0.5 };
    const tip = { x: top.x + length * Math.cos(a), y: top.y + length * Math.sin(a) + 0.9 };
    const color = f % 2 ? '#2F6B2A' : '#3E8435';
    for (let i = 2; i <= 44; i++) {
      const t = i / 44;
      const x = (1 - t) ** 2 * top.x + 2 * t * (1 - t) * bend.x + t * t * tip.x;
      const y = (1 - t) ** 2 * top.y + 2 * t * (1 - t) * bend.y + t * t * tip.y;
      const leaf = 0.85 * Math.sin(Math.PI * (0.12 + 0.86 * t)) + 0.1;
      const along = { x: (tip.x - top.x) / length, y: 0.35 };
      for (const side of [-1, 1]) {
        const light = (side < 0 ? 1.25 : 0.78) * (1.12 - 0.1 * f * 0.5) * rnd.range(0.88, 1.12);
        strokeLine(g, { x, y }, { x: x + along.x * leaf * 0.5 + side * 0.12, y: y + leaf * (side < 0 ? 0.25 : 0.75) }, shade(color, light), 0.07);
      }
    }
    g.strokeStyle = shade(color, 1.35);
    g.lineWidth = 0.07;
    g.beginPath();
    g.moveTo(top.x, top.y);
    g.quadraticCurveTo(bend.x, bend.y, tip.x, tip.y);
    g.stroke();
  }
}

interface Clump {
  x: number;
  y: number;
  r: number;
  color: string;
}

/** A round crown: clumps of leaves, lit from the upper left, shaded below. */
function crown(g: Context, rnd: Rnd, width: number, palette: readonly string[]): void {
  g.fillStyle = BARK;
  g.fillRect(-0.22, -4.2, 0.44, 4.2);
  g.fillStyle = 'rgba(255,230,190,0.16)';
  g.fillRect(-0.22, -4.2, 0.14, 4.2);
  strokeLine(g, { x: 0, y: -3 }, { x: -1.2, y: -5 }, BARK, 0.18);
  strokeLine(g, { x: 0, y: -3.4 }, { x: 1.3, y: -5.2 }, BARK, 0.18);
  const clumps = Array.from({ length: 26 }, (_, i) => ({
    x: rnd.range(-1, 1) * 0.34 * width,
    y: -6.4 + rnd.range(-1, 1) * 2.1,
    r: rnd.range(1, 1.9),
    color: palette[i % 4]!,
  }));
  for (const { x, y, r, color } of clumps) disc(g, x, y, r * 0.93, shade(color, 0.62));
  // The upper clumps lie before the lower ones, as seen from above.
  clumps.sort((a, b) => b.y - a.y);
  for (const clump of clumps) leaves(g, rnd, clump, width);
}

/** Steps from the shaded to the sunlit leaves of a clump; all leaves of one step are one shape. */
const TONES = 7;

function leaves(g: Context, rnd: Rnd, { x, y, r, color }: Clump, width: number): void {
  const dark = mix(color, '#0C1C0A', 0.42);
  const bright = mix(color, '#F6F48E', 0.52);
  // How far to the light the whole clump lies in its crown.
  const lit = 0.5 - (0.42 * x) / (0.34 * width) - 0.3 * ((y + 6.4) / 2.1);
  const tones: { x: number; y: number }[][] = Array.from({ length: TONES }, () => []);
  for (let i = 0; i < 58 * r * r; i++) {
    const a = rnd.range(0, 2 * Math.PI);
    const out = Math.sqrt(rnd.next()) * 1.06;
    const dx = Math.cos(a) * out;
    const dy = Math.sin(a) * out;
    const light = Math.min(1, Math.max(0, 0.3 + 0.35 * lit - 0.28 * dx - 0.38 * dy + rnd.range(-0.2, 0.2)));
    tones[Math.round(light * (TONES - 1))]!.push({ x: x + dx * r, y: y + dy * r });
  }
  tones.forEach((tone, i) => {
    const light = i / (TONES - 1);
    g.fillStyle = css(light < 0.5 ? mix(dark, color, light * 2) : mix(color, bright, light * 2 - 1));
    g.beginPath();
    for (const leaf of tone) {
      const long = rnd.range(0.11, 0.21);
      const turn = rnd.range(0, 3);
      g.moveTo(leaf.x + Math.cos(turn) * long, leaf.y + Math.sin(turn) * long);
      g.ellipse(leaf.x, leaf.y, long, long * 0.62, turn, 0, 2 * Math.PI);
    }
    g.fill();
  });
}
