// The eight tracks of the game: which circuit each races on, and how it is dressed.

import type { BillboardDef, ZoneDef } from './circuits/circuit.ts';
import { SEASON } from './circuits/circuits.ts';
import type { CircuitTable, Point } from './circuits/line.ts';
import { lapFractionFrom } from './start-line.ts';

export type { ZoneDef } from './circuits/circuit.ts';

export interface TrackPalette {
  road: string;
  roadEdge: string;
  ground: string;
  /** Top of the sky, and the colour nearer to the horizon. */
  sky: [string, string];
  neon: string;
  neon2: string;
  building: string;
  buildingLit: string;
  haze: string;
}

interface LandmarkSpec {
  kind: string;
  count: number;
}

/** Paintings that dress the fallback city. */
export interface PropSetRef {
  /** Folder below assets/props/. */
  dir: string;
  /** Names for the skyline and for the near side of the road; without both the folder's manifest tells. */
  tall?: string[];
  low?: string[];
}

export interface TrackDef {
  /** Permanent key of records, rankings and music; it outlives names and circuits. */
  id: string;
  name: string;
  subtitle: string;
  country: string;
  laps: number;
  /** Metres from the centreline to the wall. */
  halfWidth: number;
  /** Metres between two points of the sampled centreline. */
  spacing: number;
  samplesPerSeg: number;
  difficulty: number;
  circuito: string;
  cena: string;
  grade: string;
  /** Metres: half-width of the asphalt, and width of the kerb beyond it. */
  pista: { asfalto: number; zebra: number };
  palette: TrackPalette;
  landmarks: LandmarkSpec[];
  control: Point[];
  boostPads: ZoneDef[];
  jumps: ZoneDef[];
  pits: ZoneDef[];
  billboards: BillboardDef[];

  /** Grid size when the race names none. */
  field?: number;
  /** Half-width that computer drivers use in corners, in metres. */
  linhaIA?: number;
  /** Metres that a guard-rail keeps from the kerb where two stretches come close. */
  trilhoFolga?: number;
  /** The wall stands exactly on the drawn guard-rail. */
  muroNoTrilho?: boolean;
  /** Keeps one rail between the legs of a hairpin. */
  trilhoEspinho?: number;
  /** A street track, without walls from the guard-rails. */
  rua?: boolean;
  weather?: 'wet';
  props?: PropSetRef;
}

const BOARDS: BillboardDef[] = [
  { s: 0.07, side: -1, text: 'FULL SEND', color: '#28E9FF' },
  { s: 0.23, side: 1, text: 'DIAMOND PAWS', color: '#FF2BD1' },
  { s: 0.41, side: -1, text: 'LEVERAGE 125x', color: '#FF3B4E' },
  { s: 0.58, side: 1, text: 'NIGHT SHIFT', color: '#39FF88' },
  { s: 0.75, side: -1, text: 'ONE MORE TRADE', color: '#FFC53D' },
  { s: 0.9, side: 1, text: 'LEVEL UP', color: '#28E9FF' },
];

/** The track table, for circuits whose start lines have been moved. */
export function buildTracks(circuits: CircuitTable): TrackDef[] {
  return SEASON.map(({ line, track }) => {
    const { ground, sky, pads, boards = BOARDS } = track;
    const circuit = circuits[line.id];
    const start = circuit?.largadaF ?? 0;
    const fromStart = <T extends { s: number }>(things: T[]): T[] =>
      things.map((thing) => ({ ...thing, s: lapFractionFrom(start, thing.s) }));
    return {
      id: track.id,
      name: track.name,
      subtitle: track.subtitle,
      country: track.country,
      laps: 3,
      halfWidth: 17.2,
      spacing: 3,
      samplesPerSeg: 3,
      difficulty: track.difficulty,
      circuito: line.id,
      cena: line.id,
      grade: 'f1',
      pista: { asfalto: 12, zebra: 1.4 },
      palette: {
        road: '#3A3B40', roadEdge: '#F2F2F2', ground, sky, neon: '#FFD23D', neon2: '#2FA84F',
        building: '#8C8A86', buildingLit: '#B9B6AE', haze: '#D8E4EA',
      },
      landmarks: [],
      control: circuit?.control ?? [],
      boostPads: fromStart(pads),
      jumps: [],
      pits: [],
      billboards: fromStart(boards),
    };
  });
}
