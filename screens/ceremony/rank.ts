// The ladder of ranks: what a total of rank points is called.

/** Rank points of one division. */
const BAND = 150;
const DIVISIONS = ['III', 'II', 'I'];
/** From the bottom up, each with its picture. The last one has no divisions and no end. */
const TIERS = [
  ['BRONZE', 'crown3'],
  ['SILVER', 'crown2'],
  ['GOLD', 'crown'],
  ['PLATINUM', 'crown2'],
  ['DIAMOND', 'shield'],
  ['LEGEND', 'crown'],
] as const;
const TOP = TIERS.length - 1;

export interface Rank {
  /** Divisions climbed so far, also beyond the top. */
  i: number;
  /** Tier, from 0. */
  pat: number;
  nome: string;
  /** What the next one is called. */
  prox: string;
  /** Bounds of the division in points, and the share of it that is done. */
  ini: number;
  fim: number;
  f: number;
}

export function rank(rp: number): Rank {
  const points = Math.max(0, rp);
  const i = Math.floor(points / BAND);
  const pat = tierOf(i);
  const ini = i * BAND;
  const f = pat === TOP ? 1 : (points - ini) / BAND;
  return { i, pat, nome: nameOf(i), prox: pat === TOP ? 'MAX' : nameOf(i + 1), ini, fim: ini + BAND, f };
}

/** Key of a tier's picture. */
export const tierArt = (pat: number): (typeof TIERS)[number][1] => TIERS[pat]![1];

const tierOf = (i: number): number => Math.min(TOP, Math.floor(i / DIVISIONS.length));

function nameOf(i: number): string {
  const tier = tierOf(i);
  const [name] = TIERS[tier]!;
  return tier === TOP ? name : `${name} ${DIVISIONS[i % DIVISIONS.length]}`;
}
