// Pictures of the driver's limbs, and where they join.

import { lazyData } from '../../../data-file.ts';
import { assetUrl } from '../../../images.ts';
import { insidePicture, type InsidePicture } from '../../interior/light.ts';
import type { HandState } from '../state.ts';

type Pair = readonly [x: number, y: number];

/** A hand with its forearm below, or a boot. */
export interface Piece {
  w: number;
  h: number;
  /** What lies on the wheel or the knob, and what on the pedal, in shares of the picture. */
  m?: Pair;
  t?: Pair;
  /** Share of its width that hand or boot take. */
  lp: number;
  /** Degrees that a hand leans. */
  a?: number;
}

export type DriverSpriteSet = Record<'braco' | 'cambio' | 'pe-d' | 'pe-e', Piece>;

/** In shares of the wheel's picture, from its corner; they may lie outside of it. */
export interface Rect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface ForearmArt extends Rect {
  pulso: Pair;
  cotovelo: Pair;
}

export interface HandsArt {
  /** Where the wheel with both gloves on it lies. */
  bake: Rect;
  estados: HandState[];
  'ante-e': ForearmArt;
  'ante-d': ForearmArt;
}

export const PIL = lazyData<Record<string, DriverSpriteSet | undefined>>('cars/piloto.json');
export const MAOS = lazyData<Record<string, HandsArt | undefined>>('cars/maos.json');

export const imPil = (key: string, name: string, prefix = 'piloto'): InsidePicture | null => insidePicture(assetUrl(`cars/${prefix}-${key}-${name}.webp`));
export const imMao = (key: string, name: string): InsidePicture | null => imPil(key, name, 'maos');
