// Line icons, stroked in the colour of the text around them.
import { svg } from './svg.ts';

/** By name, on a square of 24. */
const LINES = {
  motor: 'M4 10h3l2-3h6l2 3h3v7h-3l-2 2H9l-2-2H4ZM10 7V4M14 7V4M1.5 11.5v4',
  pneu: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8ZM12 3v5M12 16v5M3 12h5M16 12h5',
  escudo: 'M12 3l8 3v6c0 5-3.5 7.6-8 9-4.5-1.4-8-4-8-9V6Z',
  nitro: 'M13 2 5 14h6l-1 8 9-13h-6Z',
  info: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 11v5.5M12 7.5v.2',
  fogo: 'M12 2c1 4 6 6 6 12a6 6 0 0 1-12 0c0-2.5 1-4 2.5-5.5C9 11 10 12 11 12c1-3-.5-6 1-10Z',
  seta: 'M4 12h15M13 6l6 6-6 6',
  voltar: 'M20 12H5M11 6l-6 6 6 6',
  reset: 'M4 12a8 8 0 1 0 3-6.2M4 4v4.5h4.5',
  relogio: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 7v5l3.5 2',
  carteira: 'M4 7.5A2.5 2.5 0 0 1 6.5 5H18v3M4 7.5V17a2 2 0 0 0 2 2h14V8H6.5M16.5 13.5h.01',
  carro: 'M3 16v-4l3-1 3-4h7l3 4 2 1v4M3 16h18M7.5 13.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM16.5 13.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5Z',
  cheque: 'M4 12.5l5 5L20 6.5',
  coroa: 'M4 18 2.5 7.5 8 12l4-7 4 7 5.5-4.5L20 18Z',
  padlock: 'M6 11h12v9H6ZM8.5 11V8a3.5 3.5 0 0 1 7 0v3',
  missil: 'M14 4c3-2 6-2 7-1s1 4-1 7l-8 8-6-6ZM6 12l-3 1 3 3M12 18l-1 3-3-3M4 20l3-3',
  mina: 'M12 6a6 6 0 1 0 0 12 6 6 0 0 0 0-12ZM12 2v4M12 18v4M2 12h4M18 12h4M5 5l2.5 2.5M16.5 16.5 19 19M19 5l-2.5 2.5M7.5 16.5 5 19',
  camera: 'M3 7h11v10H3ZM14 11l7-4v10l-7-4',
  gear: 'M12 8.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7ZM12 2.5v3M12 18.5v3M2.5 12h3M18.5 12h3M5.3 5.3l2.1 2.1M16.6 16.6l2.1 2.1M18.7 5.3l-2.1 2.1M7.4 16.6l-2.1 2.1',
  volante: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 10a2 2 0 1 0 0 4 2 2 0 0 0 0-4ZM3.2 11 10 12M20.8 11 14 12M12 14v7',
  trofeu: 'M7 4h10v6a5 5 0 0 1-10 0ZM7 6H3.5c0 3 1 5 3.7 5M17 6h3.5c0 3-1 5-3.7 5M12 15v4M8 20h8',
  pessoa: 'M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8ZM4.5 20.5c0-4 3-6 7.5-6s7.5 2 7.5 6',
  pessoas: 'M9 5a3.2 3.2 0 1 0 0 6.4A3.2 3.2 0 0 0 9 5ZM3 19c0-3.4 2.6-5.4 6-5.4s6 2 6 5.4M16 5.3a3 3 0 0 1 0 5.8M17.5 14c2.2.6 3.5 2.3 3.5 5',
  megaphone: 'M4 10v4h3l9 5V5l-9 5ZM19 9.5a4 4 0 0 1 0 5M7.5 14l1.5 6h2.5',
  aviso: 'M12 4 2.5 20h19ZM12 10v5M12 17.5v.2',
} as const;
/**
 * Taken from the keys of the table, so a new entry there is at once a valid name, and a misspelt
 * one fails when types are checked. At run time nobody checks: a name forced past the types sets
 * the path to the text "undefined", which draws nothing and throws nothing.
 */
export type IconName = keyof typeof LINES;

/**
 * Each call builds a new element, so one icon can stand in many places at once; a node moved there
 * would vanish from the first. For `seta` the shaft runs from x 4 to 19 at y 12, and the head goes
 * from 13,6 to the tip at 19,12 and back to 13,18, all inside the 24 by 24 view box. Screen
 * readers skip the drawing, so a button with nothing but an icon needs a label of its own.
 */
export const icon = (name: IconName): SVGElement => drawn(LINES[name]);

/** A room's own icon, by the path of its lines. */
export const drawn = (lines: string): SVGElement =>
  svg('svg', { class: 'ui-icon', viewBox: '0 0 24 24', 'aria-hidden': 'true' }, svg('path', { d: lines }));
