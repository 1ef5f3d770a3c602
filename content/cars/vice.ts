/*
 * Supplies one car's record for GARAGE, listed by byCar under 'vice' and by byArt under 'luna';
 * its pictures go by the second name.
 */
import type { CarRecord } from './car.ts';

/**
 * `cyl` needn't be whole: 1.5 × 44 puts the firing pulses at 66 Hz at the bottom of first gear.
 * `pop` is a chance for each call, so at 0.58 more than half the calls on the overrun pop, and
 * calling more often gives more pops. A `roll` of 1.22 leans the body 22% further than the common
 * amount.
 */
export const vice: CarRecord = {
  id: 'vice', name: 'LUNA VICE', klass: 'DRIFT', weaponName: 'CHAOS SPREAD', dropName: 'VICE SLICK',
  drawn: { halfLength: 2.24, halfWidth: 0.98, wheelbase: 2.88 },
  hull: [3.35, 2.05], height: 0.25,
  temper: { discipline: 0.45, ram: 0.30, trap: 0.60, evade: 0.90, patience: 0.20 },
  look: { style: 'hyper', body: '#4A1170', body2: '#6B1AA0', trim: '#FF2BD1', glass: '#2A0A44', neon: '#FF2BD1', rim: '#FFB2F0' },
  ride: { wheelRadius: 0.33, nitro: '#FF2BD1', roll: 1.22 },
  art: 'luna',
  dials: { face: '#060508', aro: '#C8C8D0', num: '#F5F2FA', agulha: '#FF2D55', luz: '255,43,209', semAro: true },
  display: [0.36, 0.12, 0.64, 0.4],
  hatch: [760, 995, 58, 96],
  visuals: { artScale: 1.311, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  rearTyres: [0.53, 0.8],
  motor: -0.9,
  missile: 0.881,
  outlets: {
    0: [[205, 288], [262, 288]],
    1: [[147, 256], [189, 262]],
    2: [[108, 265], [135, 268]],
    3: [[105, 210], [133, 213]],
    14: [[597, 222], [632, 218]],
    15: [[515, 237], [553, 237]],
    16: [[410, 271], [453, 268]],
    17: [[225, 292], [283, 292]],
  },
  engine: {
    f0: 44, gs: 8, span: 200, bst: 30, lpb: 1000, lps: 3600, lpbst: 900, bpb: 900, bps: 2300,
    gb: 0.074, gl: 0.118, gbst: 0.05, cyl: 1.5, o4b: 0.2, o4l: 0.26, o2g: 2, o2t: 'sawtooth',
    o4t: 'sawtooth', drive: 1.35, det: 14, lope: 0.026, twb: 2100, tws: 3600, tw2r: 1.5,
    twg: 0.028, tng: 0.036, up: 0.05, bov: 0.9, twin: 1, pop: 0.58, vtec: 0,
  },
};
