// What crosses the sky: a helicopter now and then, the drone that films the leader, flocks on their way.

import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { disc, oval } from '../../render/shapes.ts';
import { withState, type Context, type GroundPoint } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import { SOMBRA, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import { drawWide, drawWings, type Species } from './birds.ts';
import { pronto } from './sprites.ts';

/**
 * Moves and draws all air traffic in one call a frame: `fly` advances the clocks by `dt`, then
 * passes the helicopter, the drone and the flocks in that order, so later ones paint over earlier
 * ones. What must last between frames lives in the `Aircraft` object, which these functions change
 * in place. The helicopter is stored as an offset from the camera and so travels with it, while
 * the drone and the flocks hold positions in the world. Shadows go down before the body that
 * throws them.
 */
type Sky = Surface & Air;

/** Where it began, from the camera. */
interface Helicopter extends GroundPoint {
  /** First of its two frames. */
  b: number;
  /** 1 from left to right, -1 back. */
  d: number;
  t: number;
  /** Opacity. */
  seen: number;
}

/**
 * `x` and `z` are the flock's middle in the world, `dx` and `dz` a unit heading, so `v` is in
 * metres a second. Each entry of `m` is a bird with its own offset from the middle and its own
 * rhythm.
 */
interface Flock extends GroundPoint {
  dx: number;
  dz: number;
  v: number;
  y: number;
  tipo: Species | 'urubu';
  m: { ox: number; oz: number; oy: number; ph: number; rt: number; bo: number }[];
}

export interface Aircraft {
  heli: Helicopter | null;
  /** Seconds to the next helicopter, and to the next flock. */
  prox: number;
  nextFlock: number;
  drone: (GroundPoint & { ang: number }) | null;
  fl: Flock[];
  /** Seconds. */
  t: number;
}

/** Metres: how high they fly, and how wide a helicopter and a drone are. */
const HIGH = { heli: 55, drone: 14 };
const WIDE = { heli: 13, drone: 2.4 };
/**
 * It goes along with the race and crosses the frame above the cars: metres from the camera along either axis at both
 * ends of its way, metres a second, and metres of the screen between its row and the camera's.
 */
const HELICOPTER = { from: 36, speed: 12, row: [16, 20], models: [6, 18] } as const;
/** Metres before and behind the camera where a flock comes and goes. */
const FLOCK = { from: 105, to: 115 };

/** Opacity over a car. */
const FADED = 0.3;

const between = (a: number, b: number): number => a + (b - a) * Math.random();
/**
 * Frame 6 gives `voo_06`; without the padding the names of frames below 10 would not match.
 */
const machine = (frame: number): string => `voo_${String(frame).padStart(2, '0')}`;

export function fly(scene: Sky, g: Context, sky: Aircraft, race: Race | null, density: number, dt: number): void {
  sky.t += dt;
  flyHelicopter(scene, g, sky, race, dt);
  // The drone needs a race because it follows a car.
  if (sky.drone && race) flyDrone(scene, g, sky.drone, race, dt);
  // While it rains harder than 0.5 or the first bird picture isn't ready, the flocks neither move
  // nor count down; they go on from where they stopped.
  if (scene.clima.chuva <= 0.5 && pronto('ave_00')) flyFlocks(scene, g, sky, density, dt);
}

function flyHelicopter(scene: Sky, g: Context, sky: Aircraft, race: Race | null, dt: number): void {
  const { R } = scene;
  sky.prox -= dt;
  if (!sky.heli && sky.prox <= 0) {
    const d = Math.random() < 0.5 ? 1 : -1;
    const b = HELICOPTER.models[Math.floor(HELICOPTER.models.length * Math.random())]!;
    // At 55 metres up the helicopter would appear far above the camera's row, so both axes get the
    // same shift to bring it back to 16 to 20 metres of screen from it. The flight adds to one
    // axis what it takes from the other, so this shift stays whole.
    const nearer = (HIGH.heli * ISO_H - between(...HELICOPTER.row)) / ISO_Y / 2;
    sky.heli = { b, x: nearer + HELICOPTER.from * d, z: nearer - HELICOPTER.from * d, d, t: 0, seen: 1 };
  }
  const { heli } = sky;
  if (!heli) return;
  heli.t += dt;
  const way = HELICOPTER.speed * heli.t;
  // The way is 72 metres, which takes 6 seconds at 12 metres a second. Only then is the pause
  // drawn anew, which overrides whatever `prox` counted down during the flight.
  if (way > 2 * HELICOPTER.from) {
    sky.heli = null;
    sky.prox = between(25, 55);
    return;
  }
  const place = { x: R.cam.x + heli.x - way * heli.d, z: R.cam.z + heli.z + way * heli.d };
  const wide = WIDE.heli * R.ppm;
  shade(scene, g, place, HIGH.heli, 0.4 * wide, 0.13 * wide, 0.3 * scene.clima.sombra);
  const at = R.toScreen(place.x, HIGH.heli, place.z);
  const overCar = race?.cars.some(({ x, y, z }) => {
    const car = R.toScreen(x, y, z);
    return Math.abs(car.x - at.x) < 0.7 * wide && Math.abs(car.y - at.y) < 0.45 * wide;
  });
  // Closes a share of the gap each frame: at 60 frames a second about 0.13, so opacity goes from 1
  // to about 0.91 in the first frame over a car. The cap at 1 keeps a long frame from
  // overshooting.
  heli.seen += ((overCar ? FADED : 1) - heli.seen) * Math.min(1, 8 * dt);
  withState(g, () => {
    g.globalAlpha *= heli.seen;
    drawWide(g, machine(heli.b + (Math.floor(14 * heli.t) % 2)), at.x, at.y, wide, heli.d < 0);
  });
}

function flyDrone(scene: Sky, g: Context, drone: NonNullable<Aircraft['drone']>, race: Race, dt: number): void {
  const { R } = scene;
  const leader = race.order?.[0] ?? race.cars[0]!;
  const near = Math.min(1, 0.8 * dt);
  // It trails a point 10 metres back along the leader's yaw. This runs before the test for the
  // screen, so the drone keeps up even while it is out of sight.
  drone.x += (leader.x - 10 * Math.sin(leader.yaw) - drone.x) * near;
  drone.z += (leader.z - 10 * Math.cos(leader.yaw) - drone.z) * near;
  drone.ang += dt;
  const at = R.toScreen(drone.x, HIGH.drone + 0.4 * Math.sin(2.1 * drone.ang), drone.z);
  if (!R.onScreen(at, 50)) return;
  const wide = WIDE.drone * R.ppm;
  shade(scene, g, drone, HIGH.drone, 0.4 * wide, 0.15 * wide, 0.18);
  drawWide(g, machine(0), at.x, at.y, wide, false);
  // `ang` grows by a second each second, so the lamp changes colour every half second.
  const color = Math.floor(2 * drone.ang) % 2 === 0 ? 'rgba(255,40,40,0.8)' : 'rgba(40,255,90,0.8)';
  if (R.quality > 0) disc(R.gg, at.x, at.y - 0.2 * wide, 0.3 * R.ppm, color);
}

function shade({ R, clima }: Sky, g: Context, { x, z }: GroundPoint, y: number, rx: number, ry: number, alpha: number): void {
  if (clima.sombra <= 0.05) return;
  const under = R.toScreen(x + SOMBRA.x * y, 0, z + SOMBRA.z * y);
  oval(g, under.x, under.y, rx, ry, `rgba(0,0,0,${alpha.toFixed(3)})`);
}

function flyFlocks(scene: Sky, g: Context, sky: Aircraft, density: number, dt: number): void {
  const { cam } = scene.R;
  sky.nextFlock -= dt;
  // The countdown runs on below zero while the sky is full, so a new flock sets out as soon as
  // there is room.
  if (sky.nextFlock <= 0 && sky.fl.length < (density < 0.6 ? 2 : 3)) {
    sky.fl.push(newFlock(cam, density));
    sky.nextFlock = between(18, 48);
  }
  sky.fl = sky.fl.filter((flock) => {
    flock.x += flock.dx * flock.v * dt;
    flock.z += flock.dz * flock.v * dt;
    // Distance from the camera measured along the heading: a flock starts at -105 and is dropped
    // at 115, however far aside it flies.
    return (flock.x - cam.x) * flock.dx + (flock.z - cam.z) * flock.dz < FLOCK.to;
  });
  for (const { x, z, y, dx, dz, tipo, m } of sky.fl) {
    const glides = tipo === 'urubu';
    for (const { ox, oz, oy, ph, rt, bo } of m) {
      const at = { x: x + ox, y: y + oy + 0.5 * Math.sin(1.1 * sky.t + bo), z: z + oz };
      const flaps = Math.sin(0.8 * sky.t + bo) > 0.6;
      // An `urubu` beats its wings only while the sine is above 0.6 and otherwise holds frame 2;
      // it borrows the `pombo` pictures at 2.4 times the size.
      const beat = glides ? (flaps ? 8 * sky.t : 2) : sky.t * rt + ph;
      drawWings(scene, g, glides ? 'pombo' : tipo, at, Math.floor(beat), dz < dx, glides ? 2.4 : 1);
    }
  }
}

function newFlock(cam: GroundPoint, density: number): Flock {
  const heading = between(0, 2 * Math.PI);
  const [dx, dz] = [Math.cos(heading), Math.sin(heading)];
  const aside = 90 * between(-0.5, 0.5);
  const tipo = Math.random() < 0.22 ? 'urubu' : Math.random() < 0.5 ? 'pombo' : 'pega';
  const glides = tipo === 'urubu';
  // Both ends are included: for 3 to 5 the draw lies from 3 up to 6 and is rounded down.
  const [least, most] = glides ? [1, 2] : density < 0.6 ? [3, 5] : [4, 10];
  return {
    x: cam.x - FLOCK.from * dx - aside * dz,
    z: cam.z - FLOCK.from * dz + aside * dx,
    dx,
    dz,
    v: glides ? between(5, 8) : between(9, 13),
    y: glides ? 22 : between(12, 20),
    tipo,
    m: Array.from({ length: Math.floor(between(least, most + 1)) }, () => ({
      ox: between(-3.5, 3.5), oz: between(-3.5, 3.5), oy: between(-1.2, 1.2), ph: between(0, 8), rt: between(9, 14), bo: between(0, 2 * Math.PI),
    })),
  };
}
