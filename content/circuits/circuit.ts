// What the game's tables know of a circuit. Its scene and its dress are only drawn, and loaded by themselves.

import type { Card } from './card.ts';
import type { CircuitDef } from './line.ts';
import type { Music } from './music.ts';

/** A stretch of road that does something to the cars on it. */
export interface ZoneDef {
  /** Lap fraction where it begins. */
  s: number;
  /** Metres along the track. */
  len?: number;
  /** Metres from the centreline, positive to the left of travel. */
  u?: number;
  /** Half of its width, in metres. */
  w?: number;
  /** Ramps: factor on the take-off speed. */
  power?: number;
  /** Pits: `slick` is oil, anything else damages. */
  kind?: string;
  /** Damage a second. */
  dps?: number;
}

export interface BillboardDef {
  /** Lap fraction. */
  s: number;
  /** 1 stands to the left of travel, -1 to the right. */
  side: 1 | -1;
  text: string;
  color: string;
}

/** Lap fractions here count from the start line of the stored centreline. */
export interface Course {
  /** Place in the season, from 1 on. */
  stage: number;
  /** Permanent key of records, rankings and stored races: it keeps the name of the city that raced here first. */
  id: string;
  name: string;
  subtitle: string;
  country: string;
  difficulty: number;
  /** Colour of the ground; top of the sky, and the colour nearer to the horizon. */
  ground: string;
  sky: [string, string];
  pads: ZoneDef[];
  /** In place of the common ones. */
  boards?: BillboardDef[];
}

export interface Circuit {
  line: CircuitDef;
  /** Cosine and sine of the turn that lets the road leave the start line straight up the screen. */
  turn: readonly [number, number];
  track: Course;
  card: Card;
  music: Music;
}
