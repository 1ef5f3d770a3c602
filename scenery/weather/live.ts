// The weather that it is right now at the real circuits. Whatever goes wrong with it changes nothing.

import { AUTODROMOS, FORECAST, forecastAt } from '../../protocol/weather.ts';
import { settings } from '../../ui/settings.ts';
import { local } from '../../ui/store.ts';
import { parametro } from '../../ui/parameter.ts';
import { weatherNamed } from './weather.ts';

const STORE_KEY = 'znk2_clima_real';
/** Milliseconds: until the next question, until an answer is worth nothing, and of waiting for one. */
export const VALIDADE_CR = 20 * 60_000;
const TOO_OLD = 3 * 60 * 60_000;
const TIMEOUT = 8000;
/** Milliseconds in which nobody is asked twice, whatever came of it. */
const PATIENCE = 10 * 60_000;

interface RealWeather {
  clima: string | null;
  codigo?: number;
  nuvens?: number;
  /** 1 by day, 0 by night. */
  dia?: number;
  temp?: number;
  hora?: string;
}

type Readings = Record<string, RealWeather>;

const CLIMA_REAL: { dados: Readings | null; t: number; pedido: number } = { dados: null, t: 0, pedido: -Infinity };

/** A time in the future comes from a clock that was wrong: it is as stale as an old one. */
function isWithin(limit: number, time: number): boolean {
  const age = Date.now() - time;
  return age >= 0 && age < limit;
}

/** All readings, from the store if this page has none yet. */
export function climaRealCarrega(): Readings | null {
  if (!CLIMA_REAL.dados) {
    const stored = local.getJson(STORE_KEY) as { t?: unknown; dados?: unknown } | null;
    if (typeof stored?.t === 'number' && isRecord(stored.dados)) {
      CLIMA_REAL.dados = stored.dados as Readings;
      CLIMA_REAL.t = stored.t;
    }
  }
  return CLIMA_REAL.dados;
}

/** What is known of a circuit, while it still holds. */
export function readingOf(id: string): Partial<RealWeather> | null {
  const readings = climaRealCarrega();
  return readings && isWithin(TOO_OLD, CLIMA_REAL.t) && Object.hasOwn(readings, id) ? readings[id]! : null;
}

/** Name of the weather at a circuit. */
export function climaRealDe(id: string): string | null {
  return weatherNamed(readingOf(id)?.clima)?.nome ?? null;
}

/** Asks for all circuits at once if it is time to; returns without waiting. */
export async function climaRealAtualiza(): Promise<void> {
  if (isWithin(PATIENCE, CLIMA_REAL.pedido) || (climaRealCarrega() && isWithin(VALIDADE_CR, CLIMA_REAL.t))) return;
  if (!settings.weather || typeof fetch === 'undefined' || parametro('clima') === 'aleatorio') return;
  CLIMA_REAL.pedido = Date.now();
  try {
    const response = await fetch(forecastAt(settings.weather + FORECAST), { signal: AbortSignal.timeout(TIMEOUT) });
    const readings = readAnswer(await response.json());
    if (Object.keys(readings).length === 0) return;
    CLIMA_REAL.dados = readings;
    CLIMA_REAL.t = Date.now();
    local.setJson(STORE_KEY, { t: CLIMA_REAL.t, dados: readings });
  } catch {
    // No answer: the next race draws its weather.
  }
}

function readAnswer(answer: unknown): Readings {
  const places: unknown[] = Array.isArray(answer) ? answer : [answer];
  const readings: Readings = {};
  Object.keys(AUTODROMOS).forEach((id, i) => {
    const place = places[i];
    const now = isRecord(place) ? place['current'] : null;
    if (!isRecord(now)) return;
    const number = (key: string): number | undefined => (typeof now[key] === 'number' ? now[key] : undefined);
    const codigo = number('weather_code');
    const nuvens = number('cloud_cover');
    readings[id] = {
      clima: climaDoCodigo(codigo, nuvens),
      codigo,
      nuvens,
      dia: number('is_day'),
      temp: number('temperature_2m'),
      hora: typeof now['time'] === 'string' ? now['time'] : undefined,
    };
  });
  return readings;
}

/** Name for a weather code of the World Meteorological Organization; clouds in percent. */
function climaDoCodigo(code: number | null | undefined, clouds?: number): string | null {
  if (code === null || code === undefined) return null;
  if ((code >= 71 && code <= 77) || code === 85 || code === 86) return 'neve';
  if (code >= 95) return 'tempestade';
  if ([63, 65, 66, 67, 81, 82].includes(code)) return 'chuva';
  if ((code >= 51 && code <= 57) || code === 61 || code === 80) return 'garoa';
  if ([3, 45, 48].includes(code)) return 'nublado';
  return code === 2 && clouds !== undefined && clouds > 70 ? 'nublado' : 'sol';
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}
