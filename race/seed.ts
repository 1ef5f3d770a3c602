// Where a race's dice come from when nothing forces them.

/** 2^32 over the golden ratio: spreads the short differences between track ids. */
const STEP = 2_654_435_761;

let thrown: number | null = null;

/** The dice of the next race, thrown while it is being chosen: so the page knows whose cars to fetch. */
export const nextSeed = (track: string): number => (thrown ??= clockSeed(Date.now(), track));

/** The same, for that race itself. The one after it gets others. */
export function takeSeed(track: string): number {
  const seed = nextSeed(track);
  thrown = null;
  return seed;
}

/** Two tracks started in the same millisecond differ, unless their ids are of one length. */
export function clockSeed(now: number, track: string): number {
  return ((now % 2 ** 32) ^ ((track.length * STEP) % 2 ** 32)) >>> 0;
}
