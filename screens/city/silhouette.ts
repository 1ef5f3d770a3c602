// The outline of a circuit as a small drawing, turned like every map of the game.
import { fitMap, vistaMapa } from '../../content/map-view.ts';
import { svg } from '../../ui/svg.ts';

interface GroundPoint {
  x: number;
  z: number;
}
type Place = [x: number, y: number];

/** The drawing's side, and what stays free around the outline. */
const BOX = 100;
const MARGIN = 8;

/** The outline always runs clockwise from the start; the bar lies across the way that the cars really go. */
export function outline(points: readonly GroundPoint[]): { path: string; x: string; y: string; angle: number } {
  const places = fit(points.map(onMap), BOX, BOX, MARGIN);
  const [first, ...rest] = places as [Place, ...Place[]];
  const ahead = places[3 % places.length]!;
  const heading = Math.atan2(ahead[1] - first[1], ahead[0] - first[0]);
  const round = turn(places) < 0 ? [first, ...rest.reverse()] : places;
  return {
    path: `M${round.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}Z`,
    x: first[0].toFixed(1),
    y: first[1].toFixed(1),
    angle: Math.round((heading * 180) / Math.PI + 90),
  };
}

export function onMap({ x, z }: GroundPoint): Place {
  return vistaMapa(x, z);
}

/** Centred in a box, as large as its margin allows. */
export function fit(places: readonly Place[], width: number, height: number, margin: number): Place[] {
  const xs = places.map(([x]) => x);
  const ys = places.map(([, y]) => y);
  const at = fitMap([Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)], width, height, margin);
  return places.map(([x, y]) => at(x, y));
}

/** Twice the enclosed area, negative when it runs anticlockwise on screen. */
function turn(places: Place[]): number {
  return places.reduce((sum, [x, y], i) => {
    const [nextX, nextY] = places[(i + 1) % places.length]!;
    return sum + x * nextY - nextX * y;
  }, 0);
}

export function silhouette(points: readonly GroundPoint[]): SVGElement {
  const { path, x, y, angle } = outline(points);
  return svg(
    'svg',
    { class: 'outline', viewBox: `0 0 ${BOX} ${BOX}`, 'aria-hidden': 'true' },
    svg('path', { d: path }),
    svg('path', { d: path, class: 'luz', pathLength: 100 }),
    svg('rect', { x: -3.6, y: -1, width: 7.2, height: 2, transform: `translate(${x} ${y}) rotate(${angle})` }),
  );
}
