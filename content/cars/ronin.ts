/*
 * Supplies one car's record for GARAGE, with an engine that has no boost voice. Its id and art are
 * the same word, so byCar and byArt both list it under 'ronin'.
 */
import type { CarRecord } from './car.ts';

/**
 * Zeros in `bst`, `lpbst` and `gbst` keep boosting from changing the engine's pitch, filter or
 * level, and `twg` 0 silences the whistle whatever its pitches say. `vtec` 1 brings `vk` and `vl`
 * into play: a share of 0.13 lifts 289 Hz at the top of first gear to about 327 Hz.
 */
export const ronin: CarRecord = {
  id: 'ronin', name: 'RONIN R7', klass: 'BRAWLER', weaponName: 'CLEAN CUT', dropName: 'IRON BENTO',
  drawn: { halfLength: 2.50, halfWidth: 1.10, wheelbase: 3.20 },
  hull: [3.25, 2.01], height: 0.26,
  temper: { discipline: 1.00, ram: 0.45, trap: 0.65, evade: 0.55, patience: 0.40 },
  look: { style: 'muscle', body: '#8E1220', body2: '#C31A2C', trim: '#151018', glass: '#2A0C12', neon: '#FF3B4E', rim: '#FFA9B2' },
  ride: { wheelRadius: 0.35, nitro: '#FF3B2B', roll: 1.05 },
  art: 'ronin',
  dials: { face: '#160304', aro: 'carbono', num: '#FFE3DC', agulha: '#FFFFFF', luz: '255,59,43', semAro: true, fundoAceso: 'rgba(255,40,30,.22)' },
  display: [0.355, 0.13, 0.645, 0.42],
  hatch: [775, 1000, 56, 92],
  visuals: { artScale: 1.155, exhaust: { back: 1.02, spread: 0.15, y: 0.26, len: 1 } },
  rearTyres: [0.52, 0.8],
  motor: -0.7,
  missile: 0.949,
  outlets: {
    0: [[185, 265], [228, 265]],
    1: [[148, 222], [192, 224]],
    2: [[85, 217], [113, 220]],
    3: [[93, 180], [123, 182]],
    14: [[522, 198], [555, 192]],
    15: [[455, 197], [495, 197]],
    16: [[355, 241], [388, 239]],
    17: [[203, 292], [257, 292]],
  },
  engine: {
    f0: 54, gs: 9, span: 235, bst: 0, lpb: 1500, lps: 5000, lpbst: 0, bpb: 1400, bps: 3800,
    gb: 0.056, gl: 0.1, gbst: 0, cyl: 2, o4b: 0.26, o4l: 0.32, o2g: 0.9, o2t: 'sawtooth',
    o4t: 'square', drive: 1.5, det: 6, lope: 0, twb: 1500, tws: 4300, tw2r: 2, twg: 0, tng: 0.03,
    up: 0.06, bov: 0, twin: 0, pop: 0.14, vtec: 1, vk: 0.13, vl: 4200,
  },
};
