// Rounds a lap to centimetres so that the game's search puts the start line where it should.

import type { Point } from '../../content/circuitos.ts';
import type { FittedLap } from './fit.ts';
import { startBends } from './measure.ts';
import type { Design } from './plan.ts';
import { AHEAD, BACK } from './shape.ts';
import type { Place } from './source-line.ts';
import { STORED } from './targets.ts';

const TRIES = 200_000;

/** Centimetres that a point may move aside. */
const FARTHEST = 6;

/** Intervals beyond which a place no longer competes with the start over the same points. */
const FAR = 24;

/** Points around the moved start line settle a few centimetres aside; `cost` tells how well. */
export function settle(id: string, lap: FittedLap): { control: Point[]; cost: number } {
  const { design } = lap.plan;
  const { points, start, comprimento, ruler } = design;
  // what is left of the closing error, millimetres, is spread over the lap
  const places = Array.from(lap.x, (x, i): Place => [
    Math.round((x - (lap.end[0] * i) / points) * 100),
    Math.round((lap.z[i]! - (lap.end[1] * i) / points) * 100),
  ]);
  const pinned = new Set([0]);
  STORED[id]?.control?.forEach(([x, z], i) => {
    places[i] = [Math.round(x * 100), Math.round(z * 100)];
    pinned.add(i);
  });
  if (ruler) layRuler(places, design, ruler).forEach((i) => pinned.add(i));

  const reach = (ruler ?? 10) + 3;
  const loose: number[] = [];
  for (let i = -5; i <= reach; i++) {
    const k = (start + i + points) % points;
    if (!pinned.has(k)) loose.push(k);
  }
  const far = startBends(toPoints(places, 1), comprimento).filter((_, i) => apart(i, start, points) > FAR);
  const judge = startCost(design, places, loose, reach, Math.min(...far));
  const cost = anneal(places, loose, judge);
  return { control: toPoints(places, 100), cost };
}

const toPoints = (places: Place[], unit: number): Point[] => places.map(([x, z]) => ({ x: x / unit, z: z / unit }));

const apart = (i: number, j: number, count: number): number => Math.min((i - j + count) % count, (j - i + count) % count);

/** Lays exactly equal intervals, shifted until rounding alone favours the second of the tied starts. */
function layRuler(places: Place[], { start, heading = 0, comprimento }: Design, intervals: number): number[] {
  const first = start - BACK;
  const step = [Math.cos, Math.sin].map((part) => Math.round(500 * part((heading * Math.PI) / 180)));
  const [x, z] = places[first]!;
  const laid = Array.from({ length: intervals + 1 }, (_, i) => first + i);
  for (let shift = 0; shift < 49; shift++) {
    laid.forEach((k, i) => {
      places[k] = [x + (shift % 7) - 3 + step[0]! * i, z + Math.floor(shift / 7) - 3 + step[1]! * i];
    });
    const bends = startBends(toPoints(places, 100), comprimento);
    if (bends[start + 1]! < bends[start]!) break;
  }
  return laid;
}

/** Tells how far the places, as they are now, miss the wanted start; `rival` is the best start far away. */
function startCost(design: Design, places: Place[], loose: number[], reach: number, rival: number): () => number {
  const { start, points, bend, heading, sway } = design;
  const before = new Map(loose.map((i) => [i, places[i]]));
  const first = FAR + BACK + 1;
  const last = FAR + AHEAD + 1;

  return () => {
    const roads: [x: number, z: number, length: number][] = [];
    for (let i = -first; i <= last; i++) {
      const from = places[(start + i + points) % points]!;
      const to = places[(start + i + 1 + points) % points]!;
      const [dx, dz] = [to[0] - from[0], to[1] - from[1]];
      const length = Math.hypot(dx, dz);
      roads.push([dx / length, dz / length, length]);
    }
    let own = 0;
    let next = rival;
    for (let k = -FAR; k <= FAR; k++) {
      const road = roads[k + first]!;
      let widest = 0;
      for (let i = -BACK; i <= AHEAD; i++) {
        const other = roads[k + i + first]!;
        widest = Math.max(widest, 1 - (other[0] * road[0] + other[1] * road[1]));
      }
      if (k) next = Math.min(next, widest);
      else own = widest;
    }
    let cost = 4 * Math.log1p(Math.max(0, Math.abs(own - bend) - 4e-6) * 1e6) + Math.max(0, own * 1.08 + 2e-7 - next) * 3e6;
    if (!sway && heading !== undefined) {
      const degrees = Math.atan2(roads[first]![1], roads[first]![0]) * (180 / Math.PI);
      cost += Math.max(0, Math.abs(degrees - heading) - 0.06) * 100;
    }
    for (let i = -6; i <= reach + 1; i++) {
      if ((start + i + points) % points === points - 1) continue;
      const length = roads[i + first]![2];
      cost += 20 * (Math.max(0, 494.4 - length) + Math.max(0, length - 501.6));
    }
    // neighbours should move alike
    for (const i of loose) {
      const j = (i + 1) % points;
      const [a, b] = [before.get(i)!, before.get(j) ?? places[j]!];
      const dx = places[i]![0] - a[0] - places[j]![0] + b[0];
      const dz = places[i]![1] - a[1] - places[j]![1] + b[1];
      cost += 0.02 * (dx ** 2 + dz ** 2);
    }
    return cost;
  };
}

/** Simulated annealing: moves the loose places centimetre by centimetre to where they cost least. */
function anneal(places: Place[], loose: number[], judge: () => number): number {
  const random = repeatable(7);
  const before = places.slice();
  let cost = judge();
  let least = cost;
  let best = places.slice();
  for (let k = 0; k < TRIES; k++) {
    const i = loose[Math.floor(random() * loose.length)]!;
    const old = places[i]!;
    places[i] = [old[0] + Math.floor(random() * 3) - 1, old[1] + Math.floor(random() * 3) - 1];
    if (Math.hypot(places[i][0] - before[i]![0], places[i][1] - before[i]![1]) > FARTHEST) {
      places[i] = old;
      continue;
    }
    const next = judge();
    if (next < cost || random() < Math.exp((cost - next) / (3 * (1 - k / TRIES) ** 2 + 1e-3))) {
      cost = next;
      if (cost < least) {
        least = cost;
        best = places.slice();
      }
    } else {
      places[i] = old;
    }
  }
  places.splice(0, places.length, ...best);
  return least;
}

/** Random numbers, 0 to 1, the same every time. */
function repeatable(seed: number): () => number {
  return () => {
    seed = (seed * 48271) % 2147483647;
    return seed / 2147483647;
  };
}
