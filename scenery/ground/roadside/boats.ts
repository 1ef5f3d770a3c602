// Yachts in a harbour, moored with their sterns to the quay.

import type { GroundPoint } from '../../../render/view.ts';
import { contains } from '../../geometry.ts';
import { caixa, type Terrain } from '../../plane.ts';
import { hash } from '../../random.ts';
import type { Site } from '../../site.ts';
import type { GroundLists } from '../areas.ts';
import type { Yard } from './plot.ts';
import { prism, type Corner, type Solid } from './solids.ts';

/** Metres of quay from one yacht to the next, and share of the berths that are taken. */
const BERTH = 7;
const TAKEN = 0.75;
/** Metres from the wall within which the water must begin, and from the quay to a stern. */
const QUAY = 9;
const GANGWAY = 0.9;
/** Metres from stern to bow. */
const LONG = { least: 11, most: 16 };
/** Metres above the water that every yacht stays below. */
const TALLEST = 4;

const HULLS = ['#F4F2EA', '#E7ECEE', '#F4F2EA', '#1E3147', '#F4F2EA'];
const DECK = '#C9A878';
const CABIN = '#FBFAF5';
const GLASS = '#22384A';

/** A yacht seen from above: shares of its length from the stern on, and of half its beam. */
const PLAN = [[0, 0.86], [0.5, 1], [0.78, 0.74], [0.93, 0.3], [1, 0.02]] as const;

interface Berth {
  stern: GroundPoint;
  /** Unit vector to the bow. */
  ahead: GroundPoint;
  long: number;
  /** Half the width. */
  beam: number;
}

type Harbour = Pick<Site, 'tr' | 'relevo'> & Pick<GroundLists, 'aguas'>;

export function moor(scene: Harbour): Yard[] {
  const berths: Berth[] = [];
  for (const side of [-1, 1] as const) {
    for (let s = 0; s < scene.tr.length; s += BERTH / 3) {
      const berth = berthAt(scene, s, side);
      if (berth && berths.every(({ stern }) => Math.hypot(stern.x - berth.stern.x, stern.z - berth.stern.z) > BERTH)) berths.push(berth);
    }
  }
  const taken: Berth[] = [];
  return berths.flatMap((berth, i) => {
    if (hash(i) >= TAKEN || !taken.every((other) => isApart(berth, other))) return [];
    taken.push(berth);
    return [yacht(scene, berth, HULLS[i % HULLS.length]!)];
  });
}

/** The berth straight out from a place on the road, if there is water enough. */
function berthAt({ tr, aguas }: Harbour, s: number, side: -1 | 1): Berth | null {
  const { x, z, tan } = tr.pointAt(s);
  const ahead = { x: -tan.z * side, z: tan.x * side };
  const at = (out: number, across = 0): GroundPoint => ({ x: x + ahead.x * out - ahead.z * across, z: z + ahead.z * out + ahead.x * across });
  const far = at(tr.halfWidth + QUAY);
  const water = aguas.find(({ p }) => contains(p, far));
  if (!water) return null;
  let shore = tr.halfWidth + QUAY;
  while (shore > tr.halfWidth && contains(water.p, at(shore - 0.5))) shore -= 0.5;
  const long = LONG.least + (LONG.most - LONG.least) * hash(Math.round(s) + side);
  const beam = 0.15 * long + 0.5;
  const from = shore + GANGWAY;
  const isFree = [0, 0.5, 1.1].every((t) => [-beam, beam].every((w) => contains(water.p, at(from + t * long, w))));
  return isFree ? { stern: at(from), ahead, long, beam } : null;
}

/** Whether two yachts lie beside each other: in a bay their bows could meet. */
function isApart(a: Berth, b: Berth): boolean {
  const keel = ({ stern, ahead, long }: Berth): GroundPoint[] =>
    [0, 0.25, 0.5, 0.75, 1].map((t) => ({ x: stern.x + ahead.x * t * long, z: stern.z + ahead.z * t * long }));
  return keel(a).every((p) => keel(b).every((q) => Math.hypot(p.x - q.x, p.z - q.z) > a.beam + b.beam));
}

function yacht(scene: Terrain, { stern, ahead, long, beam }: Berth, color: string): Yard {
  /** What lies between two heights and two shares of the length, `wide` of the beam. */
  const layer = ([from, to]: readonly [number, number], wide: number, y0: number, y1: number, paint: string): Solid => {
    const half = PLAN.map(([t, w]) => [from + (to - from) * t, w * beam * wide] as const);
    const outline = [...half.map(([t, w]) => [t, -w] as const), ...half.map(([t, w]) => [t, w] as const).reverse()];
    const ring = (y: number): Corner[] =>
      outline.map(([t, w]) => ({ x: stern.x + ahead.x * t * long - ahead.z * w, y, z: stern.z + ahead.z * t * long + ahead.x * w }));
    return prism(ring(y0), ring(y1), paint);
  };
  const layers = [
    layer([0, 1], 1, 0, 1.25, color),
    layer([0.02, 0.96], 0.86, 1.25, 1.3, DECK),
    layer([0.2, 0.74], 0.72, 1.3, 1.75, CABIN),
    layer([0.2, 0.72], 0.7, 1.75, 2.35, GLASS),
    layer([0.14, 0.66], 0.74, 2.35, 2.6, CABIN),
    layer([0.24, 0.5], 0.5, 2.6, 3.3, CABIN),
  ];
  const things = layers.map((solid, i) => ({ ...solid, d: stern.x + stern.z + 0.01 * i }));
  return { steps: [], things, people: [], caixa: caixa(scene, things.flatMap(({ shadow }) => shadow), TALLEST) };
}
