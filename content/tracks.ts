// The eight tracks of the game: which circuit each races on, and how it is dressed.

import type { Circuitos, Point } from './circuitos.ts';
import { lapFractionFrom } from './start-line.ts';

/** A stretch of road that does something to the cars on it. */
export interface ZoneDef {
  /** Lap fraction where it begins. */
  s: number;
  /** Metres along the track. */
  len?: number;
  /** Metres from the centreline, positive to the left of travel. */
  u?: number;
  /** Half of its width, in metres. */
  w?: number;
  /** Ramps: factor on the take-off speed. */
  power?: number;
  /** Pits: `slick` is oil, anything else damages. */
  kind?: string;
  /** Damage a second. */
  dps?: number;
}

interface BillboardDef {
  /** Lap fraction. */
  s: number;
  /** 1 stands to the left of travel, -1 to the right. */
  side: 1 | -1;
  text: string;
  color: string;
}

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

interface Row extends Pick<TrackDef, 'id' | 'name' | 'subtitle' | 'country' | 'difficulty' | 'circuito'> {
  ground: string;
  sky: [string, string];
  pads: ZoneDef[];
  boards?: BillboardDef[];
}

const BOARDS: BillboardDef[] = [
  { s: 0.07, side: -1, text: 'FULL SEND', color: '#28E9FF' },
  { s: 0.23, side: 1, text: 'DIAMOND PAWS', color: '#FF2BD1' },
  { s: 0.41, side: -1, text: 'LEVERAGE 125x', color: '#FF3B4E' },
  { s: 0.58, side: 1, text: 'NIGHT SHIFT', color: '#39FF88' },
  { s: 0.75, side: -1, text: 'ONE MORE TRADE', color: '#FFC53D' },
  { s: 0.9, side: 1, text: 'LEVEL UP', color: '#28E9FF' },
];

const SAO_PAULO_BOARDS: BillboardDef[] = [
  { s: 0.03, side: 1, text: 'TOO MUZZO TO QUIT', color: '#FF2BD1' },
  { s: 0.16, side: -1, text: 'WEN LAMBO?', color: '#FFC53D' },
  { s: 0.29, side: 1, text: 'PANIC SELL', color: '#FF3B4E' },
  { s: 0.45, side: -1, text: 'RAMEN > LAMBO', color: '#39FF88' },
  { s: 0.64, side: 1, text: 'EXIT LIQUIDITY', color: '#FF3B4E' },
  { s: 0.8, side: -1, text: 'CATS MOVE THE WORLD', color: '#28E9FF' },
  { s: 0.92, side: 1, text: '$MUZZO', color: '#FFC53D' },
];

/** Lap fractions here count from the start line of the circuit's stored record. */
const ROWS: Row[] = [
  {
    id: 'los-angeles', name: 'CIRCUIT OF THE AMERICAS', subtitle: 'AUSTIN', country: 'US',
    difficulty: 4, circuito: 'cota', ground: '#6D8A3A', sky: ['#86B4DA', '#DCE9F2'],
    pads: [{ s: 0.31, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'sao-paulo', name: 'SÃO PAULO', subtitle: 'INTERLAGOS', country: 'BR',
    difficulty: 2, circuito: 'interlagos', ground: '#4E7A34', sky: ['#6FA8D8', '#CFE3F0'],
    pads: [{ s: 0.205, len: 30, u: 0, w: 4 }, { s: 0.935, len: 30, u: -2.5, w: 3 }],
    boards: SAO_PAULO_BOARDS,
  },
  {
    id: 'new-york', name: 'SPA-FRANCORCHAMPS', subtitle: 'ARDENNES', country: 'BE',
    difficulty: 7, circuito: 'spa', ground: '#3F6B2E', sky: ['#5F8F8A', '#C9DDE4'],
    pads: [{ s: 0.21, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'london', name: 'SILVERSTONE', subtitle: 'BRITISH VIREZ OVIV', country: 'GB',
    difficulty: 5, circuito: 'silverstone', ground: '#3E6A2D', sky: ['#7E9BB5', '#D5E0E8'],
    pads: [{ s: 0.3, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'tokyo', name: 'ZANDVOORT', subtitle: 'DUNES', country: 'NL',
    difficulty: 5, circuito: 'zandvoort', ground: '#8C8F5A', sky: ['#86A9C9', '#D5E3EE'],
    pads: [{ s: 0.25, len: 30, u: 0, w: 4 }, { s: 0.9, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'seoul', name: 'MONZA', subtitle: 'AUTODROMO NAZIONALE', country: 'IT',
    difficulty: 6, circuito: 'monza', ground: '#4E7A34', sky: ['#6FA8D8', '#CFE3F0'],
    pads: [{ s: 0.76, len: 30, u: 0, w: 4 }, { s: 0.95, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'hong-kong', name: 'YAS MARINA', subtitle: 'ABU DHABI', country: 'AE',
    difficulty: 6, circuito: 'yas-marina', ground: '#8A8468', sky: ['#E3B27C', '#F5E3C4'],
    pads: [{ s: 0.3, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
  {
    id: 'ibiza', name: 'IMOLA', subtitle: 'EMILIA-ROMAGNA', country: 'IT',
    difficulty: 5, circuito: 'imola', ground: '#4E7A34', sky: ['#7FA9D4', '#D2E2EE'],
    pads: [{ s: 0.29, len: 30, u: 0, w: 4 }, { s: 0.93, len: 30, u: 0, w: 4 }],
  },
];

/** The track table, for circuits whose start lines have been moved. */
export function buildTracks(circuits: Circuitos): TrackDef[] {
  return ROWS.map(({ ground, sky, pads, boards = BOARDS, ...row }) => {
    const circuit = circuits[row.circuito];
    const start = circuit?.largadaF ?? 0;
    const fromStart = <T extends { s: number }>(things: T[]): T[] =>
      things.map((thing) => ({ ...thing, s: lapFractionFrom(start, thing.s) }));
    return {
      id: row.id,
      name: row.name,
      subtitle: row.subtitle,
      country: row.country,
      laps: 3,
      halfWidth: 17.2,
      spacing: 3,
      samplesPerSeg: 3,
      difficulty: row.difficulty,
      circuito: row.circuito,
      cena: row.circuito,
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
