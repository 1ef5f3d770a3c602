// Where a race's dice come from when nothing forces them.

/** 2^32 over the golden ratio: spreads the short differences between track ids. */
const STEP = 2_654_435_761;

/** Two tracks started in the same millisecond differ, unless their ids are of one length. */
export function clockSeed(now: number, track: string): number {
  return ((now % 2 ** 32) ^ ((track.length * STEP) % 2 ** 32)) >>> 0;
}
