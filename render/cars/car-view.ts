// What the picture keeps on the race's own records. The simulation never reads it.

import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Point } from '../view.ts';

/** The screen point of a picture's anchor: its centre column on its contact row. */
export interface SupportPoint extends Point {
  /** The pose and the scale that it holds for. */
  idx: number;
  sc: number;
}

/** Slants a picture: a point `d` pixels right of the pivot moves down by `m` × `d`. */
export interface TyreLineShear {
  m: number;
  /** Pivot, in picture pixels right of the anchor. */
  px: number;
  idx: number;
}

interface Puff {
  /** Seconds old. */
  t: number;
  /** Its way in radians, and factors on its speed and size. */
  a: number;
  v: number;
  r: number;
}

/** A missile's well in a hood. */
export interface Bay {
  /** 0 closed, 1 with the hatch slid back under the hood. */
  p: number;
  /** Height of the cradle: 0 at the bottom of the well, 1 raised. */
  s: number;
  /** A missile lies on the cradle. */
  m: boolean;
  /** The next missile's way onto the lowered cradle, 0 to 1. */
  c?: number;
  /** Seconds since the last launch, and the cradle's height at it. */
  flash: number;
  sTiro?: number;
  fumo: Puff[];
}

/** Other views read it too, and keep things of their own on the bay. */
export interface HoodBayState {
  /** When it was last advanced. */
  t: number;
  ammo: number;
  l: [Bay];
}

export interface CarView {
  /** Pose before the latest tick, from which frames between two ticks are drawn. */
  _px?: number;
  _pz?: number;
  _pyaw?: number;
  /** Radians by which its driver looks into a turn that the race does not know of yet. */
  _gaze?: number;
  /** Level of the brake light, 0 to 1. */
  _brake?: number;
  /** Where its picture stands, and how the picture is slanted on the grid. */
  _ap?: SupportPoint;
  _al?: TyreLineShear;
  /** Lean of the body, in radians. */
  _lean?: number;
  /** When its wheels last turned, the angle of the rims, their last turn and the steering, in radians. */
  _rodaT?: number;
  _giro?: number;
  _passo?: number;
  _esterco?: number;
  /** While it is seen from between two heights that it was painted from: whether the higher one shows. */
  _nivB?: boolean | undefined;
  /** The heading that its picture showed last. */
  _pose?: number;
  /** The missile bay in its hood. */
  _baia?: HoodBayState;
  /** What sets the swing of its crown apart from others. */
  _coroaSem?: number;
  /** Its player's place on the leaderboard, 1 to 3, and photo; the page writes them. */
  coroa?: number;
  fotoImg?: HTMLImageElement;
}

/** A car as painters see it. */
export type DrawnCar = Vehicle & CarView;

/** The race leaves a wreck as it drove, its boost too. */
export const burnsNitro = ({ boosting, wiped }: Vehicle): boolean => boosting && !(wiped > 0);

export type DrawnRace = Race & {
  /** How far the frame lies between the last two ticks, 0 to 1; the game loop writes it. */
  alfa?: number;
};
