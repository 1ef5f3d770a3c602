// How cars and a few other things are presented. Any value here may change without changing a race.

interface ExhaustRow {
  /** How far behind the centre the outlets sit, in half-lengths. */
  back: number;
  /** Half the distance between two outlets, in half-widths. */
  spread: number;
  /** Metres above the road. */
  y: number;
  /** Factor on the length of the flame. */
  len: number;
  /** Lateral place of each outlet in half-widths, instead of ± spread. */
  pares?: readonly number[];
}

interface CarVisRow {
  /** Metres. */
  wheelRadius: number;
  /** Colour of its boost. */
  nitro: string;
  /** Share of the common body lean. */
  roll: number;
}

export const CAR_VIS: Record<string, CarVisRow | undefined> = {
  revolto: { wheelRadius: 0.34, nitro: '#FFC53D', roll: 1 },
  phantom: { wheelRadius: 0.39, nitro: '#31D0FF', roll: 0.78 },
  blade: { wheelRadius: 0.33, nitro: '#28E9FF', roll: 1.1 },
  vice: { wheelRadius: 0.33, nitro: '#FF2BD1', roll: 1.22 },
  ronin: { wheelRadius: 0.35, nitro: '#FF3B2B', roll: 1.05 },
  aurum: { wheelRadius: 0.36, nitro: '#FFE9A8', roll: 0.88 },
};

interface VehicleVisualsRow {
  /** Size of the car's picture against its box. */
  artScale: number;
  /** Own share of the ground bite, in place of the common one. */
  biteW?: number;
  exhaust: ExhaustRow;
}

export const VEHICLE_VISUALS: Record<string, VehicleVisualsRow | undefined> = {
  revolto: { artScale: 1.265, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  phantom: { artScale: 1.111, biteW: 0.0473, exhaust: { back: 1.02, spread: 0.52, y: 0.28, len: 1, pares: [-0.47, -0.31, 0.31, 0.47] } },
  blade: { artScale: 1.272, exhaust: { back: 1, spread: 0.15, y: 0.26, len: 0.95 } },
  vice: { artScale: 1.311, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  ronin: { artScale: 1.155, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  aurum: { artScale: 1.197, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
};

export const EXHAUST_DEFAULT: ExhaustRow = { back: 1.02, spread: 0.34, y: 0.4, len: 1 };

export const TUNE = {
  rollPerLatG: 0.003,
  rollDriftAdd: 0.055,
  rollMax: 0.105,
  rollSpring: 0.14,
  groundBiteW: 0.0366,
  shadowAlpha: 0.6,
  shadowCore: 0.72,
  squashOnLand: 0.18,
  chamaAltura: 0.14,
  plumeLen: 1.7,
  plumeBack: 1.15,
  pickupGlow: 0.55,
  pickupBob: 0.3,
  rampRise: 0.62,
  propSpan: 7.6,
  propMaxH: 11.5,
  camFollow: 5,
  camZoomSpeed: 0.11,
  rollShear: 0,
  poseShear: 1,
  poseShearMax: 0,
  profileLift: 1,
  pickupScale: 1,
  wheelSpin: 1,
  camRumble: 1,
} as const;
