/*
 * Supplies one car's record for GARAGE, with four exhausts. Its id and the name of its pictures
 * differ, so byCar lists it under 'phantom' and byArt under 'whale'; a lookup with the wrong one
 * finds nothing.
 */
import type { CarRecord } from './car.ts';

/**
 * `pares` places the four outlets and takes precedence over `spread`; every pose in `outlets`
 * lists four points to match. A positive `motor` puts the engine 2.1 m ahead of the middle. The
 * second whistle runs at 1.34 times the first, from 2814 Hz without spool to about 7906 Hz at full
 * spool. The roof is at 0.34 × 7.26, about 2.47 m before scaling.
 */
export const phantom: CarRecord = {
  id: 'phantom', name: 'PHANTOM ZERO', klass: 'HEAVY', weaponName: 'WALL OF ORDERS', dropName: 'DEEP LIQUIDITY',
  drawn: { halfLength: 2.85, halfWidth: 1.22, wheelbase: 3.7 },
  hull: [3.63, 2.20], height: 0.34,
  temper: { discipline: 0.25, ram: 1.00, trap: 0.40, evade: 0.20, patience: 0.80 },
  look: { style: 'limo', body: '#111C42', body2: '#1B2A60', trim: '#29C9F5', glass: '#0A1228', neon: '#31D0FF', rim: '#BFEFFF' },
  ride: { wheelRadius: 0.39, nitro: '#31D0FF', roll: 0.78 },
  art: 'whale',
  dials: { face: '#03060b', aro: '#7FD8FF', num: '#E8F6FF', agulha: '#31D0FF', luz: '49,208,255' },
  display: [0.3, 0.1, 0.7, 0.48],
  hatch: [742, 975, 64, 100],
  visuals: { artScale: 1.111, biteW: 0.0473, exhaust: { back: 1.02, spread: 0.52, y: 0.28, len: 1, pares: [-0.47, -0.31, 0.31, 0.47] } },
  rearTyres: [0.514, 0.79],
  motor: 2.1,
  missile: 0.594,
  outlets: {
    0: [[83, 340], [125, 340], [362, 340], [405, 340]],
    1: [[35, 283], [60, 283], [228, 288], [262, 288]],
    2: [[35, 323], [65, 323], [270, 350], [305, 350]],
    3: [[37, 322], [62, 322], [232, 340], [265, 340]],
    14: [[480, 340], [515, 340], [688, 322], [715, 322]],
    15: [[385, 368], [427, 365], [643, 340], [670, 340]],
    16: [[337, 345], [370, 345], [548, 318], [573, 318]],
    17: [[97, 395], [142, 395], [398, 395], [443, 395]],
  },
  engine: {
    f0: 36, gs: 7, span: 140, bst: 24, lpb: 820, lps: 3600, lpbst: 1100, bpb: 900, bps: 2600,
    gb: 0.072, gl: 0.118, gbst: 0.05, cyl: 3, o4b: 0.1, o4l: 0.16, o2g: 2.4, o2t: 'sawtooth',
    o4t: 'sawtooth', drive: 0.9, det: 6, lope: 0.004, twb: 2100, tws: 3800, tw2r: 1.34, twg: 0.048,
    tng: 0.052, up: 0.06, bov: 1.5, twin: 1, pop: 0.46, vtec: 0,
  },
};
