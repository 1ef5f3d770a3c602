// The six kinds of weather, and what night makes of them.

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
  tom: Tint | null;
  molhado: boolean;
  noite?: boolean;
}

/** Ground direction and strength of the wind. */
export interface Wind {
  x: number;
  z: number;
  forca: number;
}

/** The weather of a race, and its clock. */
export interface Air {
  readonly clima: WeatherDef;
  readonly vento: Wind;
  /** Seconds of scenery time. */
  t: number;
}

type Tint = readonly [red: number, green: number, blue: number, alpha: number];

export const CLIMAS: { sol: WeatherDef } & Record<string, WeatherDef> = {
  sol: { nome: 'sol', chuva: 0, nuvens: 0.35, sombra: 0.3, tom: null, molhado: false },
  nublado: { nome: 'nublado', chuva: 0, nuvens: 0.85, sombra: 0.12, tom: [52, 62, 74, 0.16], molhado: false },
  garoa: { nome: 'garoa', chuva: 0.35, nuvens: 1, sombra: 0.07, tom: [40, 52, 66, 0.22], molhado: true },
  chuva: { nome: 'chuva', chuva: 1, nuvens: 1, sombra: 0.04, tom: [28, 38, 52, 0.3], molhado: true },
  neve: { nome: 'neve', chuva: 0, neve: 1, nuvens: 1, sombra: 0.05, tom: [196, 208, 224, 0.16], molhado: true },
  tempestade: { nome: 'tempestade', chuva: 1, raios: 1, nuvens: 1, sombra: 0.02, tom: [18, 24, 36, 0.38], molhado: true },
};

const TOM_NOITE: { sol: Tint } & Record<string, Tint> = {
  sol: [6, 12, 34, 0.5],
  nublado: [6, 10, 24, 0.55],
  garoa: [5, 9, 20, 0.58],
  chuva: [4, 8, 18, 0.6],
  neve: [10, 16, 34, 0.45],
  tempestade: [3, 6, 14, 0.62],
};

/** The weather of that name. Names come from addresses and from outside. */
export function weatherNamed(nome: unknown): WeatherDef | null {
  return typeof nome === 'string' && Object.hasOwn(CLIMAS, nome) ? CLIMAS[nome]! : null;
}

export function deNoite(clima: WeatherDef): WeatherDef {
  return { ...clima, noite: true, sombra: 0, tom: TOM_NOITE[clima.nome] ?? TOM_NOITE.sol };
}
