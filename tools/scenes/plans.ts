// The plans of all circuits.

import { cota } from './plans/cota.ts';
import { imola } from './plans/imola.ts';
import { interlagos } from './plans/interlagos.ts';
import { monza } from './plans/monza.ts';
import { silverstone } from './plans/silverstone.ts';
import { spa } from './plans/spa.ts';
import { yasMarina } from './plans/yas-marina.ts';
import { zandvoort } from './plans/zandvoort.ts';
import type { Plan } from './plan.ts';

/**
 * Gathers the circuits' plans into one read-only list, each under an id of its own; a new plan
 * joins it only once it is imported and entered here.
 */
export const PLANS: readonly Plan[] = [cota, interlagos, spa, silverstone, zandvoort, monza, yasMarina, imola];
