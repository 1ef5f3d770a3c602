// What the weather lays over the picture.

import type { Context } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';

export interface Cloud {
  x: number;
  z: number;
  r: number;
  a: number;
}

export interface RainDrop {
  x: number;
  y: number;
  /** Factors of speed and length. */
  v: number;
  l: number;
}

export interface Splash {
  x: number;
  y: number;
  /** Age, 0 to 1. */
  t: number;
}

export interface SnowFlake {
  x: number;
  y: number;
  c: 0 | 1 | 2;
  f: number;
}

export interface Lightning {
  /** Seconds to the next flash, and since the last. */
  prox: number;
  t: number;
  /** Share of the screen's width, and distance from near to far. */
  x: number;
  d: number;
  cam: { w: number; y: number; p: Path2D } | null;
}

export function makeClouds(): Cloud[] {
  return [];
}

export function drawCloudShadows(_scene: Cenario, _g: Context): void {}

export function drawTint(_scene: Cenario, _g: Context): void {}

export function chover(_scene: Cenario, _g: Context, _dt: number): void {}

export function nevar(_scene: Cenario, _g: Context, _dt: number): void {}

export function trovejar(_scene: Cenario, _g: Context, _dt: number, _horizon?: number): void {}
