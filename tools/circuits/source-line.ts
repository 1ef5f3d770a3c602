// The real circuit that a lap is modelled on, evenly sampled and smoothed.

/** Metres: x south, z east, as in the records. */
export type Place = [x: number, z: number];

export interface SourceLine {
  length: number;
  /** The place that many metres along the line. */
  at(metres: number): Place;
  /** Metres to each given point but the first. */
  corners: number[];
}

const SAMPLE = 2;
const SMOOTHING = 8;

/** @param points closed line, in metres to the east and north */
export function sourceLine(points: readonly [east: number, north: number][]): SourceLine {
  const line = points.map(([east, north]): Place => [-north, east]);
  const metres = [0];
  line.forEach(([x, z], i) => {
    const [toX, toZ] = line[(i + 1) % line.length]!;
    metres.push(metres[i]! + Math.hypot(toX - x, toZ - z));
  });
  const length = metres[line.length]!;
  const count = Math.round(length / SAMPLE);
  const places = smooth(resample(line, metres, count), SMOOTHING / (length / count));

  const at = (s: number): Place => {
    const place = ((((s / length) % 1) + 1) % 1) * places.length;
    const i = Math.floor(place);
    return between(places[i % places.length]!, places[(i + 1) % places.length]!, place - i);
  };
  return { length, at, corners: metres.slice(1, line.length) };
}

const between = (a: Place, b: Place, t: number): Place => [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t];

function resample(line: Place[], metres: number[], count: number): Place[] {
  const length = metres[line.length]!;
  let k = 0;
  return Array.from({ length: count }, (_, i) => {
    const s = (i * length) / count;
    while (metres[k + 1]! < s) k++;
    return between(line[k]!, line[(k + 1) % line.length]!, (s - metres[k]!) / (metres[k + 1]! - metres[k]!));
  });
}

/** Gaussian smoothing; `sigma` counts places. */
function smooth(places: Place[], sigma: number): Place[] {
  const reach = Math.ceil(3 * sigma);
  return places.map((_, i) => {
    let [x, z, total] = [0, 0, 0];
    for (let j = -reach; j <= reach; j++) {
      const weight = Math.exp((-j * j) / (2 * sigma * sigma));
      const place = places[(i + j + places.length) % places.length]!;
      x += place[0] * weight;
      z += place[1] * weight;
      total += weight;
    }
    return [x / total, z / total];
  });
}
