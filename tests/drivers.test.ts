// The driver sheet works out figures, drawings and layouts; what it draws is looked at in a browser.
import { expect, test } from 'vitest';
import { CARS } from '../sim/cars.ts';
import { sim } from '../sim/sim.ts';
import { ficha, habilidades } from '../screens/drivers/figures.ts';
import { layoutOf } from '../screens/drivers/sheet/fit.ts';
import { radarPolygon } from '../screens/drivers/sheet/radar.ts';
import { particulas } from '../screens/drivers/sheet/scene.ts';
import { demoDrive } from '../screens/drivers/sheet/wheel.ts';

const car = CARS['revolto']!;

test.each([
  [undefined, ['164', '21.9', '19.0', '110', '6.8']],
  [{ engine: 2 }, ['179', '24.0', '19.0', '110', '6.8']],
  [{ engine: 3, tires: 3, armor: 3, nitro: 3 }, ['186', '25.1', '21.8', '156', '8.4']],
  [{ engine: 5, tires: 5, armor: 5, nitro: 5 }, ['201', '27.3', '23.8', '187', '9.5']],
])('with levels %o a car shows %o of 201, 27.3, 23.8, 187, 9.5', (levels, shown) => {
  const axes = ficha(sim, car, levels);
  expect(axes.map(({ txt }) => txt)).toEqual(shown);
  expect(axes.map(({ txtMax }) => txtMax)).toEqual(['201', '27.3', '23.8', '187', '9.5']);
});

test('the radar points up and turns clockwise', () => {
  expect(radarPolygon([1, 1, 1, 1, 1])).toBe('60.0,24.0 96.1,50.3 82.3,92.7 37.7,92.7 23.9,50.3');
  expect(radarPolygon(ficha(sim, car).map(({ base, max }) => base / max))).toBe('60.0,31.0 88.9,52.6 77.9,86.6 46.9,80.1 34.2,53.6');
});

test('weapons are told with the damage that they do', () => {
  const [shot, drop] = habilidades(sim, car);
  expect([shot, drop].map(({ cd, carga }) => [cd, carga])).toEqual([['0.55 s', 6], ['0.5 s', 4]]);
  expect(shot.desc).toMatch(/24 damage.* 38 damage/);
  expect(drop.desc).toMatch(/34 damage/);
});

test('a garage always has the same lights in the same places', () => {
  const rows = (fx: 'gold' | 'ember' | 'diamond') =>
    particulas({ fx, fx_n: 24 }).slice(0, 3).map(({ x, size, duration, delay, drift, y }) => [x, Number(size), Number(duration), Number(delay), drift, y]);
  expect(rows('gold')).toEqual([[2, 7.6, 11.6, -2.9, 4, 40], [34, 6.8, 15.8, -7.6, 3, 46], [80, 4.2, 12.4, -9.9, 4, 11]]);
  expect(rows('diamond')[0]![1]).toBe(22.9);
  expect(rows('ember')[0]![2]).toBe(8.6);
});

test.each([
  [900, 1100, 'retrato'],
  [1000, 500, 'curto'],
  [1000, 470, 'curto baixo'],
  [999, 700, 'estreito'],
  [1280, 720, ''],
])('a sheet of %i by %i is laid out "%s"', (w, h, names) => {
  expect(Object.entries(layoutOf(w, h)).flatMap(([name, on]) => (on ? name : [])).join(' ')).toBe(names);
});

test('the wheel on show runs through five gears', () => {
  expect(demoDrive(0)).toMatchObject({ kmh: 40, marcha: 0, rpm: 0.25, nitro: 0.5, nitroOn: false, trava: false });
  expect([1, 3, 5, 7, 9, 9.2].map((t) => demoDrive(t).marcha)).toEqual([0, 1, 2, 3, 4, 0]);
});
