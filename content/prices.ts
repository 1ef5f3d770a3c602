// What players burn for upgrades, cars and names, and what coins earn. Amounts are base units: a token is 1,000,000.

export const UPGRADE_KEYS = ['engine', 'tires', 'armor', 'nitro'] as const;

export const QUEIMA = {
  porNivel: 250_000_000,
  maxNivel: 5,
  chaves: [...UPGRADE_KEYS] as string[],
  duracaoMs: 86_400_000,
};

/** A car of one's own, kept for good; `gratis` cars are free for each wallet. */
export const VEICULO = Object.freeze({ precoRaw: 5_000_000_000, gratis: 1 });

export const TROCA_NICK_RAW = 1_000_000_000_000;

/** Paid to the winner for each coin picked up, for at most `teto` coins. */
export const MUZZO_BONUS = Object.freeze({ porItemRaw: '100000000', teto: 50 });

/** Price of a set of upgrade levels; -1 refuses it, so that a forged set never gets a price. */
export function custoQueima(levels: unknown): number {
  if (typeof levels !== 'object' || levels === null) return 0;
  let total = 0;
  for (const [key, value] of Object.entries(levels)) {
    const level = Number(value);
    if (!QUEIMA.chaves.includes(key) || !Number.isInteger(level)) return -1;
    if (level < 0 || level > QUEIMA.maxNivel) return -1;
    total += level * QUEIMA.porNivel;
  }
  return total;
}
