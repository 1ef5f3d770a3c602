// What grows at each circuit, and how its road has aged.

import type { Species } from './trees/art.ts';

export interface Nature {
  /** Laid thinly over the asphalt: sun, dust, sand. */
  road: string;
  /** Colour of the open grass where it isn't the ground colour of the track's palette, and of mown grass. */
  grass?: string;
  lawn: string;
  /** Mown in stripes everywhere. */
  mown?: boolean;
  /** Bare or dry patches in the grass, and how strongly they show. */
  soil: string;
  bare: number;
  /** Ground between the bushes. */
  floor: string;
  /** Leaves of low bushes, from dark to light. */
  leaves: readonly [string, string, string];
  /** Grass that stands among them. */
  blades: string;
  flowers?: string;
  /** Share of the undergrowth that is grass instead of bushes. */
  grassy: number;
  /** Species and seed of the six kinds of tree; the first two are the most frequent. */
  trees: readonly (readonly [Species, seed: number])[];
}

const MIXED: Nature['trees'] = [['redonda', 1], ['redonda', 2], ['ipe', 3], ['pinheiro', 4], ['palmeira', 5], ['redonda', 6]];
/** Where neither palms nor pink crowns grow. */
const NORTHERN: Nature['trees'] = [['redonda', 1], ['redonda', 2], ['redonda', 7], ['pinheiro', 4], ['pinheiro', 8], ['redonda', 6]];
const SPRUCES: Nature['trees'] = [['redonda', 1], ['pinheiro', 4], ['redonda', 7], ['pinheiro', 4], ['pinheiro', 8], ['redonda', 6]];
const PALMS: Nature['trees'] = [['palmeira', 5], ['palmeira', 9], ['palmeira', 10], ['redonda', 4], ['palmeira', 5], ['palmeira', 9]];

const GREEN: Nature = {
  road: 'rgba(170,150,140,0.08)',
  lawn: '#5A9239',
  soil: '#7A6A3C',
  bare: 0.25,
  floor: '#3A5A28',
  leaves: ['#28481F', '#4A7532', '#8DB255'],
  blades: '#A3BE62',
  grassy: 0.3,
  trees: MIXED,
};

const CIRCUITS: Record<string, Nature> = {
  cota: { ...GREEN, road: 'rgba(222,206,184,0.15)', grass: '#A79A4E', lawn: '#A8A050', soil: '#CDB873', bare: 0.8, floor: '#8C8A48', leaves: ['#44552A', '#6C7E3A', '#A5AB63'], blades: '#DCCD8C', grassy: 0.6, trees: NORTHERN },
  interlagos: { ...GREEN, road: 'rgba(132,84,66,0.16)', grass: '#629A40', soil: '#A4582F', bare: 0.62 },
  spa: { ...GREEN, road: 'rgba(18,26,42,0.24)', grass: '#538C3A', lawn: '#5C9440', soil: '#4E5A2A', bare: 0.25, floor: '#2F5226', leaves: ['#1C3B1E', '#376330', '#6E9E4A'], blades: '#86B055', flowers: '#E9E4F2', trees: SPRUCES },
  silverstone: { ...GREEN, road: 'rgba(196,204,214,0.15)', mown: true, grass: '#609A42', lawn: '#67A043', soil: '#A3A95E', bare: 0.3, flowers: '#F4F1DC', trees: NORTHERN },
  zandvoort: { ...GREEN, road: 'rgba(222,194,140,0.17)', grass: '#A3A468', lawn: '#9AA25C', soil: '#E6D6A8', bare: 1, floor: '#C2B27C', leaves: ['#5C6A3E', '#869257', '#B7BB7C'], blades: '#E2DCA4', grassy: 0.72, trees: NORTHERN },
  monza: { ...GREEN, road: 'rgba(40,44,40,0.16)', flowers: '#CF9A3C', grass: '#689C3E', soil: '#8C7A3A', bare: 0.5, floor: '#42602A', trees: NORTHERN },
  'yas-marina': { ...GREEN, road: 'rgba(40,54,96,0.24)', grass: '#7CAA4A', lawn: '#6FA544', soil: '#DCC494', bare: 0.9, floor: '#B79F6C', leaves: ['#3F5E30', '#679042', '#A9C46C'], blades: '#CFCB86', flowers: '#D2559A', trees: PALMS },
  imola: { ...GREEN, grass: '#72A642', lawn: '#74A845', soil: '#B0A45C', bare: 0.5, flowers: '#E8433A', trees: NORTHERN },
};

export function natureOf(circuit: string): Nature {
  return Object.hasOwn(CIRCUITS, circuit) ? CIRCUITS[circuit] : GREEN;
}
