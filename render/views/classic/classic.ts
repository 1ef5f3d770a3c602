// The race from high above, over its shoulder.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { bringBetween } from '../../cars/between-poses.ts';
import type * as Debug from '../../debug.ts';
import type { SkidStore } from '../../effects/skids.ts';
import { drawFloaters } from '../../effects/texts.ts';
import type { GlowLayer } from '../../glow.ts';
import type { Context } from '../../view.ts';
import { listFrame, type CityView } from './frame-list.ts';
import { drawGround, type TileView } from './ground/tiles.ts';
import { paintItem } from './painters.ts';
import { drawSkids } from './skids.ts';
import { drawSpeedLines } from './speed-lines.ts';
import { drawVignette } from './vignette.ts';

/** The frame as the view from above knows it. */
export type ClassicView = TileView & CityView & SkidStore & Debug.DebugView & {
  readonly ctx: Context;
  readonly glow: GlowLayer;
  readonly glowG: GlowLayer;
  /** Paints a part of the frame; false when it failed. */
  attempt(part: string, paint: () => void): boolean;
};

/** Live figures, for those who ask for them. */
let debug: typeof Debug | null = null;
let asked = false;

export function paintClassic(view: ClassicView, race: Race, hero: Vehicle, dt: number): void {
  const { ctx: g, W, H, glow, glowG, cena } = view;
  bringBetween(race);
  glow.begin(W, H);
  glowG.begin(W, H);
  view.attempt('ground', () => drawGround(view, g));
  if (!view.minimo) view.attempt('skids', () => drawSkids(view, g));
  if (view.quality > 0) glowG.compositarBrilho(g, W, H);

  const list = listFrame(view, race);
  view.attempt('scenery', () => cena?.coletar(list, race, hero, dt));
  list.sort((a, b) => a.d - b.d);
  // What fails is left out, and painting goes on with the next.
  for (let next = 0; next < list.length;) {
    view.attempt('things', () => {
      while (next < list.length) paintItem(view, g, list[next++]!);
    });
  }
  if (view.quality > 0) glow.compositarBrilho(g, W, H);

  view.attempt('overlay', () => cena?.depois(g, race, hero, dt));
  if (!view.minimo) view.attempt('speed lines', () => drawSpeedLines(view, g, hero));
  view.attempt('texts', () => drawFloaters(view, g));
  drawVignette(g, W, H);
  view.stats.draws = list.length;
  if (!globalThis.ZNK_DEBUG) return;
  debug?.drawDebug(view, g, race, hero);
  if (asked) return;
  asked = true;
  void import('../../debug.ts').then((module) => (debug = module));
}
