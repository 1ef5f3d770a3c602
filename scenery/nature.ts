// What grows where: the soil, the undergrowth and the trees of each circuit.

import type { Species } from './trees/art.ts';

export interface Nature {
  /** Bare or dry patches in the grass, and how strongly they show. */
  soil: string;
  bare: number;
  /** Leaves of low bushes, from dark to light. */
  leaves: readonly [string, string, string];
  /** Grass that stands among them. */
  blades: string;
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
  soil: '#7A6A3C',
  bare: 0.25,
  leaves: ['#23401C', '#3B6129', '#6B8F3E'],
  blades: '#8DA650',
  grassy: 0.3,
  trees: MIXED,
};

const CIRCUITS: Record<string, Nature> = {
  cota: { ...GREEN, soil: '#C2AE6C', bare: 0.75, leaves: ['#3A4A24', '#59692F', '#8C9350'], blades: '#CDBE7C', grassy: 0.65, trees: NORTHERN },
  interlagos: { ...GREEN, soil: '#8E5B38', bare: 0.3 },
  spa: { ...GREEN, soil: '#3C4A22', bare: 0.35, leaves: ['#16301A', '#2A4E26', '#4F7A36'], blades: '#6F9444', trees: SPRUCES },
  silverstone: { ...GREEN, soil: '#8A9150', bare: 0.3, trees: NORTHERN },
  zandvoort: { ...GREEN, soil: '#DCCB9C', bare: 1, leaves: ['#4C5A36', '#74804C', '#A3A768'], blades: '#D3CC94', grassy: 0.7, trees: NORTHERN },
  monza: { ...GREEN, soil: '#6E6432', bare: 0.3, trees: NORTHERN },
  'yas-marina': { ...GREEN, soil: '#D2B98A', bare: 0.9, leaves: ['#3F5430', '#5F7A3C', '#94A65C'], blades: '#BDB978', trees: PALMS },
  imola: { ...GREEN, soil: '#8B8344', bare: 0.35, trees: NORTHERN },
};

export function natureOf(circuit: string): Nature {
  return Object.hasOwn(CIRCUITS, circuit) ? CIRCUITS[circuit] : GREEN;
}
