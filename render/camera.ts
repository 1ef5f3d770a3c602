// The isometric camera: it never turns, it follows the player's car with a lead, and it trembles.

import { isCalm } from '../ui/page.ts';
import { burnsNitro, type DrawnCar } from './cars/car-view.ts';
import { TUNE } from './cars/tune.ts';
import type { FlightPose, Scenery } from './scenery.ts';

/** Easing rates are shares of the gap closed in a second. */
const FOLLOW = {
  /** Metres ahead of the car: at rest, and for each m/s up to `leadSpeed`. */
  lead: 4,
  leadPerSpeed: 0.075,
  leadSpeed: 40,
  leadRate: 3,
  /** m/s: faster, a turn of the wheel would throw the car across the screen. */
  leadSwing: 5,
  /** From above a driver's gaze has to be larger than life to be seen. */
  gaze: 3,
  /** m/s at which the view is as wide as speed makes it. */
  wideSpeed: 42,
  boostZoom: 0.05,
  countdownZoom: 0.3,
  zoomRate: 2.4,
  heightRate: 6,
  rumbleRate: 9,
  shakeDecay: 2.4,
  kickDecay: 7,
};

/** Metres by which a full shake and a full rumble move the frame, across and down. */
const TREMOR_M = { shake: [0.26, 0.26], rumble: [0.063, 0.048] } as const;
/** rad/s: shake across, shake down, rumble across, rumble down. */
const TREMOR_W = [61, 47, 113, 97] as const;
const TAU = 2 * Math.PI;
/** Radians a frame. A faster tremor would fold into a slow sway at low frame rates. */
const TREMOR_CAP = 2.2;

export interface Rig {
  cam: { x: number; z: number; shake: number };
  /** Metres from the car to the place at which the camera looks. */
  lead: { x: number; z: number };
  /** Where the car was in the last frame. */
  behind: { x: number; z: number };
  zoom: number;
  ppm: number;
  ppmBase: number;
  shiftPunch: number;
  rumble: number;
  /** False makes the next frame place the camera on the car. */
  camInit: boolean;
  camH: number;
  _camHok: boolean;
  relevo: Scenery['relevo'];
  countdown: number;
  /** Whether the countdown begins with the flight to the grid. */
  flies: boolean;
  /** Phases of the tremor, and what they move the frame by, in pixels. */
  _fase: [number, number, number, number];
  _jx: number;
  _jy: number;
  cena: Pick<Scenery, 'voo'> | null;
}

export function follow(rig: Rig, car: DrawnCar, dt: number): void {
  const { cam, lead, behind, relevo } = rig;
  const ahead = FOLLOW.lead + Math.min(car.speed, FOLLOW.leadSpeed) * FOLLOW.leadPerSpeed;
  const gapX = Math.sin(car.yaw) * ahead - lead.x;
  const gapZ = Math.cos(car.yaw) * ahead - lead.z;
  const swing = rig.camInit ? dt * Math.min(FOLLOW.leadRate, FOLLOW.leadSwing / Math.max(0.1, Math.hypot(gapX, gapZ))) : 1;
  lead.x += gapX * Math.min(1, swing);
  lead.z += gapZ * Math.min(1, swing);
  const gaze = FOLLOW.gaze * (car._gaze ?? 0);
  const x = car.x + lead.x * Math.cos(gaze) + lead.z * Math.sin(gaze);
  const z = car.z + lead.z * Math.cos(gaze) - lead.x * Math.sin(gaze);
  // It drives along with the car and only eases what is left: else it would fall behind by more than the lead.
  // When a hit freezes the race, both stand.
  const driven = car.x === behind.x && car.z === behind.z ? 0 : dt;
  cam.x += car.vx * driven;
  cam.z += car.vz * driven;
  behind.x = car.x;
  behind.z = car.z;
  const share = rig.camInit ? Math.min(1, dt * TUNE.camFollow) : 1;
  cam.x += (x - cam.x) * share;
  cam.z += (z - cam.z) * share;
  if (!rig.camInit) {
    rig.camInit = true;
    rig._camHok = false;
  }
  cam.shake = Math.max(0, cam.shake - dt * FOLLOW.shakeDecay);
  if (relevo) {
    const height = relevo(cam.x, cam.z);
    rig.camH += (height - rig.camH) * (rig._camHok ? Math.min(1, dt * FOLLOW.heightRate) : 1);
    rig._camHok = true;
  }

  const fast = Math.min(1, car.speed / FOLLOW.wideSpeed);
  let zoom = 1 - fast * TUNE.camZoomSpeed - (burnsNitro(car) ? FOLLOW.boostZoom : 0);
  if (rig.countdown > 0) {
    const t = Math.min(1, rig.countdown / 3);
    zoom *= 1 - FOLLOW.countdownZoom * (1 - (1 - t) ** 2);
  }
  rig.zoom += (zoom - rig.zoom) * Math.min(1, dt * FOLLOW.zoomRate);
  if (rig.countdown > 0 && rig.flies) fly(rig, rig.cena?.voo(car, rig.countdown, x, z));
  rig.ppm = rig.ppmBase * rig.zoom;

  const buzz = fast * fast * 0.55 + (burnsNitro(car) ? 0.35 : 0) + (car.offTrack ? 0.7 : 0);
  rig.rumble += (buzz * TUNE.camRumble - rig.rumble) * Math.min(1, dt * FOLLOW.rumbleRate);
  if (car.shiftKick > 0) rig.shiftPunch = 1;
  if (rig.shiftPunch > 0) {
    rig.shiftPunch = Math.max(0, rig.shiftPunch - dt * FOLLOW.kickDecay);
    jolt(cam, 2.1 * dt * rig.shiftPunch, 0.35);
  }
}

/** Shakes the camera more, up to `most`; a stronger shake goes on as it is. */
export function jolt(cam: Rig['cam'], by: number, most: number): void {
  cam.shake = Math.max(cam.shake, Math.min(most, cam.shake + by));
}

function fly(rig: Rig, pose: FlightPose | null | undefined): void {
  if (!pose) return;
  rig.cam.x = pose.x;
  rig.cam.z = pose.z;
  rig.zoom = pose.zoom + (rig.zoom - pose.zoom) * pose.e;
  if (rig.relevo) rig.camH = rig.relevo(pose.x, pose.z);
}

/** Turns shake and rumble into this frame's offset. Phases add up, so a new frame rate never makes the picture jump. */
export function calcTremor(rig: Rig, dt: number): void {
  // A picture that stands still keeps its offset.
  if (dt <= 0) return;
  const { _fase: phase, rumble, ppm } = rig;
  const { shake } = rig.cam;
  const step = Math.min(dt, 0.1);
  const wave = TREMOR_W.map((wanted, i) => {
    const w = Math.min(wanted, TREMOR_CAP / step);
    phase[i] = (phase[i]! + w * step) % TAU;
    return (ppm * w) / wanted;
  });
  if (isCalm()) {
    rig._jx = rig._jy = 0;
    return;
  }
  rig._jx = Math.sin(phase[0]) * shake * TREMOR_M.shake[0] * wave[0]!;
  rig._jy = Math.cos(phase[1]) * shake * TREMOR_M.shake[1] * wave[1]!;
  if (rumble > 0.01) {
    rig._jx += Math.sin(phase[2]) * rumble * TREMOR_M.rumble[0] * wave[2]!;
    rig._jy += Math.sin(phase[3] + 2.1) * rumble * TREMOR_M.rumble[1] * wave[3]!;
  }
}
