// Levenberg-Marquardt: damped least squares with a numerical Jacobian.

type Vector = ArrayLike<number>;

/**
 * Step of the forward difference: large enough that rounding does not drown the change in a
 * residual, small enough that the slope stays local.
 */
const NUDGE = 1e-5;
/**
 * Caps the largest change of one unknown per round. A step whose largest part is 2 is scaled as a
 * whole by 0.25, which keeps its direction.
 */
const FARTHEST_STEP = 0.5;

/**
 * Unknowns that make the residuals small.
 * @param freeze fixes what is discrete for one round; it is told how far the fit has come, 0 to 1
 */
export function leastSquares<Frozen>(
  start: number[],
  residuals: (unknowns: number[], frozen: Frozen) => number[],
  freeze: (unknowns: number[], progress: number) => Frozen,
  rounds: number,
): number[] {
  let unknowns = start;
  let damping = 1e-2;
  let stale = 0;
  for (let round = 0; round < rounds; round++) {
    // Held for the whole round, so that the slopes and the tries measure the same problem.
    // Progress stops short of 1: with 10 rounds the last is 0.9.
    const frozen = freeze(unknowns, round / rounds);
    const now = residuals(unknowns, frozen);
    const cost = sumOfSquares(now);
    const columns = unknowns.map((_, j) => {
      const nudged = unknowns.slice();
      nudged[j]! += NUDGE;
      return Float64Array.from(residuals(nudged, frozen), (r, i) => (r - now[i]!) / NUDGE);
    });
    const normal = columns.map(() => new Float64Array(columns.length));
    columns.forEach((a, i) => {
      for (let j = i; j < columns.length; j++) normal[i]![j] = normal[j]![i] = dot(a, columns[j]!);
    });
    const slope = columns.map((column) => -dot(column, now));

    let better = false;
    for (let tries = 0; tries < 12 && !better; tries++) {
      const damped = normal.map((row, i) => {
        const copy = row.slice();
        // Damping follows the diagonal, so each unknown is held back in its own scale; the 1e-3
        // keeps a row solvable when its unknown moves no residual.
        copy[i]! += damping * (row[i]! + 1e-3);
        return copy;
      });
      const step = solve(damped, slope.slice());
      const share = Math.min(1, FARTHEST_STEP / (Math.max(...step.map(Math.abs)) || 1));
      const next = unknowns.map((v, i) => v + step[i]! * share);
      const nextCost = sumOfSquares(residuals(next, frozen));
      // A NaN cost fails this comparison, so the step is refused and the damping grows.
      better = nextCost < cost;
      if (better) {
        stale = cost - nextCost < 1e-7 * cost ? stale + 1 : 0;
        unknowns = next;
        damping = Math.max(damping / 4, 1e-9);
      } else {
        damping *= 4;
      }
    }
    if (!better) {
      damping = 1e-2;
      stale++;
    }
    // Takes seven stale rounds in a row, since a real gain resets the count. With 100 rounds the
    // earliest stop is round 71.
    if (stale > 6 && round > rounds * 0.7) break;
  }
  return unknowns;
}

export const sumOfSquares = (values: Vector): number => dot(values, values);

function dot(a: Vector, b: Vector): number {
  let sum = 0;
  for (let i = 0; i < a.length; i++) sum += a[i]! * b[i]!;
  return sum;
}

/** Gaussian elimination with pivoting; uses up both arguments. */
function solve(rows: Float64Array[], right: number[]): number[] {
  const count = right.length;
  for (let i = 0; i < count; i++) {
    let pivot = i;
    for (let j = i + 1; j < count; j++) if (Math.abs(rows[j]![i]!) > Math.abs(rows[pivot]![i]!)) pivot = j;
    [rows[i], rows[pivot]] = [rows[pivot]!, rows[i]!];
    [right[i], right[pivot]] = [right[pivot]!, right[i]!];
    const row = rows[i]!;
    for (let j = i + 1; j < count; j++) {
      const below = rows[j]!;
      // Under a zero pivot the whole column is zero too, so the factor comes out as 0 and the row
      // is skipped.
      const factor = below[i]! / (row[i] || 1e-12);
      if (!factor) continue;
      for (let c = i; c < count; c++) below[c]! -= factor * row[c]!;
      right[j]! -= factor * right[i]!;
    }
  }
  for (let i = count - 1; i >= 0; i--) {
    const row = rows[i]!;
    for (let c = i + 1; c < count; c++) right[i]! -= row[c]! * right[c]!;
    right[i]! /= row[i] || 1e-12;
  }
  return right;
}
