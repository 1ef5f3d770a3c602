// The weather of a race: asked for, or as it is at the real circuit, or drawn.

import { parametro } from '../../ui/parameter.ts';
import { climaRealAtualiza, climaRealDe, readingOf } from './live.ts';
import { CLIMAS, weatherNamed, type WeatherDef } from './weather.ts';

/** Shares of a whole, not of each other; whatever is left over is sunshine. */
const WEIGHTS = new Map([['sol', 0.5], ['nublado', 0.25], ['garoa', 0.15], ['chuva', 0.1]]);

export function escolherClima(lista: readonly string[], id: string): WeatherDef {
  const chosen = weatherNamed(parametro('clima') ?? globalThis.ZNK_CLIMA) ?? weatherNamed(climaRealDe(id));
  if (chosen) return chosen;
  void climaRealAtualiza();
  const draw = Math.random();
  let sum = 0;
  const drawn = lista.find((nome) => draw < (sum += WEIGHTS.get(nome) ?? 0));
  return weatherNamed(drawn) ?? CLIMAS.sol;
}

export function noiteReal(id: string): boolean {
  const asked = parametro('noite');
  if (asked === '1' || asked === '0') return asked === '1';
  return globalThis.ZNK_NOITE ?? readingOf(id)?.dia === 0;
}
