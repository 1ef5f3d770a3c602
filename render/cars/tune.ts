// How cars and a few other things are presented. Any value here may change without changing a race.

import type { ExhaustRow } from '../../content/cars/car.ts';
import { byCar } from '../../content/cars/cars.ts';

export const CAR_VIS = byCar((car) => car.ride);
export const VEHICLE_VISUALS = byCar((car) => car.visuals);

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
