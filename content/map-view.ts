// The one way in which every map of a track is turned: as the race shows it.

/** Map position, to the right and down, of a place in the world; lengths are kept. */
export function vistaMapa(x: number, z: number): [number, number] {
  return [(z - x) * Math.SQRT1_2, (x + z) * Math.SQRT1_2];
}

/** Left, right, top and bottom of what a map shows. */
export type MapBounds = readonly [number, number, number, number];

/** Lays those bounds into a canvas, centred and as large as the margin allows. */
export function fitMap([left, right, top, bottom]: MapBounds, width: number, height: number, margin: number) {
  const scale = Math.min((width - 2 * margin) / (right - left || 1), (height - 2 * margin) / (bottom - top || 1));
  return (u: number, v: number): [x: number, y: number] => [
    width / 2 + (u - (left + right) / 2) * scale,
    height / 2 + (v - (top + bottom) / 2) * scale,
  ];
}
