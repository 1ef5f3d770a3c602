// What the instruments show: from, to, step between numbers, where red begins, name, decimals.

export const ESCALA = {
  tach: [0, 9, 1, 7.5, 'x1000 RPM', 0],
  vel: [0, 260, 20, 999, 'KM/H', 0],
  turbo: [-1, 2, 0.5, 1.6, 'BOOST BAR', 1],
  oleo: [0, 8, 2, 999, 'OIL BAR', 0],
  agua: [40, 130, 30, 110, 'WATER C', 0],
  comb: [0, 1, 0.5, -1, 'FUEL', 0],
  afr: [10, 18, 2, 999, 'AFR', 0],
} as const satisfies Record<string, readonly [from: number, to: number, step: number, red: number, name: string, decimals: number]>;
export type GaugeKind = keyof typeof ESCALA;

/** Dials turn three quarters round, from the lower left to the lower right. */
export const SWEEP = { from: 0.75 * Math.PI, over: 1.5 * Math.PI };

export const angleOf = (share: number): number => SWEEP.from + SWEEP.over * share;
