// The figures that circuit records have to meet.

export interface Target {
  pais: string;
  /** Metres of the full-size circuit. */
  officialLength: number | null;
  /**
   * The plan compares this with exactly 'anti-horario', which makes a lap turn by plus 2π; any
   * other string counts as clockwise, minus 2π.
   */
  sentido: string;
  /** Metres of a lap. */
  comprimento: number;
  /**
   * Points are evenly spaced except for the last interval, so the lap is (points - 1) spacings
   * plus `closing`. The figures fit 5 metres: Monza has 177 * 5 + 5 = 890. Change `points`,
   * `closing` and `comprimento` together.
   */
  points: number;
  /** Metres from the last point to the first. */
  closing: number;
  /** Lowest and highest metre over the lap. */
  elev: [number, number];
  /**
   * Spa's `curvas` in MOVED has as many entries as this says, 8.
   */
  corners: number;
  /**
   * Rising shares of the lap, the first 0. They count points rather than metres: moving
   * Interlagos's start to point 214 of 218 adds 4 / 218 = 0.0183, which takes 0.1851 to the 0.2034
   * in MOVED.
   */
  setores: number[];
  /** Least radius of a corner, and least distance between two stretches, in metres. */
  radius: number;
  /**
   * The lowest value in the table, 36, equals the outermost band that the sheet draws, so two
   * stretches that far apart have walls that just touch.
   */
  distance: number;
  /** Point at which the game puts the start line, how far the road bends there, and whether it gets straightened. */
  start: number;
  /**
   * Settling compares this with 1 minus the cosine of the widest angle between the road at the
   * start and the intervals from 3 before to 9 after it. Spa's 0.008 is about 7.25 degrees; 0 is
   * dead straight. A miss of up to 4e-6 costs nothing.
   */
  bend: number;
  /**
   * True in the table just where `bend` is 0.00218 or more; the largest bend left false is
   * 0.00046.
   */
  straightened: boolean;
}

/**
 * Keyed by circuit id, the same ids that STORED and MOVED use. `start` is an index from 0, so it
 * has to stay below `points`.
 */
export const TARGETS: Record<string, Target> = {
  interlagos: {
    pais: 'BR', officialLength: 4309, sentido: 'anti-horario', comprimento: 1087.7, points: 218, closing: 2.67,
    elev: [-20.19, 0.76], corners: 14, setores: [0, 0.1851, 0.6711], radius: 16, distance: 36,
    start: 214, bend: 0.00005, straightened: false,
  },
  'long-beach': {
    pais: 'US', officialLength: 3167, sentido: 'horario', comprimento: 869.8, points: 174, closing: 4.79,
    elev: [-2.07, 3.57], corners: 7, setores: [0, 0.5852, 0.7568], radius: 22, distance: 40,
    start: 166, bend: 0.00218, straightened: true,
  },
  'red-hook': {
    pais: 'US', officialLength: 2320, sentido: 'anti-horario', comprimento: 820.5, points: 165, closing: 0.54,
    elev: [-1.16, 1.48], corners: 6, setores: [0, 0.221, 0.4467], radius: 22, distance: 40,
    start: 114, bend: 0, straightened: false,
  },
  'excel-london': {
    pais: 'GB', officialLength: 2090, sentido: 'horario', comprimento: 835.4, points: 168, closing: 0.44,
    elev: [-0.01, 2.67], corners: 4, setores: [0, 0.263, 0.5762], radius: 22, distance: 40,
    start: 89, bend: 0, straightened: false,
  },
  'tokyo-big-sight': {
    pais: 'JP', officialLength: 2582, sentido: 'horario', comprimento: 824.6, points: 165, closing: 4.56,
    elev: [-0.9, 1.75], corners: 5, setores: [0, 0.4832, 0.7053], radius: 22, distance: 40,
    start: 127, bend: 0, straightened: false,
  },
  jamsil: {
    pais: 'KR', officialLength: 2620, sentido: 'horario', comprimento: 823.6, points: 165, closing: 3.61,
    elev: [-1.11, 4.48], corners: 6, setores: [0, 0.2622, 0.6621], radius: 22, distance: 40,
    start: 75, bend: 0, straightened: false,
  },
  'hong-kong-central': {
    pais: 'HK', officialLength: 1860, sentido: 'horario', comprimento: 787.1, points: 158, closing: 2.1,
    elev: [-2.96, 1.91], corners: 6, setores: [0, 0.3647, 0.7093], radius: 22, distance: 40,
    start: 154, bend: 0.00046, straightened: false,
  },
  ibiza: {
    pais: 'ES', officialLength: null, sentido: 'anti-horario', comprimento: 758.9, points: 152, closing: 3.87,
    elev: [-0.88, 0.11], corners: 5, setores: [0, 0.3863, 0.7812], radius: 22, distance: 40,
    start: 92, bend: 0, straightened: false,
  },
  monza: {
    pais: 'IT', officialLength: 5793, sentido: 'horario', comprimento: 890, points: 178, closing: 5,
    elev: [-2.15, 5.04], corners: 8, setores: [0, 0.2291, 0.555], radius: 16, distance: 40,
    start: 137, bend: 0, straightened: false,
  },
  spa: {
    pais: 'BE', officialLength: 7004, sentido: 'horario', comprimento: 1008.9, points: 202, closing: 3.96,
    elev: [-22.41, 25.36], corners: 8, setores: [0, 0.3367, 0.6009], radius: 16, distance: 38,
    start: 27, bend: 0.008, straightened: true,
  },
  silverstone: {
    pais: 'GB', officialLength: 5891, sentido: 'horario', comprimento: 1128.9, points: 226, closing: 3.92,
    elev: [-4.69, 1.2], corners: 10, setores: [0, 0.1628, 0.4547], radius: 13, distance: 38,
    start: 168, bend: 0.00036, straightened: false,
  },
  cota: {
    pais: 'US', officialLength: 5513, sentido: 'anti-horario', comprimento: 1067.2, points: 214, closing: 2.22,
    elev: [-4.55, 9.32], corners: 8, setores: [0, 0.2709, 0.6013], radius: 12, distance: 36,
    start: 211, bend: 0, straightened: false,
  },
  'yas-marina': {
    pais: 'AE', officialLength: 5281, sentido: 'horario', comprimento: 1090, points: 218, closing: 4.99,
    elev: [-0.87, 1.06], corners: 7, setores: [0, 0.3075, 0.5316], radius: 12, distance: 36,
    start: 9, bend: 0.00001, straightened: false,
  },
  imola: {
    pais: 'IT', officialLength: 4909, sentido: 'anti-horario', comprimento: 894.1, points: 179, closing: 4.06,
    elev: [-0.88, 14.12], corners: 7, setores: [0, 0.3125, 0.6009], radius: 12, distance: 36,
    start: 1, bend: 0.01057, straightened: true,
  },
  zandvoort: {
    pais: 'NL', officialLength: 4259, sentido: 'horario', comprimento: 973.4, points: 195, closing: 3.44,
    elev: [-1.27, 0.96], corners: 8, setores: [0, 0.2273, 0.5502], radius: 14, distance: 40,
    start: 4, bend: 0.00046, straightened: false,
  },
};

/** Single values that a record has to hold. */
export interface Told {
  /**
   * Heights one after another, not the lowest and highest as in Target. Interlagos's fifth stored
   * height, 0.76, is the top of its range there.
   */
  elev?: number[];
  /**
   * Metres. Entry i replaces point i of the lap, so the list has to begin at point 0 and leave no
   * gaps. Settling rounds to centimetres, 4.84 to 484, and keeps these points out of the
   * annealing.
   */
  control?: [number, number][];
  setores?: number[];
  /**
   * Rising shares of the lap, on the same scale as `setores`: Spa's third and fifth, 0.203 and
   * 0.4672, are also where its sectors begin.
   */
  curvas?: number[];
}

/**
 * Settling looks up `control` here by id. Without an entry, or with one that has no `control`, as
 * for Long Beach, this table pins nothing and point 0 alone is fixed before a ruler is laid.
 */
export const STORED: Record<string, Told> = {
  interlagos: {
    elev: [0, 0.25, 0.48, 0.67, 0.76],
    control: [[0, 0], [4.84, 1.26], [9.68, 2.51], [14.52, 3.77], [19.36, 5.02]],
  },
  'long-beach': { elev: [0, -0.04, -0.1, -0.18, -0.28] },
};

/** The same once the start line has moved. */
export const MOVED: Record<string, Told> = {
  interlagos: { elev: [-0.65, -0.41, -0.11], setores: [0, 0.2034, 0.6894] },
  'long-beach': { setores: [0, 0.6312, 0.8028] },
  spa: {
    elev: [-4.02, -5.11, -6.16],
    setores: [0, 0.203, 0.4672],
    curvas: [0.0641, 0.148, 0.203, 0.3723, 0.4672, 0.5409, 0.6911, 0.9374],
  },
  silverstone: { setores: [0, 0.4194, 0.7113] },
};
