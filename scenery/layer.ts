// How a layer of live sprites extends the scenery: at these points, and nowhere else.

import type { DrawItem } from '../render/draw-item.ts';
import type { Life } from '../render/scenery.ts';
import type { Context, Point } from '../render/view.ts';
import type { Race } from '../sim/race.ts';
import type { SceneBird } from './birds/birds.ts';
import type { Cenario } from './scenery.ts';
import type { StandPiece } from './structures/stand-shape.ts';

/** Painters that answer true have painted the thing; otherwise the scenery does. */
export interface SceneLayer extends Life {
  /** Over the ground of a tile, over its road, and under and over its fences and boards. */
  ground(g: Context): void;
  road(g: Context): void;
  boardFeet(g: Context): void;
  boardTops(g: Context): void;
  person(): boolean;
  birdOnGround(g: Context, bird: SceneBird): boolean;
  birdsInFlight(g: Context): boolean;
  /** A stretch of a row of seats, and what stands before the first one. */
  row(g: Context, from: Point, to: Point, metres: number, frame: number, back: boolean, phase: number, start: number): boolean;
  standFront(g: Context, piece: StandPiece): void;
  rain(g: Context, dt: number): boolean;
  /** A cheer goes through the crowd, 0 to 1. */
  cheer(strength: number): void;
  react(race: Race, dt: number): void;
  collect(list: DrawItem[]): void;
  /** What flies over everything, before the frame is tinted, and the fog after it. */
  aircraft(g: Context, dt: number): void;
  fog(g: Context): void;
}

/** The unit of the layer, as the scenery finds it. */
export interface LayerUnit {
  /** The layer for a scenery that has been built, a part at each step; null when there is none for its circuit, or it fails. */
  dress(scene: Cenario): Iterator<void, SceneLayer | null>;
}
