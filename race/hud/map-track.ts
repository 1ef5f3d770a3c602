// A track on the map: its outline, start line and direction, under any mapping.
import { fitMap, vistaMapa } from '../../content/map-view.ts';
import type { Track } from '../../sim/track.ts';

/** The centreline in map coordinates: u to the right, v down, metres. */
export interface MapGeometry {
  n: number;
  U: Float32Array;
  V: Float32Array;
  umin: number;
  umax: number;
  vmin: number;
  vmax: number;
}

/** From map coordinates to pixels of the canvas. */
export type MapPlace = (u: number, v: number) => [x: number, y: number];

type Context = CanvasRenderingContext2D;

/** Points ahead by which a place's direction is read. */
const AHEAD = 3;
const ARROWS = 4;

let last: { track: Track; geometry: MapGeometry } | null = null;

export function mmGeo(track: Track): MapGeometry {
  if (last?.track !== track) last = { track, geometry: measure(track) };
  return last.geometry;
}

function measure({ pts, n }: Track): MapGeometry {
  const U = new Float32Array(n);
  const V = new Float32Array(n);
  for (const [i, { x, z }] of pts.entries()) [U[i], V[i]] = vistaMapa(x, z);
  return { n, U, V, umin: Math.min(...U), umax: Math.max(...U), vmin: Math.min(...V), vmax: Math.max(...V) };
}

/** The whole track, centred. */
export const wholeTrack = ({ umin, umax, vmin, vmax }: MapGeometry, W: number, H: number, margin: number): MapPlace =>
  fitMap([umin, umax, vmin, vmax], W, H, margin);

type Pair = readonly [u: number, v: number];

/** The road around a car, turned so that its heading, of length 1, points up. */
export function aroundCar([pu, pv]: Pair, [hu, hv]: Pair, W: number, H: number, scale: number): MapPlace {
  return (u, v) => {
    const du = u - pu;
    const dv = v - pv;
    return [W / 2 + scale * (dv * hu - du * hv), 0.62 * H - scale * (du * hu + dv * hv)];
  };
}

/** Strokes the closed outline through every `step`-th point. */
export function mmTraco(g: Context, geo: MapGeometry, at: MapPlace, step: number, width: number, color: string): void {
  g.beginPath();
  for (let i = 0; i < geo.n; i += step) g.lineTo(...at(geo.U[i]!, geo.V[i]!));
  g.closePath();
  g.lineWidth = width;
  g.strokeStyle = color;
  g.stroke();
}

/** The start line, and arrows that tell the direction; `d` is the device's pixel ratio. */
export function mmDecora(g: Context, geo: MapGeometry, at: MapPlace, d: number): void {
  const start = along(geo, at, 0);
  if (start) {
    const { x, y, dx, dy } = start;
    g.save();
    g.lineCap = 'butt';
    g.lineWidth = 3.2 * d;
    g.strokeStyle = '#fff';
    g.setLineDash([2 * d, 2 * d]);
    g.beginPath();
    g.moveTo(x - 5 * d * dy, y + 5 * d * dx);
    g.lineTo(x + 5 * d * dy, y - 5 * d * dx);
    g.stroke();
    g.restore();
  }
  g.fillStyle = 'rgba(255, 255, 255, .85)';
  for (let k = 1; k <= ARROWS; k++) {
    const arrow = along(geo, at, Math.round((geo.n * k) / (ARROWS + 1)) % geo.n);
    if (arrow) shape(g, arrow, d, [[0, -3.2], [2.6, 1.8], [-2.6, 1.8]]);
  }
}

export interface Heading {
  x: number;
  y: number;
  /** Unit direction on the canvas. */
  dx: number;
  dy: number;
}

/** Where a point of the centreline lies and which way the road leads there; null where that cannot be seen. */
function along(geo: MapGeometry, at: MapPlace, i: number): Heading | null {
  const next = (i + AHEAD) % geo.n;
  const [x, y] = at(geo.U[i]!, geo.V[i]!);
  const [tx, ty] = at(geo.U[next]!, geo.V[next]!);
  const length = Math.hypot(tx - x, ty - y);
  return length < 0.01 ? null : { x, y, dx: (tx - x) / length, dy: (ty - y) / length };
}

/** Fills an outline that is drawn pointing up, turned along its heading. */
export function shape(g: Context, { x, y, dx, dy }: Heading, d: number, outline: readonly [number, number][]): void {
  g.beginPath();
  for (const [right, back] of outline) g.lineTo(x - d * (right * dy + back * dx), y + d * (right * dx - back * dy));
  g.closePath();
  g.fill();
}
