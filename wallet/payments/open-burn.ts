// Where the browser keeps a wallet's burn until the server has delivered.

export const openBurnKey = (payer: string): string => `znk.queima.${payer}`;
