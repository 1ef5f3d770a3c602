// Headlights on the road. Their light ends at walls and at cars, which so have shadows.

import { clamp } from '../../../../maths/numbers.ts';
import type { Race } from '../../../../sim/race.ts';
import type { Track } from '../../../../sim/track.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import type { Context } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill } from '../batch.ts';
import { cam, perto, prof } from '../camera.ts';
import { mundo } from '../world.ts';
import { luzChao } from './ground-light.ts';

const FAROL = {
  raios: 17,
  /** Radians to either side, and metres: of a step, and at most. */
  abre: 0.35,
  passo: 1.6,
  longe: 44,
  /** Metres between which the light is even. */
  faixas: [0.6, 2, 3.6, 5.4, 7.4, 9.6, 12, 14.6, 17.5, 20.7, 24.2, 28, 32.2, 36.8, 44],
};
/** Fans of light over each other: how far out they reach, and how strong they are. */
const LAYERS = [[1, 0.11], [0.8, 0.1], [0.6, 0.1], [0.42, 0.11], [0.26, 0.12]] as const;
/** Metres within which a car has lights, and throws a shadow into another's. */
const REACH = 170;
const SHADOW = 55;
/** Right under the camera a fan would be a pane. How far ahead of it a car's light begins, and is whole: metres for each that the camera is high. */
const NEAR = { from: 1, whole: 2.6 };
/** Added to the index of a blocked place. */
const BLOCKED = 1_000_000;

/** Where each car was last found on the lap: the search begins there. */
const hints = new WeakMap<Vehicle, number>();

export function luzesCarros(g: Context, race: Race, strength: number): void {
  const before = g.globalCompositeOperation;
  abreLote(g);
  for (const car of race.cars) {
    const shown = clamp((prof(car.x, car.z) / cam.y - NEAR.from) / (NEAR.whole - NEAR.from), 0, 1);
    if (car.wiped > 0 || car.airborne || shown === 0 || !perto(car.x, car.z, REACH, 50)) continue;
    const { i } = mundo.track.project(car.x, car.z, hints.get(car));
    hints.set(car, i);
    const others = race.cars.filter(
      (other) => other !== car && !(other.wiped > 0) && Math.abs(other.x - car.x) < SHADOW && Math.abs(other.z - car.z) < SHADOW,
    );
    paintFan(g, raysOf(mundo.track, others, car, i), strength * shown);
  }
  g.globalCompositeOperation = 'lighter';
  try {
    fechaLote();
  } finally {
    g.globalCompositeOperation = before;
  }
}

interface Ray {
  x: number;
  z: number;
  dx: number;
  dz: number;
  free: number;
  /** 0 in the middle of the fan, 1 at its edges. */
  out: number;
}

function raysOf(track: Track, others: readonly Vehicle[], car: Vehicle, hint: number): Ray[] {
  const { hullHL, hullHW } = car.cfg;
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  return Array.from({ length: FAROL.raios }, (_, j) => {
    const t = (j / (FAROL.raios - 1)) * 2 - 1;
    const ahead = Math.cos(t * FAROL.abre);
    const aside = Math.sin(t * FAROL.abre);
    const dx = sin * ahead + cos * aside;
    const dz = cos * ahead - sin * aside;
    const x = car.x + sin * 0.97 * hullHL + cos * t * 0.62 * hullHW;
    const z = car.z + cos * 0.97 * hullHL - sin * t * 0.62 * hullHW;
    return { x, z, dx, dz, free: farolAlcance(track, others, x, z, dx, dz, hint), out: Math.abs(t) };
  });
}

function paintFan(g: Context, rays: readonly Ray[], strength: number): void {
  for (let band = 1; band < FAROL.faixas.length; band++) {
    const d0 = FAROL.faixas[band - 1]!;
    const d1 = FAROL.faixas[band]!;
    const falloff = 1 / (1 + ((d0 + d1) / 40) ** 2);
    for (const [out, weight] of LAYERS) {
      const alpha = weight * falloff * strength;
      if (alpha < 0.004) continue;
      const fan = rays.filter((ray) => ray.out <= out);
      for (const { x, z, dx, dz, free } of fan) corner(x + dx * Math.min(d1, free), 0.03, z + dz * Math.min(d1, free));
      for (const { x, z, dx, dz, free } of fan.reverse()) corner(x + dx * Math.min(d0, free), 0.03, z + dz * Math.min(d0, free));
      // In steps, so that few colours are filled.
      fill(g, `rgba(255,232,190,${(Math.round(alpha / 0.005) * 0.005).toFixed(3)})`);
    }
  }
}

/** Metres that light goes from a place along a direction. */
export function farolAlcance(
  track: Track,
  others: readonly Vehicle[],
  x: number,
  z: number,
  dx: number,
  dz: number,
  hint: number,
): number {
  let near = hint;
  for (let d = FAROL.passo; d <= FAROL.longe; d += FAROL.passo) {
    const found = farolBate(track, others, x + dx * d, z + dz * d, near);
    if (found < BLOCKED) {
      near = found;
      continue;
    }
    let free = d - FAROL.passo;
    let blocked = d;
    for (let i = 0; i < 4; i++) {
      const middle = (free + blocked) / 2;
      if (farolBate(track, others, x + dx * middle, z + dz * middle, near) < BLOCKED) free = middle;
      else blocked = middle;
    }
    return free;
  }
  return FAROL.longe;
}

/** The centreline point next to a place; a million more where something stands. */
export function farolBate(track: Track, others: readonly Vehicle[], x: number, z: number, hint: number): number {
  const { i, u } = track.project(x, z, hint);
  const wall = (u > 0 ? track.wallPos : track.wallNeg)?.[i] ?? track.halfWidth;
  const blocked = Math.abs(u) >= wall || others.some((other) => covers(other, x - other.x, z - other.z));
  return blocked ? i + BLOCKED : i;
}

function covers({ yaw, cfg }: Vehicle, dx: number, dz: number): boolean {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  return Math.abs(dx * sin + dz * cos) < cfg.hullHL && Math.abs(dx * cos - dz * sin) < cfg.hullHW;
}

/** Pools of light before a car: metres ahead, their radius and strength. */
const POOLS = [[8, 4.5, 0.3], [15, 6.5, 0.34], [25, 9.5, 0.3], [38, 13, 0.2]] as const;
const WARM = '255,226,176';

/** What the lamps add to a night that already lies over the frame; seen from one's own car above all. */
export function lightRoadAhead(g: Context, hero: Vehicle, strength: number): void {
  const [dx, dz] = [Math.sin(hero.yaw), Math.cos(hero.yaw)];
  const free = farolAlcance(mundo.track, [], hero.x, hero.z, dx, dz, hero.hint);
  for (const [ahead, radius, light] of POOLS) {
    if (ahead < free + 2) luzChao(g, hero.x + dx * ahead, hero.z + dz * ahead, radius, WARM, light * strength);
  }
}
