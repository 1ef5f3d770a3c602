// How the race is seen: from above unless another view has been chosen.

import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Renderer } from '../renderer.ts';

/** Paints one frame of a race that has been moved on already. `dt` is for what moves only on the screen, like rain. */
export type PaintRace = (view: Renderer, race: Race, hero: Vehicle, dt: number) => void;

let chosen: PaintRace | null = null;

/** The painter of the chosen view, null for the classic one. */
export function chosenView(): PaintRace | null {
  return chosen;
}

export function chooseView(view: PaintRace | null): void {
  chosen = view;
}
