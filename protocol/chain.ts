// Facts of the chain that are the same wherever the game is served. Addresses of ours are settings, see settings.ts.

export const CHAIN = {
  NETWORK: 'mainnet-beta',
  GENESIS_HASH: '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d',
  SYMBOL: '$MUZZO',
  /** One token is 10^6 base units. */
  DECIMALS: 6,
  TOKEN_2022: 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb',
  TOKEN_LEGACY: 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA',
  USDT_MINT: 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB',
  USDT_DECIMALS: 6,
} as const;
