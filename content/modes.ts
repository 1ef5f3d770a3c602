// The four ways to race, in the order in which they are offered.

export interface ModeDef {
  key: string;
  name: string;
  /** Fee of each player in base units of the token; 0 is free. */
  entry: number;
  /** Cars on the grid. */
  field: number;
  desc: string;
  /** Shares of the pot after the rake, winner first. */
  payout: number[] | null;
}

/** The house's share of a pot, in per cent. */
export const RAKE_PCT = 5;

export const MODES: Record<string, ModeDef> = {
  practice: {
    key: 'practice', name: 'PRACTICE', entry: 0, field: 4,
    desc: 'Free run. No wallet, no stakes, no glory.', payout: null,
  },
  duel: {
    key: 'duel', name: 'ZINKO DUEL', entry: 10_000_000_000, field: 2,
    desc: 'One on one. All or nothing.', payout: [1],
  },
  street: {
    key: 'street', name: 'STREET RACE', entry: 10_000_000_000, field: 4,
    desc: 'Four on the grid. Winner takes the pot minus rake.', payout: [1],
  },
  grandprix: {
    key: 'grandprix', name: 'ZINKO VIREZ OVIV', entry: 10_000_000_000, field: 6,
    desc: 'Full grid of six. Top three split the pot.', payout: [0.7, 0.2, 0.1],
  },
};
