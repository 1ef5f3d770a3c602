/*
 * Checks the geometry of a track: distances along the lap become places and places become
 * distances again, and zones, surfaces, bends and walls are read from a track's definition. One
 * oval, built once, serves several tests; it begins along +z, so expected places near its start
 * can be worked out by hand. The last test goes through the real tracks instead.
 */
import { expect, test } from 'vitest';
import { content } from '../content/content.ts';
import { Track } from '../sim/track.ts';
import { ovalTrack } from './sim-fixture.ts';

const track = ovalTrack();
const { length, n, dist } = track;

test('places along the lap wrap around it', () => {
  expect(track.pointAt(-1)).toEqual(track.pointAt(length - 1));
  expect(track.pointAt(length)).toEqual(track.pointAt(0));
  expect([0, 1, 500, n - 1].map((k) => track.pointAt(dist[k]!).i)).toEqual([0, 1, 500, n - 1]);
  // The shorter way round counts, with its sign: from one metre before the line to one metre after
  // it is +2, not 2 − length.
  expect([track.deltaS(length - 1, 1), track.deltaS(1, length - 1)]).toEqual([2, -2].map((d) => expect.closeTo(d, 9)));
  // Left of travel is −x where the road leads along +z.
  expect(track.pointAt(30, 4)).toMatchObject({ x: -4, z: expect.closeTo(30, 9) });
});

test('a place is found again, with and without a hint', () => {
  for (const s of [0, 3.4, 640, 1500, length - 2]) {
    const at = track.pointAt(s, -5);
    const found = track.project(at.x, at.z);
    expect(track.project(at.x, at.z, found.i)).toEqual(found);
    expect(Math.abs(track.deltaS(found.s, s))).toBeLessThan(0.5);
    expect(found.u).toBeCloseTo(-5, 1);
  }
});

test('with a hint only the 26 points from six behind it are searched', () => {
  // The hint is 2, so the search runs from point −4, which wraps to n − 4, up to 21.
  const seen = (i: number): boolean => track.project(track.pts[i]!.x, track.pts[i]!.z, 2).i === i;
  expect([n - 5, n - 4, 0, 21, 22].map(seen)).toEqual([false, true, true, true, false]);
});

test('a place behind its point keeps the point’s distance', () => {
  const { x, z } = track.pts[100]!;
  expect(track.project(x + 1, z - 0.5, 100)).toMatchObject({ i: 100, s: dist[100], u: expect.closeTo(-1, 9) });
});

test('zones take metres and their defaults', () => {
  // Places come as fractions of a lap and wrap: 1.25 becomes 0.25 and −0.25 becomes 0.75. A length
  // or width of zero counts as missing and takes the default.
  const zones = track.hydrateZones([{ s: 1.25, len: 0, w: 0 }, { s: -0.25, len: 20, u: 3, w: 2, power: 2 }]);
  expect(zones).toEqual([
    { s: 0.25 * length, len: 12, u: 0, w: 4 },
    { s: 0.75 * length, len: 20, u: 3, w: 2, power: 2 },
  ]);
  expect(track.hydrateZones(undefined)).toEqual([]);
});

test('a row without surfaces is asphalt from wall to wall', () => {
  expect(track).toMatchObject({ asfalto: 17.2, zebra: 0, superficies: false, lineHalf: 17.2, linhaIA: 17.2, wallPos: undefined });
  expect(ovalTrack({ linhaIA: 0, laps: 0, subtitle: undefined })).toMatchObject({ linhaIA: 0, laps: 3, subtitle: '' });
});

// The loop is 300 m plus the gap long, so steps of 3 m put the 101st point at 300 m.
test.each([[1.7, 100], [1.9, 101]])('the last of the resampled points, %s m before the first, may go', (gap, count) => {
  const thereAndBack = [{ x: 0, z: 0 }, { x: 0, z: (300 + gap) / 2 }];
  expect(Track.resample(thereAndBack, 3)).toHaveLength(count);
});

test('bends to the left count as positive', () => {
  // The oval turns from +z to +x, which is to the right.
  expect(track.curv[0]).toBe(0);
  expect(track.curvatureAt(700)).toBeCloseTo(-0.01, 2);
});

test('the walls leave room for the cars on every track', () => {
  for (const def of content.TRACKS) {
    const { wallPos, wallNeg, asfalto, zebra } = new Track(def);
    // A track without wall lists fails here too, since undefined cannot be spread.
    expect(Math.min(...wallPos!, ...wallNeg!), def.id).toBeGreaterThan(asfalto + zebra);
  }
});
