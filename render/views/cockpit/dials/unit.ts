// What the display units have in common.

import type { Context } from '../../../view.ts';
import type { GaugeReadings } from '../state.ts';
import { txtFt } from './lettering.ts';

/** Kilometres that the car had done before. */
export const ODOMETER = 12480;

/** The limiter: above these revs a unit flashes six times a second. */
export const flashes = (rpm: number, seconds: number): boolean => rpm > 0.93 && Math.floor(12 * seconds) % 2 === 1;

export const shownRevs = (rpm: number): number => Math.round((rpm * 9000) / 50) * 50;
export const fuelPressure = ({ turbo }: GaugeReadings): number => 3 + Math.max(0, turbo);
export const airTemperature = ({ turbo }: GaugeReadings): number => 31 + 12 * Math.max(0, turbo);
export const isOilLow = ({ oleo, rpm }: GaugeReadings): boolean => oleo < 1.2 && rpm > 0.3;

/** The maker's word over its line. */
export function logoOvitech(g: Context, x: number, y: number, sz: number): void {
  txtFt(g, 'Ovitech', x, y, sz, '#fff', { ital: true });
  const { width } = g.measureText('Ovitech');
  g.fillStyle = '#fff';
  g.fillRect(x - 0.5 * width, y + 0.2 * sz, 0.86 * width, Math.max(1, 0.09 * sz));
}

/** A level bar, filled to a share. */
export function ribbon(g: Context, x: number, y: number, w: number, h: number, share: number, color: string | CanvasGradient, track: string): void {
  g.fillStyle = track;
  g.fillRect(x, y, w, h);
  g.fillStyle = color;
  g.fillRect(x, y, w * share, h);
}
