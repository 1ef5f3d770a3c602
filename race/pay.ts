// What a place is called, and what a race pays in rank points.
import type { TrackDef } from '../content/tracks.ts';
import { LANGUAGES } from '../i18n/languages.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { T } from '../ui/translate.ts';

/** Rank points of a race. A label is asked anew at every painting, so that it follows the language. */
export interface PayBreakdown {
  rows: [label: () => string, points: number][];
  mult: number;
  total: number;
}

/** By place; the last one stands for all behind it. */
const PLACE_PAY = [0, 100, 60, 35, 20, 10, 5];

/** "st", "º" … : what stands behind a place in the player's language. */
export function ordIdioma(place: number): string {
  const { ordinals } = LANGUAGES[globalThis.ZNK_I18N?.idioma() ?? 'en'];
  return ordinals[place - 1] ?? ordinals.at(-1)!;
}

export function computePay(car: Vehicle, track: Pick<TrackDef, 'difficulty'>): PayBreakdown {
  const place = Math.max(1, car.pos);
  const rows: PayBreakdown['rows'] = [
    [() => `${T('FINISH')} ${place}${ordIdioma(place)}`, PLACE_PAY[Math.min(place, PLACE_PAY.length - 1)]!],
    [() => `${T('TAKEDOWNS')} x${car.takedowns}`, car.takedowns * 10],
    [() => `${T('DRIFT TIME')} ${car.driftTime.toFixed(1)}s`, Math.round(car.driftTime * 0.5)],
    [() => `${T('LAPS LED')} x${car.lapsLed}`, car.lapsLed * 5],
    [() => T('NEVER REKT'), car.wipeouts === 0 ? 20 : 0],
  ];
  const mult = 1 + (track.difficulty || 1) * 0.12;
  const sum = rows.reduce((total, [, points]) => total + points, 0);
  return { rows, mult, total: Math.round(sum * mult) };
}
