// What buildings and stands hide of the things that are painted on the ground.

import { convexHull } from '../../maths/convex-hull.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { ScenePiece } from './piece.ts';
import { alturaArq, isStandPiece } from './stand-shape.ts';

/** Metres from a thing within which a column may cover it, and by which people rise over their seats. */
const REACH = 70;
const HEADS = 1;

/** Keeps the brush off every column that covers some of a thing at `at`, whose outline on the screen is given. */
export function clipOutStructures(scene: Surface & { pecas: readonly ScenePiece[] }, g: Context, at: GroundPoint, outline: readonly Point[]): void {
  const { W, H } = scene.R;
  const thing = extent(outline);
  for (const piece of scene.pecas) {
    if ((piece.cx - at.x) ** 2 + (piece.cz - at.z) ** 2 > REACH ** 2) continue;
    const column = silhouette(scene, piece);
    const { x0, x1, y0, y1 } = extent(column);
    if (x0 >= thing.x1 || x1 <= thing.x0 || y0 >= thing.y1 || y1 <= thing.y0) continue;
    g.beginPath();
    g.rect(0, 0, W, H);
    column.forEach(({ x, y }, i) => (i === 0 ? g.moveTo(x, y) : g.lineTo(x, y)));
    g.clip('evenodd');
  }
}

function silhouette({ R, relevo }: Surface, piece: ScenePiece): Point[] {
  const top = ({ x, z }: GroundPoint): number => {
    if (!isStandPiece(piece)) return piece.o.h;
    return piece.o.tetoDe < piece.o.prof ? piece.o.h : alturaArq(piece.o, x, z) + HEADS;
  };
  const points = piece.p.flatMap((p) => [
    R.toScreen(p.x, 0, p.z),
    R.toScreen(p.x, piece.o.base + top(p) - (relevo ? relevo(p.x, p.z) : 0), p.z),
  ]);
  const { x: centre } = R.toScreen(piece.cx, 0, piece.cz);
  // A pixel wider on both sides: no light between two columns.
  return convexHull(points, ({ x, y }) => [x, y]).map(({ x, y }) => ({ x: x + Math.sign(x - centre), y }));
}

function extent(points: readonly Point[]): { x0: number; x1: number; y0: number; y1: number } {
  const x = points.map((p) => p.x);
  const y = points.map((p) => p.y);
  return { x0: Math.min(...x), x1: Math.max(...x), y0: Math.min(...y), y1: Math.max(...y) };
}
