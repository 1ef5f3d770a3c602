// The birds of a circuit: where they live, and how they flee from cars.

import type { GroundPoint } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { FreeGround } from '../free-ground.ts';
import type { Surface } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import { piado, type CircuitSound } from '../sound/ambience.ts';
import type { Grandstand } from '../structures/piece.ts';

export interface SceneBird {
  /** Lapwing, pigeon, or a bird that soars and never lands. */
  tipo: 'quero' | 'pombo' | 'urubu';
  gaivota?: boolean;
  x: number;
  z: number;
  y: number;
  voo: boolean;
  casa: GroundPoint;
  /** Seconds on the bird's own clock. */
  t: number;
  /** Heading; for a soaring bird its place on the circle. */
  ang: number;
  /** Speed of pecking; for a soaring bird radians a second. */
  ritmo: number;
  raio?: number;
  /** Seconds that this flight takes. */
  dur?: number;
}

/** Metres, seconds, metres a second. */
const HABITS = {
  quero: { fright: 15, flight: 3, more: 2, height: 5, speed: 7 },
  pombo: { fright: 13, flight: 5, more: 4, height: 9, speed: 9 },
} as const;
/** Seconds more for a bird that would come down on water or on a roof. */
const AGAIN = 1.5;
/** Metres from home beyond which a bird in flight turns back. */
const TETHER = 30;

export function montarAves(scene: Pick<Site, 'tr' | 'd' | 'free' | 'rua'> & { arqs: readonly Grandstand[] }): SceneBird[] {
  const rnd = new Rnd(2718);
  const birds = [...(scene.rua ? [] : lapwings(scene, rnd)), ...pigeons(scene, rnd)];
  return [...birds.filter((bird) => scene.free.isOpen(bird)), ...soaring(scene, rnd)];
}

/** Pairs on the grass beside the road. */
function lapwings({ tr, free }: Pick<Site, 'tr' | 'free'>, rnd: Rnd): SceneBird[] {
  const birds: SceneBird[] = [];
  for (let i = 0; i < 18; i++) {
    const s = rnd.next() * tr.length;
    const side = rnd.next() < 0.5 ? -1 : 1;
    const { x, z } = tr.pointAt(s, side * (tr.halfWidth + rnd.range(3, 16)));
    if (free.fromWall({ x, z }) < 2) continue;
    const casa = { x, z };
    birds.push(onGround('quero', casa, x, z, rnd, 0.8, 1.3), onGround('quero', casa, x + 1.2, z + 0.6, rnd, 0.8, 1.3));
  }
  return birds;
}

/** Flocks in front of the stands. */
function pigeons({ tr, arqs }: Pick<Site, 'tr'> & { arqs: readonly Grandstand[] }, rnd: Rnd): SceneBird[] {
  const places: GroundPoint[] = [];
  for (const { F0, Lv, Dv, comp } of arqs) {
    for (let l = 10; l < comp; l += 60) places.push({ x: F0.x + Lv.x * l - Dv.x * 3, z: F0.z + Lv.z * l - Dv.z * 3 });
  }
  if (places.length === 0) places.push(tr.pointAt(0, tr.halfWidth + 8));
  const birds: SceneBird[] = [];
  for (let flock = 0; flock < Math.min(5, places.length); flock++) {
    const { x, z } = places[(3 * flock) % places.length]!;
    for (let i = 0; i < 9; i++) {
      const [px, pz] = [x + rnd.range(-3, 3), z + rnd.range(-3, 3)];
      birds.push(onGround('pombo', { x, z }, px, pz, rnd, 0.9, 1.2));
    }
  }
  return birds;
}

function onGround(
  tipo: SceneBird['tipo'],
  casa: GroundPoint,
  x: number,
  z: number,
  rnd: Rnd,
  slow: number,
  fast: number,
): SceneBird {
  return { tipo, x, z, y: 0, voo: false, casa, t: rnd.next() * 5, ang: rnd.next() * 2 * Math.PI, ritmo: rnd.range(slow, fast) };
}

/** Circles on the viewer's side of the road: their height lifts them up the screen, over the road. */
function soaring({ tr, d, rua }: Pick<Site, 'tr' | 'd' | 'rua'>, rnd: Rnd): SceneBird[] {
  const gaivota = rua && (d.fauna ?? []).includes('gaivota');
  return Array.from({ length: 6 }, (_, i) => {
    const s = ((i + 0.3) / 6) * tr.length;
    const { tan } = tr.pointAt(s, 0);
    const side = tan.x - tan.z > 0 ? 1 : -1;
    const { x, z } = tr.pointAt(s, side * (tr.halfWidth + 26));
    const y = 20 + rnd.next() * 8;
    const raio = rnd.range(18, 34);
    const ang = rnd.next() * 2 * Math.PI;
    const ritmo = rnd.range(0.18, 0.3) * (rnd.next() < 0.5 ? -1 : 1);
    return { tipo: 'urubu', gaivota, x, z, y, voo: true, casa: { x, z }, t: 0, ang, ritmo, raio };
  });
}

interface Aviary extends CircuitSound, Pick<Surface, 'R'>, Pick<Site, 'free'> {
  aves: readonly SceneBird[];
}

export function passoAves(scene: Aviary, race: Race, dt: number): void {
  scene.aves.forEach((bird, i) => {
    bird.t += dt;
    if (bird.tipo === 'urubu') {
      bird.ang += bird.ritmo * dt;
      bird.x = bird.casa.x + Math.cos(bird.ang) * bird.raio!;
      bird.z = bird.casa.z + Math.sin(bird.ang) * bird.raio!;
    } else if (bird.voo) {
      fly(bird, HABITS[bird.tipo], i, scene.free, dt);
    } else if (isFrightened(bird, race, HABITS[bird.tipo].fright)) {
      takeOff(bird, HABITS[bird.tipo]);
      if (bird.tipo === 'quero') piado(scene, bird);
    } else if (Math.random() < 0.4 * dt) {
      bird.x += (Math.random() - 0.5) * 0.4;
      bird.z += (Math.random() - 0.5) * 0.4;
    }
  });
}

function isFrightened({ x, z }: SceneBird, race: Race, reach: number): boolean {
  for (const car of race.cars) if ((car.x - x) ** 2 + (car.z - z) ** 2 < reach * reach) return true;
  return false;
}

type Habits = (typeof HABITS)[keyof typeof HABITS];

function takeOff(bird: SceneBird, { flight, more }: Habits): void {
  bird.voo = true;
  bird.t = 0;
  bird.ang = Math.atan2(bird.z - bird.casa.z, bird.x - bird.casa.x) + Math.random() - 0.5;
  bird.dur = flight + more * Math.random();
}

function fly(bird: SceneBird, { height, speed }: Habits, i: number, free: FreeGround, dt: number): void {
  const q = bird.t / bird.dur!;
  bird.y = Math.sin(Math.min(1, q) * Math.PI) * height;
  bird.ang += Math.sin(1.3 * bird.t + i) * 0.9 * dt;
  bird.x += Math.cos(bird.ang) * speed * dt;
  bird.z += Math.sin(bird.ang) * speed * dt;
  const [homeX, homeZ] = [bird.casa.x - bird.x, bird.casa.z - bird.z];
  if (homeX ** 2 + homeZ ** 2 > TETHER ** 2) bird.ang += (Math.atan2(homeZ, homeX) - bird.ang) * 1.5 * dt;
  if (q < 1) return;
  if (free.isOpen(bird)) {
    bird.voo = false;
    bird.y = 0;
  } else {
    bird.dur! += AGAIN;
  }
}
