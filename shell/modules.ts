// Publishes the units under the names by which they find each other, in load order.
import { bordas } from '../content/bordas.ts';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { pistaLivre } from '../content/pista-livre.ts';
import { dmath } from '../sim/dmath.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';

globalThis.ZNK_MATH = dmath;
globalThis.ZNK2 = sim;
globalThis.ZNK_CIRCUITOS = circuitos;
globalThis.ZNK_CONTENT = content;
globalThis.ZNK_REPLAY = replay;
globalThis.ZNK_PISTA_LIVRE = pistaLivre;
globalThis.ZNK_BORDAS = bordas;
