// The renderer's own moving things: what race effects turn into, and what ages from frame to frame.

import type { Vehicle } from '../../sim/vehicle.ts';
import type { View } from '../view.ts';
import type { ParticleStore } from './particles.ts';

/** Seconds that an explosion is seen. */
export const EXPLO_T = 1.15;

export interface Explosion {
  x: number;
  z: number;
  /** The renderer's clock at its birth, in seconds. */
  t0: number;
}

export interface FloatingText {
  x: number;
  z: number;
  /** Lines that stood there before it. */
  row: number;
  text: string;
  color: string;
  /** Seconds left. */
  life: number;
}

export interface SpeechBubble {
  car: Vehicle;
  /** Bubbles that it stands over, so as not to cover them. */
  row: number;
  text: string;
  color: string;
  life: number;
}

/** Removes explosions that have burnt out. */
export function dropExplosions(stage: Stage): void {
  stage.explosoes = stage.explosoes.filter((e) => stage.time - e.t0 < EXPLO_T);
}

export interface Stage extends View, ParticleStore {
  /** At most 8. */
  explosoes: Explosion[];
  /** At most 20, oldest first. */
  floaters: FloatingText[];
  /** At most 6, one a car. */
  bubbles: SpeechBubble[];
}
