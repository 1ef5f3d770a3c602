// Draws circuits side by side, turned as the race shows them.

import type { Point } from '../../content/circuitos.ts';
import { vistaMapa } from '../../content/map-view.ts';

/** Metres of a cell's side, and cells in a row. */
const CELL = 420;
const COLUMNS = 5;

/** Widths in metres, from the walls inwards; walls that come too close melt into one. */
const BANDS = [
  ['#f0f0e8', 36],
  ['#688a4e', 34.4],
  ['#d65c4e', 26.8],
  ['#3e4046', 24],
] as const;

/** An SVG picture of named centrelines. */
export function sheet(circuits: [name: string, line: Point[]][]): string {
  const cells = circuits.map(([name, line], i) => {
    const places = line.map((p) => vistaMapa(p.x, p.z));
    const [xs, ys] = [places.map((p) => p[0]), places.map((p) => p[1])];
    const across = (i % COLUMNS) * CELL + (CELL - Math.min(...xs) - Math.max(...xs)) / 2;
    const down = Math.floor(i / COLUMNS) * CELL + (CELL - Math.min(...ys) - Math.max(...ys)) / 2;
    const bands = BANDS.map(([color, width]) => `<polygon points="${places.join(' ')}" stroke="${color}" stroke-width="${width}"/>`);
    const [[x, y], [toX, toY]] = [places[0]!, places[1]!];
    const heading = (Math.atan2(toY - y, toX - x) * 180) / Math.PI;
    return `<g transform="translate(${across} ${down})">${bands.join('')}
<path d="M0-12V12M0 0H26M18-6L26 0L18 6" transform="translate(${x} ${y}) rotate(${heading})" stroke="#ffd640" stroke-width="3"/></g>
<text fill="#fff" x="${(i % COLUMNS) * CELL + 12}" y="${Math.floor(i / COLUMNS) * CELL + 28}">${name}</text>`;
  });
  const size = `${COLUMNS * CELL} ${Math.ceil(circuits.length / COLUMNS) * CELL}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size}" font-family="sans-serif" font-size="20">
<rect width="100%" height="100%" fill="#688a4e"/>
<g fill="none" stroke-linejoin="round">${cells.join('\n')}</g></svg>
`;
}
