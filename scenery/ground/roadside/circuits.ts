// What people put up behind the guard-rail of each circuit, and what they wear.

/** What fills a stretch of ground behind the rail. */
export type Use = 'bank' | 'terrace' | 'camp' | 'stalls' | 'hedge' | 'bales' | 'fences';

export interface Roadside {
  shirts: readonly string[];
  /** Tents, canopies, parasols. */
  canvas: readonly string[];
  /** Shares of the lap; the rest stays open. */
  plots: Partial<Record<Use, number>>;
  /** Yachts lie in its water. */
  harbour?: true;
  /** Painted on the ground behind the kerbs. Metres of its width, and of road until the next colour; without them the colours lie side by side. */
  verge?: { colors: readonly string[]; wide: number; long?: number };
}

const ANY = ['#D62828', '#FFFFFF', '#1B3FA0', '#111111', '#FFD21F', '#3A86FF', '#F2F2F2', '#2BB673'];
const RED = ['#D4121A', '#D4121A', '#E2231A', '#B80F16', '#D4121A', '#FFD21F', '#FFFFFF', '#111111'];

const CIRCUITS: Record<string, Roadside> = {
  cota: {
    shirts: ['#B22234', '#B22234', '#F4F4F0', '#F4F4F0', '#3C3B6E', '#27408B', '#7FA3C7', '#111111'],
    canvas: ['#B22234', '#F4F4F0', '#2B3A78'],
    plots: { bank: 0.3, stalls: 0.12, bales: 0.16 },
    verge: { colors: ['#A83240', '#DEDDD6', '#2F3E7C'], wide: 3.4 },
  },
  interlagos: {
    shirts: ['#FFD21F', '#FFD21F', '#1F9D4A', '#1F9D4A', '#FFFFFF', '#1B3FA0', '#FFE066'],
    canvas: ['#FFD21F', '#1F9D4A', '#2456B5', '#E8E4DA'],
    plots: { terrace: 0.36, stalls: 0.14 },
    verge: { colors: ['#1F8F46', '#E9C425'], wide: 1.7, long: 12 },
  },
  silverstone: {
    shirts: ['#012169', '#C8102E', '#F4F4F0', '#F4F4F0', '#3C7A5A', '#FF8000', '#5E7FA8', '#111111'],
    canvas: ['#2F6FB0', '#D9662B', '#5C8A3A', '#C9B458', '#7A4FA0', '#E8E6DE'],
    plots: { camp: 0.3, bank: 0.26 },
    verge: { colors: ['#A3A199', '#98968F'], wide: 2.2, long: 5 },
  },
  zandvoort: {
    shirts: ['#FF7A00', '#FF7A00', '#FF6A00', '#FF8C1A', '#FF7A00', '#F36C21', '#FFFFFF', '#21468B'],
    canvas: ['#FF7A00', '#F4F1E6', '#21468B'],
    plots: { bank: 0.34, fences: 0.36 },
  },
  spa: {
    shirts: [...ANY, '#FF7A00', '#FF7A00'],
    canvas: ['#C8102E', '#FDDA24', '#3B6E48', '#2F6FB0'],
    plots: { camp: 0.16, bank: 0.1 },
    verge: { colors: ['#33343A', '#D9B72B', '#A92B33'], wide: 1.6, long: 8 },
  },
  monza: { shirts: RED, canvas: ['#D4121A', '#F4F1E6', '#FFD21F'], plots: { hedge: 0.3, bank: 0.3 } },
  imola: {
    shirts: RED,
    canvas: ['#D4121A', '#F4F1E6', '#008C45'],
    plots: { hedge: 0.4, terrace: 0.2 },
    verge: { colors: ['#2E8B57', '#D9D6CC', '#B5343A'], wide: 1.5, long: 9 },
  },
  'yas-marina': {
    harbour: true,
    shirts: ['#FFFFFF', '#FFFFFF', '#F4F1E6', '#FFFFFF', '#111111', '#C8102E', '#00732F'],
    canvas: ['#FBF8EE', '#FBF8EE', '#2AA3B5'],
    plots: { stalls: 0.3, terrace: 0.16 },
    verge: { colors: ['#2C7FB8', '#2C7FB8', '#DCE6E8'], wide: 2.6 },
  },
};

export function roadsideOf(circuit: string): Roadside {
  return Object.hasOwn(CIRCUITS, circuit) ? CIRCUITS[circuit] : { shirts: ANY, canvas: ANY, plots: { bank: 0.2 } };
}
