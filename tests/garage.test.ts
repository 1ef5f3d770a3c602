// The garage's camera, and what a player may do with a build.
import { expect, test } from 'vitest';
import { alternaFoco, irPara, newCamera, relative, restOfPhotos, step, zoomBy, type Camera } from '../screens/garage/view/camera.ts';
import { nearest, onTheWay, photosOf } from '../screens/garage/view/photos.ts';
import { poeira } from '../screens/garage/view/scene.ts';

const degrees = (angle: number): number => Math.round((angle * 1800) / Math.PI) / 10;
const radians = (angle: number): number => (angle * Math.PI) / 180;

/** Until nothing moves any more, and a little longer. */
function settle(camera: Camera): Camera {
  for (let frame = 0; frame < 400; frame++) step(camera, restOfPhotos);
  return camera;
}

test.each([
  [67.5, 45],
  [67.6, 90],
  [-10, 0],
  [405, 405],
])('left at %d degrees the car settles at %d', (left, rest) => {
  const camera = newCamera(true);
  camera.yaw = camera.yawAlvo = radians(left);
  expect(degrees(settle(camera).yaw)).toBeCloseTo(rest, 0);
});

test('a preset is reached the shortest way, and turns never run back', () => {
  const camera = newCamera(true);
  camera.yaw = camera.yawAlvo = radians(405);
  irPara(camera, 'lado');
  expect(degrees(settle(camera).yaw)).toBeCloseTo(495, 0);
  expect(camera.cam).toBe('lado');
  irPara(camera, 'nowhere');
  expect(degrees(camera.yawAlvo)).toBeCloseTo(405, 0);
});

test('a fling goes on for a while, but not while the car is held', () => {
  const camera = newCamera(true);
  Object.assign(camera, { held: true, vel: 0.05 });
  step(camera, restOfPhotos);
  expect(degrees(camera.yawAlvo)).toBe(45);
  camera.held = false;
  for (let frame = 0; frame < 60; frame++) step(camera, restOfPhotos);
  expect(degrees(camera.yawAlvo)).toBeGreaterThan(80);
});

test('focus comes closer and goes back, whatever the wheel did', () => {
  const camera = newCamera(true);
  alternaFoco(camera);
  expect(camera.zoomAlvo).toBeCloseTo(1.4112);
  for (let i = 0; i < 20; i++) zoomBy(camera, 1.1);
  expect(camera.zoomAlvo).toBe(2);
  alternaFoco(camera);
  expect(camera.zoomAlvo).toBe(1.26);
  for (let i = 0; i < 20; i++) zoomBy(camera, 0.9);
  expect(camera.zoomAlvo).toBe(1);
});

test('the nearest photo is shown; a car with one side shows it mirrored', () => {
  const luna = photosOf('luna')!;
  const shown = (yaw: number) => nearest(luna, relative(radians(yaw))).url.match(/cars\/([\w-]+)/)![1];
  expect([45, 67.5, 67.6, 135, 225, 315, 360, -315].map(shown)).toEqual([
    'frente-luna', 'frente-luna', 'luna-hero', 'luna-lado', 'luna-tras', 'luna-ladob', 'luna-frente34', 'frente-luna',
  ]);
  expect(nearest(photosOf('mev')!, 270)).toMatchObject({ mirrored: true, url: expect.stringContaining('mev-lado') });
  expect(photosOf('nobody')).toBeNull();
});

test('between two photos the car turns on, never back', () => {
  const luna = photosOf('luna')!;
  const headings = Array.from({ length: 48 }, (_, i) => {
    const way = onTheWay(luna, 7.5 * i);
    return 'photo' in way ? way.photo.heading : way.heading;
  });
  expect(headings.every((heading, i) => i === 0 || (heading > headings[i - 1]! && heading < headings[i - 1]! + 13))).toBe(true);
  const cells = [7.5, 52.5, 352.5].map((angle) => onTheWay(luna, angle));
  expect(cells).toMatchObject([{ column: 0, row: 0 }, { column: 5, row: 0 }, { column: 7, row: 4 }]);
});

test('the workshop always has the same dust', () => {
  const rows = poeira().slice(0, 2).map(({ x, size, duration, delay, drift }) => [x, size, duration, delay, drift]);
  expect(rows).toEqual([[3, '4.0', '18.8', '-5.3', 2], [12, '2.7', '14.9', '-7.1', 2]]);
});
