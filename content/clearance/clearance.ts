// Moves scenery off the road: it was laid out around the full-size circuits, and ours are shorter and wider.

import { hypot } from '../../maths/dmath.ts';
import type { Point } from '../circuitos.ts';
import { perto, segs, type Nearest, type Place, type Segment } from './centreline.ts';
import { LIFT, sweptOutline } from './outline.ts';

interface Road {
  /** Metres from the centreline to the wall. */
  halfWidth: number;
  pts: readonly Point[];
}

interface Building {
  p: Place[];
  /** Metres. */
  h?: number;
}

interface Stand {
  p: Place[];
}

/** x, z and perhaps the scale. */
type Tree = readonly [x: number, z: number, scale?: number];

interface Scenery {
  predios?: Building[];
  arquibancadas?: Stand[];
  arvores?: Tree[];
  /** How many things were dropped, moved and lowered. */
  _pistaLivre?: { removidos: number; afastados: number; baixados?: number };
}

/** A place on an outline, and the nearest one on the centreline. */
interface Sample extends Nearest {
  x: number;
  z: number;
}

interface Placed<Thing> {
  thing: Thing;
  moved: boolean;
  lowered?: boolean;
}

/** Metres to keep from the wall. */
export const FOLGA = { predio: 7, arq: 10, arvore: 5.5, cerca: 0 };

/** Metres that a thing may move; one that needs more stood on the track. */
const FARTHEST = { building: 24, lowBuilding: 90, stand: 70 };

/** Shares of a building's height to try: the lower it is, the less of the road its top hides. */
const LOWERED = [1, 0.85, 0.7, 0.58, 0.46, 0.36, 0.28, 0.2];

/** Metres below which no building is lowered. */
const LOW = 12;

/** Metres to the top of a tree of scale 1. */
const CROWN = 9;

/** So near the centreline, in metres, there is no telling which side a thing stood on. */
const ON_THE_LINE = 0.05;

/** A copy of the scene in which buildings, grandstands and trees stand clear of the road. */
export function limpa<Scene extends Scenery | null | undefined>(track: Road | null | undefined, scene: Scene): Scene {
  if (!scene || !track?.pts) return scene;
  const road = segs(track);
  const wall = track.halfWidth || 17.2;
  const report: Scenery['_pistaLivre'] = { removidos: 0, afastados: 0 };

  const clear = <Thing>(things: Thing[] | undefined, place: (thing: Thing) => Placed<Thing> | null): Thing[] =>
    (things ?? []).flatMap((thing) => {
      const placed = place(thing);
      if (!placed) {
        report.removidos++;
        return [];
      }
      if (placed.moved) report.afastados++;
      if (placed.lowered) report.baixados = (report.baixados ?? 0) + 1;
      return [placed.thing];
    });

  return {
    ...scene,
    predios: clear(scene.predios, (building) => placeBuilding(road, building, wall + FOLGA.predio)),
    arquibancadas: clear(scene.arquibancadas, (stand) => placeStand(road, stand, wall + FOLGA.arq)),
    arvores: clear(scene.arvores, (tree) => placeTree(road, tree, wall + FOLGA.arvore)),
    _pistaLivre: report,
  };
}

function placeBuilding(road: Segment[], building: Building, margin: number): Placed<Building> | null {
  const full = building.h || 10;
  const low = Math.min(full, LOW);
  const at = (h: number, farthest: number): Placed<Building> | null => {
    const pushed = pushOff(road, building.p, margin, farthest, (foot) => sweptOutline(foot, h));
    return pushed && { thing: { ...building, p: pushed.p, h }, moved: pushed.metres > 0.01, lowered: h < full };
  };
  for (const share of LOWERED) {
    const h = Math.max(low, full * share);
    const placed = at(h, FARTHEST.building);
    if (placed) return placed;
    if (h === low) break;
  }
  return at(low, FARTHEST.lowBuilding);
}

function placeStand(road: Segment[], stand: Stand, margin: number): Placed<Stand> | null {
  const pushed = pushOff(road, stand.p, margin, FARTHEST.stand);
  return pushed && { thing: { ...stand, p: pushed.p }, moved: pushed.metres > 0.01 };
}

function placeTree(road: Segment[], tree: Tree, margin: number): Placed<Tree> | null {
  let [x, z] = tree;
  const scale = tree[2] || 1;
  const target = margin + 1.5 * scale;
  const top = LIFT * CROWN * scale;
  for (let round = 0; round < 14; round++) {
    const foot = perto(road, x, z);
    const d = Math.min(foot.d, perto(road, x - top / 2, z - top / 2).d, perto(road, x - top, z - top).d);
    if (d >= target) {
      return { thing: tree.length > 2 ? [x, z, tree[2]] : [x, z], moved: x !== tree[0] || z !== tree[1] };
    }
    const dx = x - foot.qx;
    const dz = z - foot.qz;
    const length = hypot(dx, dz);
    if (length < ON_THE_LINE) return null;
    const step = Math.min(6, target - d + 0.4);
    x += (dx / length) * step;
    z += (dz / length) * step;
  }
  return null;
}

/** Moves a polygon away from the road until its outline keeps the margin; null when it would go too far. */
function pushOff(
  road: Segment[],
  polygon: Place[],
  margin: number,
  farthest: number,
  outline = (p: Place[]): Place[] => p,
): { p: Place[]; metres: number } | null {
  let p = polygon.map(([x, z]): Place => [x, z]);
  let metres = 0;
  for (let round = 0; round < 12; round++) {
    const worst = worstSample(road, outline(p), margin);
    if (!worst) return { p, metres };
    let dx = worst.x - worst.qx;
    let dz = worst.z - worst.qz;
    let length = hypot(dx, dz);
    if (length < ON_THE_LINE) {
      dx = p.reduce((sum, [x]) => sum + x, 0) / p.length - worst.qx;
      dz = p.reduce((sum, [, z]) => sum + z, 0) / p.length - worst.qz;
      length = hypot(dx, dz) || 1;
    }
    const step = margin - worst.d + 0.4;
    metres += step;
    if (metres > farthest) return null;
    const moveX = (dx / length) * step;
    const moveZ = (dz / length) * step;
    p = p.map(([x, z]) => [x + moveX, z + moveZ]);
  }
  return null;
}

/** Of places on a polygon's edges, a sixth apart, the nearest to the road; null when all keep the margin. */
function worstSample(road: Segment[], polygon: Place[], margin: number): Sample | null {
  let worst: Sample | null = null;
  let least = margin;
  let last: Sample = { d: 0, qx: 0, qz: 0, x: 0, z: 0 };
  for (let i = 0; i < polygon.length; i++) {
    const [ax, az] = polygon[i]!;
    const [bx, bz] = polygon[(i + 1) % polygon.length]!;
    for (let j = 0; j <= 6; j++) {
      const x = ax + ((bx - ax) * j) / 6;
      const z = az + ((bz - az) * j) / 6;
      // a sample is no nearer to the road than the last one less the way between them
      if (last.d - Math.abs(x - last.x) - Math.abs(z - last.z) > least) continue;
      last = { ...perto(road, x, z), x, z };
      if (last.d < least) {
        worst = last;
        least = last.d;
      }
    }
  }
  return worst;
}
