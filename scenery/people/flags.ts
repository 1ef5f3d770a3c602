// Flags, and the colours of the countries.

import { imutavel, type Picture } from '../../render/baked.ts';
import type { Context } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';

export type CountryColors = readonly [string, string];

export const CORES_PAIS: Record<string, CountryColors> = {
  BR: ['#1F9D4A', '#FFD21F'],
};

export interface SceneFlag {
  x: number;
  z: number;
  /** Absolute height of the pole's foot. */
  y: number;
  mastro: number;
  fase: number;
  tipo: 'br' | 'verde';
  d: number;
}

/** A country's colours; those of Brazil for a country that the table does not know. */
export function countryColors(code: string): CountryColors {
  return (Object.hasOwn(CORES_PAIS, code) && CORES_PAIS[code]) || CORES_PAIS.BR!;
}

export function pintaBandeira(_code: string): Picture {
  return imutavel(60, 42, () => {});
}

export function placeFlags(_scene: Cenario): SceneFlag[] {
  return [];
}

export function desenhaBandeira(_scene: Cenario, _g: Context, _flag: SceneFlag): void {}
