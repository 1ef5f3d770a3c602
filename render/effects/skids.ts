// What tyres leave on the road, and the smoke and sparks of the tyres and bodies that leave it there.

import { byCar } from '../../content/cars/cars.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { GroundPoint, View } from '../view.ts';

/** What a tyre left between two drawn frames. */
interface SkidMark {
  tyre: GroundPoint;
  x1: number;
  z1: number;
  x2: number;
  z2: number;
  /** Seconds left, and at birth. */
  life: number;
  max: number;
  /** 0 to 1: how hard the tyre worked. */
  heat: number;
}

export interface SkidStore {
  /** Oldest first. */
  skids: SkidMark[];
  /** By car id: where its rear tyres were in the frame before. */
  carState: Map<string, { known: boolean; left: GroundPoint; right: GroundPoint }>;
}

const MAX_MARKS = 900;
const LIFE = 9;
/** m/s. */
const SLOWEST = 5;

const PNEU_TRAS = byCar((car) => car.rearTyres);

function pneuTras(car: Vehicle): readonly [number, number] {
  return PNEU_TRAS[car.cfg.id] ?? PNEU_TRAS.revolto!;
}

export function updateSkids(view: View & SkidStore, race: Race, dt: number): void {
  for (const car of race.cars) {
    let tyres = view.carState.get(car.id);
    if (!tyres) view.carState.set(car.id, (tyres = { known: false, left: { x: 0, z: 0 }, right: { x: 0, z: 0 } }));
    const { cfg, yaw } = car;
    const [axle, tread] = pneuTras(car);
    const back = (cfg.hullHL || cfg.halfLength) * axle;
    const beside = (cfg.hullHW || cfg.halfWidth) * tread;
    const x = car.x - Math.sin(yaw) * back;
    const z = car.z - Math.cos(yaw) * back;
    const acrossX = Math.cos(yaw) * beside;
    const acrossZ = -Math.sin(yaw) * beside;

    const loose = car.driftActive || car.input.handbrake || car.slickTime > 0;
    const slides = tyres.known && loose && car.speed > SLOWEST && !car.airborne && car.wiped <= 0;
    const heat = slides ? Math.min(1, (car.drift + (car.input.handbrake ? 0.5 : 0)) * 1.2) : null;
    roll(view.skids, tyres.left, x - acrossX, z - acrossZ, heat);
    roll(view.skids, tyres.right, x + acrossX, z + acrossZ, heat);
    tyres.known = true;
    if (slides && Math.random() < 0.7) smokeTyres(view, x, z);

    if (car.wiped > 0) {
      if (Math.random() < 0.55) smokeWreck(view, car);
    } else if (car.wallHit > 0.28 && !car.airborne) {
      throwSparks(view, car);
    }
  }
  age(view.skids, dt);
}

/** Moves a tyre on; with heat it leaves rubber on the way. */
function roll(skids: SkidMark[], tyre: GroundPoint, x: number, z: number, heat: number | null): void {
  if (heat !== null) skids.push({ tyre, x1: tyre.x, z1: tyre.z, x2: x, z2: z, life: LIFE, max: LIFE, heat });
  tyre.x = x;
  tyre.z = z;
}

function age(skids: SkidMark[], dt: number): void {
  let kept = 0;
  for (const mark of skids) {
    mark.life -= dt;
    if (mark.life > 0) skids[kept++] = mark;
  }
  skids.length = kept;
  if (kept > MAX_MARKS) skids.splice(0, kept - MAX_MARKS);
}

function around(reach: number): number {
  return (2 * Math.random() - 1) * reach;
}

function smokeTyres(view: View, x: number, z: number): void {
  view.spawn(x, z, 0.25, {
    life: 0.85,
    color: '#CFCFE2',
    size: 1.9,
    vy: 2.4,
    grav: -1.1,
    smoke: true,
    vx: around(2.5),
    vz: around(2.5),
  });
}

function smokeWreck(view: View, car: Vehicle): void {
  view.spawn(car.x + around(1), car.z + around(1), 0.5, {
    life: 1.3,
    color: Math.random() < 0.25 ? '#FFC53D' : '#6E6880',
    size: 2.3,
    vy: 3.4,
    grav: -0.8,
    smoke: true,
    vx: around(1.25),
    vz: around(1.25),
  });
}

function throwSparks(view: View, car: Vehicle): void {
  const count = Math.round(2 + 7 * car.wallHit);
  for (let i = 0; i < count; i++) {
    const angle = car.yaw + Math.PI + around(1.1);
    view.spawn(car.x, car.z, 0.35, {
      vx: Math.sin(angle) * (6 + 10 * Math.random()),
      vz: Math.cos(angle) * (6 + 10 * Math.random()),
      vy: 2 + 5 * Math.random(),
      life: 0.28 + 0.22 * Math.random(),
      color: Math.random() < 0.5 ? '#FFF4C8' : '#FFA23C',
      size: 0.7,
      grav: -16,
      glow: true,
    });
  }
}
