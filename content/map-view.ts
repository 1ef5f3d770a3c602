// The one way in which every map of a track is turned: as the race shows it.

/** Map position, to the right and down, of a place in the world; lengths are kept. */
export function vistaMapa(x: number, z: number): [number, number] {
  return [(z - x) * Math.SQRT1_2, (x + z) * Math.SQRT1_2];
}
