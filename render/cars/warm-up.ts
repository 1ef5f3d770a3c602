// Everything about the cars of a race that is too slow for a racing frame, done while the lights are red.

import type { Race } from '../../sim/race.ts';
import { artKey, SPRITES } from './art.ts';
import { maskOf } from './mask.ts';
import { wheelTable } from './wheel-data.ts';
import { r2dFolha } from './wheel-sheets.ts';

/** Works for about `budget` milliseconds and tells whether every car is ready. Call it again until it is. */
export function aquecerCarros(race: Race, budget: number): boolean {
  if (!wheelTable()) return false;
  const until = performance.now() + budget;
  let ready = true;
  for (const key of new Set(race.cars.map(artKey))) {
    const frames = SPRITES.atlas?.[key]?.frames;
    if (!frames) {
      ready = false;
      continue;
    }
    for (const [pose, frame] of frames.entries()) {
      const image = SPRITES.img[key]?.[pose];
      if (!frame || !image || image._failed) continue;
      if (!image._ok) {
        ready = false;
        continue;
      }
      maskOf(image);
      if (performance.now() > until) return false;
    }
    if (r2dFolha(key) === null) ready = false;
    if (performance.now() > until) return false;
  }
  return ready;
}
