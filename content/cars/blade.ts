/*
 * Supplies one car's record, which cars.ts places in GARAGE. From there byCar finds it under
 * 'blade' and byArt under 'mev'; a second car with either key would replace it in that table.
 */
import type { CarRecord } from './car.ts';

/**
 * The roof height is a share of the whole hull: 0.25 × 2 × 3.31 gives 1.655 m before the common
 * scale. Without `pares` the two exhausts sit at ±0.15 half-widths. Firing pulses at the bottom of
 * first gear come to 3 × 38 = 114 Hz.
 */
export const blade: CarRecord = {
  id: 'blade', name: 'MEV BLADE', klass: 'TECH', weaponName: 'FRONTRUN', dropName: 'SANDWICH',
  drawn: { halfLength: 2.30, halfWidth: 0.98, wheelbase: 2.95 },
  hull: [3.31, 2.04], height: 0.25,
  temper: { discipline: 0.95, ram: 0.15, trap: 0.70, evade: 0.75, patience: 0.35 },
  look: { style: 'wedge', body: '#0B1116', body2: '#132029', trim: '#28E9FF', glass: '#0A2530', neon: '#28E9FF', rim: '#B4F6FF' },
  ride: { wheelRadius: 0.33, nitro: '#28E9FF', roll: 1.1 },
  art: 'mev',
  dials: { face: '#050608', aro: 'carbono', num: '#F2F6FA', agulha: '#28E9FF', luz: '40,233,255', semAro: true },
  display: [0.35, 0.09, 0.65, 0.43],
  hatch: [770, 1000, 56, 92],
  visuals: { artScale: 1.272, exhaust: { back: 1, spread: 0.15, y: 0.26, len: 0.95 } },
  rearTyres: [0.505, 0.82],
  motor: -0.8,
  missile: 0.83,
  outlets: {
    0: [[180, 208], [218, 208]],
    1: [[125, 214], [160, 214]],
    2: [[70, 222], [95, 230]],
    3: [[73, 177], [98, 180]],
    14: [[495, 183], [525, 181]],
    15: [[428, 193], [462, 190]],
    16: [[345, 232], [377, 230]],
    17: [[185, 265], [227, 265]],
  },
  engine: {
    f0: 38, gs: 7.5, span: 150, bst: 30, lpb: 900, lps: 3800, lpbst: 1200, bpb: 1000, bps: 2800,
    gb: 0.066, gl: 0.112, gbst: 0.055, cyl: 3, o4b: 0.14, o4l: 0.24, o2g: 2.1, o2t: 'sawtooth',
    o4t: 'square', drive: 1.3, det: 8, lope: 0.008, twb: 1300, tws: 4600, tw2r: 2, twg: 0.036,
    tng: 0.05, up: 0.045, bov: 1.3, twin: 0, pop: 0.3, vtec: 0,
  },
};
