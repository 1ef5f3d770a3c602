/*
 * Holds one car as plain data, with no behaviour of its own; audio/profiles.ts files the engine
 * block of each car in the garage under its `id`, so that string is also the key to its engine
 * sound.
 */
import type { CarRecord } from './car.ts';

/**
 * `drawn` gives half measures: 2.45 and 1.04 make a car 4.9 long and 2.08 wide. `luz` is bare
 * comma-separated numbers, unlike the hex colours beside it, so the two forms aren't
 * interchangeable. `outlets` has gaps: only 0 to 3 and 14 to 17 are present, with two points each.
 */
export const aurum: CarRecord = {
  id: 'aurum', name: 'AURUM GT', klass: 'GRAND TOURER', weaponName: 'DIAMOND LANCE', dropName: 'HODL MINE',
  drawn: { halfLength: 2.45, halfWidth: 1.04, wheelbase: 3.15 },
  hull: [3.35, 2.04], height: 0.27,
  temper: { discipline: 0.70, ram: 0.10, trap: 0.35, evade: 0.65, patience: 0.85 },
  look: { style: 'gt', body: '#E8E2D2', body2: '#FFFFFF', trim: '#FFC53D', glass: '#3A3A46', neon: '#FFC53D', rim: '#FFF6D8' },
  ride: { wheelRadius: 0.36, nitro: '#FFE9A8', roll: 0.88 },
  art: 'paws',
  dials: { face: '#EFE7D4', aro: '#C9A24A', num: '#1d1a14', agulha: '#B8860B', luz: '255,226,154', semAro: true, claro: true },
  display: [0.36, 0.145, 0.64, 0.475],
  hatch: [770, 1000, 56, 92],
  visuals: { artScale: 1.197, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  rearTyres: [0.53, 0.8],
  motor: -0.9,
  missile: 0.794,
  outlets: {
    0: [[173, 233], [225, 233]],
    1: [[122, 226], [167, 228]],
    2: [[82, 220], [110, 224]],
    3: [[97, 207], [129, 213]],
    14: [[495, 212], [522, 208]],
    15: [[437, 190], [475, 190]],
    16: [[350, 233], [385, 230]],
    17: [[198, 262], [253, 262]],
  },
  engine: {
    f0: 50, gs: 9, span: 200, bst: 30, lpb: 1100, lps: 4300, lpbst: 1100, bpb: 1200, bps: 3200,
    gb: 0.06, gl: 0.104, gbst: 0.05, cyl: 2, o4b: 0.2, o4l: 0.3, o2g: 1.3, o2t: 'sawtooth',
    o4t: 'square', drive: 1.4, det: 10, lope: 0.012, twb: 1700, tws: 4800, tw2r: 2, twg: 0.044,
    tng: 0.04, up: 0.05, bov: 1.4, twin: 0, pop: 0.4, vtec: 0,
  },
};
