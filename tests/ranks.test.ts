// The ladder of ranks, at the edges where a player changes from one to the next.
import { expect, test } from 'vitest';
import { rank } from '../screens/ceremony/rank.ts';

test.each([
  [-5, 'BRONZE III', 'BRONZE II', 0],
  [0, 'BRONZE III', 'BRONZE II', 0],
  [149, 'BRONZE III', 'BRONZE II', 99.3],
  [150, 'BRONZE II', 'BRONZE I', 0],
  [160, 'BRONZE II', 'BRONZE I', 6.7],
  [300, 'BRONZE I', 'SILVER III', 0],
  [460, 'SILVER III', 'SILVER II', 6.7],
  [1799.5, 'PLATINUM I', 'DIAMOND III', 99.7],
  [2100, 'DIAMOND I', 'LEGEND', 0],
  [2250, 'LEGEND', 'MAX', 100],
  [99_999, 'LEGEND', 'MAX', 100],
])('%d points are %s, before %s', (points, name, next, percent) => {
  const { nome, prox, f } = rank(points);
  expect([nome, prox, Number((f * 100).toFixed(1))]).toEqual([name, next, percent]);
});

test('beyond the top every band still counts', () => {
  expect([2249, 2250, 2400].map((points) => rank(points).i)).toEqual([14, 15, 16]);
});
