// Behind the guard-rail: spectators, tents, terraces, the pits. They stand still, so they belong to the ground's tiles.

import type { Context } from '../../../render/view.ts';
import { addPolygon, dentro, type ScreenBox, type Surface } from '../../plane.ts';
import type { Site } from '../../site.ts';
import type { Air } from '../../weather/weather.ts';
import { paintSpectator } from './people.ts';
import type { Yard } from './plot.ts';
import { paintSolid } from './solids.ts';

/**
 * Paints the yards that overlap the window in layers: one wash of shadow, then the steps, then
 * solids and people interleaved by depth. Nothing is kept between calls.
 */
export type RoadsideScene = Surface & Pick<Site, 'd' | 'def'> & Pick<Air, 'clima'> & { yards: readonly Yard[] };

export function paintRoadside(scene: RoadsideScene, g: Context, window: ScreenBox): void {
  const seen = scene.yards.filter(({ caixa }) => dentro(caixa, window));
  if (seen.length === 0) return;
  // Smaller `d` lies farther from the camera. Sorting across yards lets neighbours overlap
  // correctly, and `flatMap` makes a new array, so the yards keep their own order.
  const farthestFirst = <Thing extends { d: number }>(list: (yard: Yard) => Thing[]): Thing[] => seen.flatMap(list).sort((a, b) => a.d - b.d);
  const steps = farthestFirst((yard) => yard.steps);
  const things = farthestFirst((yard) => yard.things);
  const people = farthestFirst((yard) => yard.people);

  if (scene.clima.sombra > 0.01) {
    g.fillStyle = `rgba(10,20,10,${scene.clima.sombra})`;
    g.beginPath();
    // One path with a single fill: separate translucent fills would darken wherever shadows
    // overlap.
    for (const { shadow } of [...steps, ...things]) addPolygon(scene.R, g, shadow);
    g.fill();
  }
  for (const solid of steps) paintSolid(scene, g, solid);
  let next = 0;
  for (const solid of things) {
    // Merges two sorted lists: people at 5 and 9 with a solid at 7 paint as 5, 7, 9. On a tie the
    // person comes after the solid.
    for (; next < people.length && people[next]!.d < solid.d; next++) paintSpectator(scene, g, people[next]!);
    paintSolid(scene, g, solid);
  }
  // People nearer than the last solid, or everybody if there are no solids.
  for (; next < people.length; next++) paintSpectator(scene, g, people[next]!);
}
