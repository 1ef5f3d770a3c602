// How much larger than life the live sprites are drawn: the cars are, too, and a cat beside them must not look like a mouse.

/** Read at every call: the views from the car put the real sizes into it while they paint. */
export const spriteScales = { gente: 1.8, props: 1.45, aves: 1.5, arv: 1.12, arq: 1.05 };
export type SpriteScales = typeof spriteScales;
