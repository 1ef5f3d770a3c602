// The weather of a race, and whether it is night.

import { parametro } from '../parameter.ts';

export interface WeatherDef {
  nome: string;
  /** Rain, snow, lightning and clouds, 0 to 1. */
  chuva: number;
  neve?: number;
  raios?: number;
  nuvens: number;
  /** Opacity of the sun's shadows. */
  sombra: number;
  /** Tint of the whole screen: red, green, blue, alpha. */
  tom: readonly [number, number, number, number] | null;
  molhado: boolean;
  noite?: boolean;
}

export const CLIMAS: Record<string, WeatherDef> = {
  sol: { nome: 'sol', chuva: 0, nuvens: 0.35, sombra: 0.3, tom: null, molhado: false },
  nublado: { nome: 'nublado', chuva: 0, nuvens: 0.85, sombra: 0.12, tom: [52, 62, 74, 0.16], molhado: false },
  garoa: { nome: 'garoa', chuva: 0.35, nuvens: 1, sombra: 0.07, tom: [40, 52, 66, 0.22], molhado: true },
  chuva: { nome: 'chuva', chuva: 1, nuvens: 1, sombra: 0.04, tom: [28, 38, 52, 0.30], molhado: true },
  neve: { nome: 'neve', chuva: 0, neve: 1, nuvens: 1, sombra: 0.05, tom: [196, 208, 224, 0.16], molhado: true },
  tempestade: { nome: 'tempestade', chuva: 1, raios: 1, nuvens: 1, sombra: 0.02, tom: [18, 24, 36, 0.38], molhado: true },
};

/** The weather of one race at a circuit. */
export function escolherClima(_lista: readonly string[], _id: string): WeatherDef {
  const forced = parametro('clima') ?? '';
  return (Object.hasOwn(CLIMAS, forced) && CLIMAS[forced]) || CLIMAS.sol!;
}

export function noiteReal(_id: string): boolean {
  return parametro('noite') === '1';
}

export function deNoite(clima: WeatherDef): WeatherDef {
  return { ...clima, noite: true, sombra: 0, tom: [6, 12, 34, 0.5] };
}
