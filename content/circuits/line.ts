// The centreline of a circuit: the record on which races run. `line.json` of each circuit holds one.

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

export type CircuitTable = Record<string, CircuitDef>;
