// What a game server needs to build, run and check races; bundled to dist/core.mjs.
import { readSettings } from '../protocol/settings.ts';
import { solanaConfig } from '../protocol/solana.ts';

/** Those that the same build writes into its pages. */
declare const PAGE_SETTINGS: string;

export const ZNK_SOLANA = solanaConfig(readSettings(PAGE_SETTINGS, ''));
export { bordas as ZNK_BORDAS } from '../content/bordas.ts';
export { circuitos as ZNK_CIRCUITOS } from '../content/circuitos.ts';
export { content as ZNK_CONTENT } from '../content/content.ts';
export { pistaLivre as ZNK_PISTA_LIVRE } from '../content/pista-livre.ts';
export { dmath as ZNK_MATH } from '../maths/dmath.ts';
export { replay as ZNK_REPLAY } from '../sim/replay.ts';
export { sim as ZNK2 } from '../sim/sim.ts';
