// The scene of each circuit, by its id.

import type { SceneTable } from '../scene-def.ts';
import { cota } from './cota.ts';
import { imola } from './imola.ts';
import { interlagos } from './interlagos.ts';
import { monza } from './monza.ts';
import { silverstone } from './silverstone.ts';
import { spa } from './spa.ts';
import { yasMarina } from './yas-marina.ts';
import { zandvoort } from './zandvoort.ts';

export const cenas: SceneTable = { cota, interlagos, spa, silverstone, zandvoort, monza, 'yas-marina': yasMarina, imola };
