// What the missile bay in a car's hood is doing. It follows the car's missile count and the clock of the picture.

import type { Bay, DrawnCar, HoodBayState } from './car-view.ts';

/** Seconds that each movement takes. */
const TIME = { open: 0.35, sink: 0.28, reload: 0.34, rise: 0.4, close: 0.45 };
/** Seconds that a launch keeps the hatch open, and that its smoke is seen. */
const OPEN_AFTER = 0.25;
export const SMOKE_LIFE = 0.9;
const PUFFS = 8;
const LONGEST = 0.1;

const newState = (now: number, ammo: number): HoodBayState => ({
  t: now,
  ammo,
  l: [{ p: 0, s: 0, m: false, flash: 9, fumo: [] }],
});

/** The car's bay at a time of the picture; asked again in the same picture, it stands still. */
export function baiaEstado(car: DrawnCar, now: number): HoodBayState {
  const state = (car._baia ??= newState(now, car.ammo || 0));
  if (state.t === now) return state;
  const dt = Math.max(0, Math.min(LONGEST, now - state.t));
  const ammo = car.wiped > 0 ? 0 : car.ammo || 0;
  const [bay] = state.l;
  if (ammo < state.ammo && bay.m && bay.s > 0.5) launch(bay);
  state.t = now;
  state.ammo = ammo;
  bay.flash += dt;
  for (const puff of bay.fumo) puff.t += dt;
  bay.fumo = bay.fumo.filter((puff) => puff.t <= SMOKE_LIFE);
  if (ammo > 0) makeReady(bay, dt);
  else putAway(bay, dt);
  return state;
}

function launch(bay: Bay): void {
  bay.m = false;
  bay.flash = 0;
  bay.sTiro = bay.s;
  for (let i = 0; i < PUFFS; i++) {
    bay.fumo.push({ t: 0, a: 6.28 * Math.random(), v: 0.4 + 0.8 * Math.random(), r: 0.12 + 0.1 * Math.random() });
  }
}

function makeReady(bay: Bay, dt: number): void {
  if (bay.p < 1) {
    bay.p = Math.min(1, bay.p + dt / TIME.open);
    if (bay.s <= 0) bay.m = true;
  } else if (!bay.m && bay.s > 0) {
    bay.s = Math.max(0, bay.s - dt / TIME.sink);
  } else if (!bay.m) {
    bay.c = (bay.c ?? 0) + dt / TIME.reload;
    if (bay.c >= 1) {
      bay.c = 0;
      bay.m = true;
    }
  } else {
    bay.s = Math.min(1, bay.s + dt / TIME.rise);
  }
}

function putAway(bay: Bay, dt: number): void {
  if (bay.s > 0) {
    bay.s = Math.max(0, bay.s - dt / TIME.rise);
    return;
  }
  bay.m = false;
  if (bay.flash > OPEN_AFTER) bay.p = Math.max(0, bay.p - dt / TIME.close);
}
