/*
 * Supplies one car's record, the first in GARAGE, so tables built by byCar and byArt begin with
 * it, under 'revolto' and 'muzzo'.
 */
import type { CarRecord } from './car.ts';

/**
 * A `roll` of 1 takes the common body lean unchanged. Pitch at the top of first gear is 42 + 160 =
 * 202 Hz, or 234 Hz while boosting. With `up` at 0.035 the spool climbs slowly: from 0 towards 1
 * it reaches 0.035 after one call and about 0.069 after two.
 */
export const revolto: CarRecord = {
  id: 'revolto', name: 'REVOLTO $MUZZO', klass: 'ALL-ROUND', weaponName: 'PANIC SELL', dropName: 'REKT MINE',
  drawn: { halfLength: 2.35, halfWidth: 1.02, wheelbase: 3.05 },
  hull: [3.40, 2.07], height: 0.25,
  temper: { discipline: 0.55, ram: 0.35, trap: 0.55, evade: 0.50, patience: 0.50 },
  look: { style: 'hyper', body: '#111119', body2: '#1E1E2A', trim: '#FFC53D', glass: '#2A2A3C', neon: '#FFC53D', rim: '#FFE9A8' },
  ride: { wheelRadius: 0.34, nitro: '#FFC53D', roll: 1 },
  art: 'muzzo',
  dials: { face: '#07080b', aro: '#C9A24A', num: '#F4EEDC', agulha: '#FF3B30', luz: '255,190,90', semAro: true },
  display: [0.37, 0.16, 0.64, 0.42],
  hatch: [742, 990, 58, 96],
  visuals: { artScale: 1.265, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  rearTyres: [0.48, 0.78],
  motor: -0.8,
  missile: 1.025,
  outlets: {
    0: [[183, 265], [225, 265]],
    1: [[133, 224], [171, 226]],
    2: [[85, 216], [115, 218]],
    3: [[83, 183], [111, 185]],
    14: [[490, 211], [518, 209]],
    15: [[428, 209], [460, 209]],
    16: [[362, 218], [392, 218]],
    17: [[92, 150], [120, 150]],
  },
  engine: {
    f0: 42, gs: 8, span: 160, bst: 32, lpb: 1000, lps: 4400, lpbst: 1400, bpb: 1100, bps: 3200,
    gb: 0.058, gl: 0.105, gbst: 0.06, cyl: 3, o4b: 0.18, o4l: 0.28, o2g: 1.8, o2t: 'sawtooth',
    o4t: 'square', drive: 1.15, det: 9, lope: 0.01, twb: 1500, tws: 4300, tw2r: 2, twg: 0.02,
    tng: 0.03, up: 0.035, bov: 1, twin: 0, pop: 0.2, vtec: 0,
  },
};
