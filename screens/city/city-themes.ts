// How each city presents itself: its circuit, its motto, its colours.
import type { Card } from '../../content/circuits/card.ts';
import { SEASON } from '../../content/circuits/circuits.ts';

export interface CityTheme {
  /** Main and second colour. */
  c1: string;
  c2: string;
  /** Country. */
  pais: string;
  /** The circuit. */
  tipo: string;
  frase: string;
  /** Motto. */
  lema: string;
  /** Coordinates. */
  geo: string;
}

/** One gold for all of them. */
const OURO = { c1: '#D5AA50', c2: '#F4D889' };

export const dados: Readonly<Record<string, CityTheme>> = Object.fromEntries(
  SEASON.map(({ track, card }) => [
    track.id,
    { ...OURO, pais: card.country, tipo: card.circuit, frase: card.phrase, lema: card.motto, geo: coordinates(card) },
  ]),
);

function coordinates({ place: [north, east] }: Card): string {
  const degrees = (angle: number, [ahead, behind]: string): string => `${Math.abs(angle).toFixed(4)}° ${angle < 0 ? behind : ahead}`;
  return `${degrees(north, 'NS')} · ${degrees(east, 'EW')}`;
}
