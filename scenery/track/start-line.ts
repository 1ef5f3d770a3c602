// The chequered line where laps begin.

import type { Context } from '../../render/view.ts';
import { addPolygon, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';

const COLUMNS = 14;
const ROWS = 4;
/** Metres of a row along the road. */
const ROW = 1.3;
const LIFT = 0.009;

export function drawStartLine({ R, tr, pista0 }: Surface & Pick<Site, 'tr' | 'pista0'>, g: Context): void {
  const first = tr.pts[0]!;
  if (!R.onScreen(R.toScreen(first.x, 0, first.z), 30 * R.ppm)) return;
  const square = (row: number, column: number, columns = 1, rows = 1): void => {
    const u = (c: number): number => -pista0.asfalto + (2 * pista0.asfalto * c) / COLUMNS;
    const s = (r: number): number => tr.gridS + (r - ROWS / 2) * ROW;
    const corners = [[row, column], [row + rows, column], [row + rows, column + columns], [row, column + columns]] as const;
    addPolygon(R, g, corners.map(([r, c]) => tr.pointAt(s(r), u(c))), LIFT);
  };
  g.fillStyle = '#141418';
  g.beginPath();
  square(0, 0, COLUMNS, ROWS);
  g.fill();
  g.fillStyle = '#F4F4F0';
  g.beginPath();
  for (let row = 0; row < ROWS; row++) {
    for (let column = (row + 1) % 2; column < COLUMNS; column += 2) square(row, column);
  }
  g.fill();
}
