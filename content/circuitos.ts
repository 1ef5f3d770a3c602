// The fifteen circuits, by id. `content.ts` moves their start lines before anyone races on them.

import interlagos from './circuits/interlagos.json' with { type: 'json' };
import longBeach from './circuits/long-beach.json' with { type: 'json' };
import redHook from './circuits/red-hook.json' with { type: 'json' };
import excelLondon from './circuits/excel-london.json' with { type: 'json' };
import tokyoBigSight from './circuits/tokyo-big-sight.json' with { type: 'json' };
import jamsil from './circuits/jamsil.json' with { type: 'json' };
import hongKongCentral from './circuits/hong-kong-central.json' with { type: 'json' };
import ibiza from './circuits/ibiza.json' with { type: 'json' };
import monza from './circuits/monza.json' with { type: 'json' };
import spa from './circuits/spa.json' with { type: 'json' };
import silverstone from './circuits/silverstone.json' with { type: 'json' };
import cota from './circuits/cota.json' with { type: 'json' };
import yasMarina from './circuits/yas-marina.json' with { type: 'json' };
import imola from './circuits/imola.json' with { type: 'json' };
import zandvoort from './circuits/zandvoort.json' with { type: 'json' };

export interface Point {
  x: number;
  z: number;
}

interface CornerDef {
  nome: string;
  /** Lap fraction. */
  s: number;
}

export interface CircuitDef {
  id: string;
  nome: string;
  cidade: string;
  pais: string;
  tipo: string;
  /** The layout of a real event, or one invented on real streets. */
  real?: boolean;
  sentido: string;
  /** Metres of the full-size circuit. */
  comprimentoOficial: number | null;
  /** Metres of a lap here. */
  comprimento: number;
  fontes: string[];
  aproximado: string[];
  /** The centreline in the direction of travel, closed; x points south and z east until `giro` turns it. */
  control: Point[];
  /** Heights in metres, evenly spread over the lap from the start line on. */
  elev: number[];
  curvas: CornerDef[];
  /** Lap fractions where the three sectors begin. */
  setores: number[];

  /** Lap fraction of the stored lap where the start line now lies. */
  largadaF?: number;
  /** How far the road bends around the start line: 0 is straight. */
  largadaDesvio?: number;
  /** The road around the start line was straightened. */
  largadaReta?: true;
  /** Cosine and sine of the turn given to the centreline. */
  giro?: readonly [number, number];
}

export type Circuitos = Record<string, CircuitDef>;

export const circuitos: Circuitos = {
  interlagos,
  'long-beach': longBeach,
  'red-hook': redHook,
  'excel-london': excelLondon,
  'tokyo-big-sight': tokyoBigSight,
  jamsil,
  'hong-kong-central': hongKongCentral,
  ibiza,
  monza,
  spa,
  silverstone,
  cota,
  'yas-marina': yasMarina,
  imola,
  zandvoort,
};
