// The one question about the weather at all circuits: pages ask the game server, and the server asks the forecast service.
import { SEASON } from '../content/circuits/circuits.ts';

/** Latitude and longitude. Questions and answers keep this order. */
export const AUTODROMOS: Readonly<Record<string, readonly [number, number]>> = Object.fromEntries(
  SEASON.map(({ line, card }) => [line.id, card.place]),
);

export const FORECAST = '/v1/forecast';

/** `address` may have a query of its own. */
export function forecastAt(address: string): string {
  const places = Object.values(AUTODROMOS);
  const [latitude, longitude] = [0, 1].map((axis) => places.map((place) => place[axis]).join(','));
  const current = 'weather_code,cloud_cover,is_day,precipitation,temperature_2m';
  return `${address}${address.includes('?') ? '&' : '?'}latitude=${latitude}&longitude=${longitude}&current=${current}&timezone=auto`;
}
