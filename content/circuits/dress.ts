// What a circuit wears: what grows there, how its road has aged, what people put up behind the guard-rail.

export type Species = 'redonda' | 'ipe' | 'pinheiro' | 'palmeira';

/** What fills a stretch of ground behind the rail. */
export type Use = 'bank' | 'terrace' | 'camp' | 'stalls' | 'hedge' | 'bales' | 'fences';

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

export interface Roadside {
  /** What people wear. */
  shirts: readonly string[];
  /** Tents, canopies, parasols. */
  canvas: readonly string[];
  /** Shares of the lap; the rest stays open. */
  plots: Partial<Record<Use, number>>;
  /** Yachts lie in its water. */
  harbour?: true;
  /** Painted on the ground behind the kerbs. Metres of its width, and of road until the next colour; without them the colours lie side by side. */
  verge?: { colors: readonly string[]; wide: number; long?: number };
}

export interface Dress extends Nature, Roadside {}

const MIXED: Nature['trees'] = [['redonda', 1], ['redonda', 2], ['ipe', 3], ['pinheiro', 4], ['palmeira', 5], ['redonda', 6]];
/** Where neither palms nor pink crowns grow. */
export const NORTHERN: Nature['trees'] = [['redonda', 1], ['redonda', 2], ['redonda', 7], ['pinheiro', 4], ['pinheiro', 8], ['redonda', 6]];
export const SPRUCES: Nature['trees'] = [['redonda', 1], ['pinheiro', 4], ['redonda', 7], ['pinheiro', 4], ['pinheiro', 8], ['redonda', 6]];
export const PALMS: Nature['trees'] = [['palmeira', 5], ['palmeira', 9], ['palmeira', 10], ['redonda', 4], ['palmeira', 5], ['palmeira', 9]];

/** Shirts of a mixed crowd, and of one that came for one team. */
export const ANY = ['#D62828', '#FFFFFF', '#1B3FA0', '#111111', '#FFD21F', '#3A86FF', '#F2F2F2', '#2BB673'];
export const RED = ['#D4121A', '#D4121A', '#E2231A', '#B80F16', '#D4121A', '#FFD21F', '#FFFFFF', '#111111'];

/** A circuit without a dress of its own, and what all others vary. */
export const PLAIN: Dress = {
  road: 'rgba(170,150,140,0.08)',
  lawn: '#5A9239',
  soil: '#7A6A3C',
  bare: 0.25,
  floor: '#3A5A28',
  leaves: ['#28481F', '#4A7532', '#8DB255'],
  blades: '#A3BE62',
  grassy: 0.3,
  trees: MIXED,
  shirts: ANY,
  canvas: ANY,
  plots: { bank: 0.2 },
};
