// All circuits: a new one is a folder beside this file, and a line here.

import type { Circuit } from './circuit.ts';
import { cota } from './cota/circuit.ts';
import { imola } from './imola/circuit.ts';
import { interlagos } from './interlagos/circuit.ts';
import { monza } from './monza/circuit.ts';
import { silverstone } from './silverstone/circuit.ts';
import { spa } from './spa/circuit.ts';
import { yasMarina } from './yas-marina/circuit.ts';
import { zandvoort } from './zandvoort/circuit.ts';
import excelLondon from './excel-london/line.json' with { type: 'json' };
import hongKongCentral from './hong-kong-central/line.json' with { type: 'json' };
import ibiza from './ibiza/line.json' with { type: 'json' };
import jamsil from './jamsil/line.json' with { type: 'json' };
import longBeach from './long-beach/line.json' with { type: 'json' };
import redHook from './red-hook/line.json' with { type: 'json' };
import tokyoBigSight from './tokyo-big-sight/line.json' with { type: 'json' };
import type { CircuitDef } from './line.ts';

/** Street circuits: no race runs on them, but the registry keeps them. */
const STREETS: readonly CircuitDef[] = [longBeach, redHook, excelLondon, tokyoBigSight, jamsil, hongKongCentral, ibiza];

export const CIRCUITS: readonly Circuit[] = [interlagos, monza, spa, silverstone, cota, yasMarina, imola, zandvoort];

/** In the order in which a season unlocks them. */
export const SEASON: readonly Circuit[] = [...CIRCUITS].sort((a, b) => a.track.stage - b.track.stage);

const [first, ...others] = CIRCUITS.map(({ line }) => line);
/** Every centreline, in the order in which the published registry lists them. */
export const LINES: readonly CircuitDef[] = [first!, ...STREETS, ...others];
