// Keeps the road free of scenery, and turns every track map the same way.

import { perto, segs } from './clearance/centreline.ts';
import { FOLGA, limpa } from './clearance/clearance.ts';
import { vistaMapa } from './map-view.ts';

export const pistaLivre = { limpa, perto, segs, FOLGA, vistaMapa };
export type Clearance = typeof pistaLivre;
