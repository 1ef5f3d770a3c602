// Shapes that follow the road, as its painters need them.

import type { Context, GroundPoint } from '../../render/view.ts';
import { addPolygon, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Road, RoadSegment } from './analysis.ts';

export type RoadView = Surface & Pick<Site, 'tr' | 'pista0'> & Road;

export type Segments = readonly RoadSegment[];

/** Metres above the ground, from the lowest layer to the highest. */
export const LIFT = { under: -0.01, tone: 0.001, patch: 0.002, crack: 0.003, rubber: 0.004, brake: 0.005, paint: 0.006, film: 0.007, glint: 0.008 };

/** Fills polygons as one shape, so that no ground shines through between neighbours. */
export function fillAll({ R }: Surface, g: Context, polygons: Iterable<readonly GroundPoint[]>, y: number): void {
  g.beginPath();
  for (const polygon of polygons) addPolygon(R, g, polygon, y);
  g.fill();
}

/** Fills everything of one colour together. */
export function fillByColor(scene: Surface, g: Context, things: Iterable<readonly [color: string, polygon: GroundPoint[]]>, y: number): void {
  const colors = new Map<string, GroundPoint[][]>();
  for (const [color, polygon] of things) {
    const same = colors.get(color);
    if (same) same.push(polygon);
    else colors.set(color, [polygon]);
  }
  for (const [color, polygons] of colors) {
    g.fillStyle = color;
    fillAll(scene, g, polygons, y);
  }
}

/** A stretch of the road from `u0` to `u1` metres left of its middle. */
export function across({ ponto }: Pick<Road, 'ponto'>, { i, j }: RoadSegment, u0: number, u1: number): GroundPoint[] {
  return [ponto(i, u0), ponto(j, u0), ponto(j, u1), ponto(i, u1)];
}

/** Where a stretch begins and ends, `u0` and `u1` metres left of the middle. */
export function ends({ bordas, ponto, tr }: RoadView, { i, j, d0 }: RoadSegment, u0: number, u1 = u0): readonly [GroundPoint, GroundPoint] {
  return bordas ? [bordas.Pc(d0, u0), bordas.Pc(tr.dist[i + 1]!, u1)] : [ponto(i, u0), ponto(j, u1)];
}

/** Adds a line along a stretch to the path under way. */
export function traceAlong(scene: RoadView, g: Context, f: RoadSegment, u: number): void {
  const { R } = scene;
  const [a, b] = ends(scene, f, u);
  const from = R.toScreen(a.x, LIFT.tone, a.z);
  const to = R.toScreen(b.x, LIFT.tone, b.z);
  g.moveTo(from.x, from.y);
  g.lineTo(to.x, to.y);
}
