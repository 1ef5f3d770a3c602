// What a place is worth in every championship: the player's own, and the boards of the server.

/** For the first, second and third; a smaller field earns nothing. */
const POINTS = [8, 2, 1];
export const LEAST_FIELD = 4;

/** `place` counts from 1. */
export function championshipPoints(place: number, field = LEAST_FIELD): number {
  return field < LEAST_FIELD ? 0 : (POINTS[place - 1] ?? 0);
}
