// Where things lie in each cockpit, in pixels of its picture. The picture was made after the same numbers.

import cabins from '../../../content/cars/cabins.json' with { type: 'json' };
import type { GaugeKind } from './dials/scales.ts';

export type Box = readonly [x0: number, y0: number, x1: number, y1: number];
type Place = readonly [x: number, y: number];

/** The lit frame behind the wheel of a car without round gauges. */
export interface DigitalFrame {
  /** The arc of the revs: middle, inner and outer radius, and its ends in degrees. */
  c: Place;
  r: Place;
  a: readonly [from: number, to: number];
  vel: Box;
  rpm?: Box;
  marcha: Box;
  canais: readonly (readonly ['agua' | 'oleo' | 'turbo' | 'afr', ...Box])[];
}

export interface Cabin {
  /** The middle of the steering wheel, in shares of the picture. */
  hub: Place;
  /** Its width as a share of the picture's, and how far it sits down the column. */
  volante: { esc: number; desce: number };
  /** The gear lever: its part of the picture, its foot, the row where its ball ends, its size when drawn. */
  manopla: { r: Box; p: Place; s: number; e: number };
  /** Middles of the pedals, width of a boot, and where the left one rests. */
  pedals: { emb: Place | null; freio: Place; acel: Place; bota: number; descanso: Place | null };
  /** Glass of the mirror on the door and of the one inside. */
  mirrors: { esq: Box; int: Box };
  /** Round gauges with the radius of their faces. */
  g: readonly (readonly [kind: GaugeKind, x: number, y: number, r: number])[];
  /** The niche of the display unit, and whether it takes the wide one. */
  ap: Box;
  plus: boolean;
  tela?: Box;
  quadro?: DigitalFrame;
}

export const CABINS = cabins as unknown as Readonly<Record<string, Cabin | undefined>>;

/** An automatic has no clutch: fingers change its gears, and its lever is a selector. */
export const isAutomatic = (key: string): boolean => CABINS[key]?.pedals.emb === null;

/** Where a cockpit's picture lies on the screen, and how many pixels one of its own takes. */
export interface Placing {
  x: number;
  y: number;
  k: number;
}
