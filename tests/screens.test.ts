// What the screens around a race work out by themselves: outlines of circuits, and records on a device.
import { expect, test, vi } from 'vitest';
import { recorde, registrar } from '../screens/intro/track-records.ts';
import { outline } from '../screens/city/silhouette.ts';

/** An ellipse on the map, twice as wide as high, begun at its right end. */
const AHEAD = Array.from({ length: 12 }, (_, hour) => {
  // Twelve points, 30 degrees apart.
  const right = 2 * Math.cos((hour * Math.PI) / 6);
  const down = Math.sin((hour * Math.PI) / 6);
  // The map is turned by 45 degrees against the world: right is z - x and down is x + z. Hour 0
  // has right 2 and down 0, which gives x -1 and z 1.
  return { x: (down - right) / 2, z: (down + right) / 2 };
});
/**
 * The same start and the same points, driven the other way round.
 */
const BACK = [AHEAD[0]!, ...AHEAD.slice(1).toReversed()];

test('an outline runs clockwise from the start, and its bar lies across the real way', () => {
  const [ahead, back] = [outline(AHEAD), outline(BACK)];
  expect(back.path).toBe(ahead.path);
  expect(ahead).toMatchObject({ path: expect.stringMatching(/^M92\.0 50\.0L/), x: '92.0', y: '50.0', angle: 243 });
  // The path is the same for both directions, so the angle is what tells them apart.
  expect(back.angle).toBe(-63);

  const numbers = ahead.path.match(/[\d.]+/g)!.map(Number);
  const extent = (axis: number): number[] => {
    const values = numbers.filter((_, i) => i % 2 === axis);
    return [Math.min(...values), Math.max(...values)];
  };
  // 84 wide and 42 high: the ellipse keeps its shape of two to one and is centred on 50.
  expect([extent(0), extent(1)]).toEqual([[8, 92], [29, 71]]);
});

test('a record keeps the best of each, and a store that refuses keeps none', () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  const race = (place: number, lap: number, pts: number) => registrar('tokyo', { place, lap, pts });
  // A lap of 0 means that none was timed, so the record has no `lap` yet.
  expect(race(2, 0, 60)).toEqual({ corridas: 1, place: 2, pts: 60 });
  expect(race(3, 47.5, 80)).toEqual({ corridas: 2, place: 2, lap: 47.5, pts: 80 });
  expect(race(1, 48, 0)).toEqual({ corridas: 3, place: 1, lap: 47.5, pts: 80 });
  // Without a result nothing is counted: `corridas` is still 3 below.
  expect(registrar('tokyo')).toBeNull();
  expect(recorde('tokyo')).toEqual(JSON.parse(stored.get('znk2_rec_tokyo')!));
  expect(recorde('tokyo')!.corridas).toBe(3);

  // Broken JSON, and JSON that parses but isn't a record, both read as no record.
  for (const junk of ['[1]', '7', '{oops', 'null']) {
    stored.set('znk2_rec_tokyo', junk);
    expect(recorde('tokyo')).toBeNull();
  }
  vi.stubGlobal('localStorage', undefined);
  expect(race(1, 40, 100)).toBeNull();
  expect(recorde('tokyo')).toBeNull();
});
