import { expect, test } from 'vitest';
import { problems } from '../art/cars/check.ts';

test('the pictures and tables of the cars fit together', () => {
  expect(problems('public/assets/cars')).toEqual([]);
});
