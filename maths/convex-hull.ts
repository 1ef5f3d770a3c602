// The convex hull of points in any plane.

/** Runs from the first axis towards the second one; `at` gives a point's place on both. */
export function convexHull<P>(points: readonly P[], at: (point: P) => readonly [number, number]): P[] {
  const side = (o: P, a: P, b: P): number => {
    const [ox, oy] = at(o);
    const [ax, ay] = at(a);
    const [bx, by] = at(b);
    return (ax - ox) * (by - oy) - (ay - oy) * (bx - ox);
  };
  const half = (sorted: readonly P[]): P[] => {
    const chain: P[] = [];
    for (const point of sorted) {
      while (chain.length > 1 && side(chain.at(-2)!, chain.at(-1)!, point) <= 0) chain.pop();
      chain.push(point);
    }
    return chain.slice(0, -1);
  };
  const sorted = [...points].sort((a, b) => at(a)[0] - at(b)[0] || at(a)[1] - at(b)[1]);
  return [...half(sorted), ...half(sorted.reverse())];
}
