// The surroundings of the circuits, and the terrain under them.

import { expect, test } from 'vitest';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { pistaLivre } from '../content/pista-livre.ts';
import { contains, groundPoints } from '../scenery/geometry.ts';
import { montarRelevo } from '../scenery/ground/relief.ts';
import type { Place } from '../content/circuits/scene.ts';
import { cenas, fetchAllDrawn } from '../content/circuits/drawn.ts';
import { girarCena } from '../scenery/turn.ts';
import { Track } from '../sim/track.ts';
import { composeScene } from '../tools/scenes/compose.ts';
import { PLANS } from '../tools/scenes/plans.ts';

// Awaited before the tests are declared, because they read `cenas` without waiting.
await fetchAllDrawn();

// Composes the scene anew, so a plan that is changed without storing its scene again fails here.
test.each(PLANS)('the stored scene of $id is the one that its plan gives', (plan) => {
  expect(cenas[plan.id]).toEqual(composeScene(plan));
});

/** Corners and places between them, no more than a metre apart. */
function outline(p: Place[]): Place[] {
  // The remainder joins the last corner to the first and closes the ring. A side of 2.5 gets 3
  // steps, at 0, 0.83 and 1.67; its far end comes as the first place of the next side. Two equal
  // corners give no steps and add nothing.
  return p.flatMap(([ax, az], i) => {
    const [bx, bz] = p[(i + 1) % p.length]!;
    const steps = Math.ceil(Math.hypot(bx - ax, bz - az));
    return Array.from({ length: steps }, (_, k): Place => [ax + ((bx - ax) * k) / steps, az + ((bz - az) * k) / steps]);
  });
}

test.each(content.TRACKS)('nothing but grass lies on the road of $cena, and no tree stands in water', (def) => {
  const circuit = circuitos[def.circuito]!;
  // Turning works on the object it gets, and `cenas` is shared with the test above, so a copy is
  // turned.
  const scene = structuredClone(cenas[def.cena]!);
  girarCena(scene, circuit.giro);
  const polygons = [scene.predios, scene.arquibancadas, scene.chao, scene.agua].flat();
  // An area needs three corners, while a street is an open line and can do with two.
  expect(polygons.every(({ p }) => p.length >= 3)).toBe(true);
  expect(scene.ruas.every(({ p }) => p.length >= 2)).toBe(true);
  const lakes = scene.agua.map(({ p }) => groundPoints(p));
  expect(scene.arvores.filter(([x, z]) => lakes.some((lake) => contains(lake, { x, z })))).toEqual([]);
  const corners = circuit.curvas.map(({ nome }) => nome);
  // A scene may name corners in `arqTemp`, and each has to be a corner of this circuit. Without
  // such a list the empty one passes.
  expect(corners).toEqual(expect.arrayContaining(scene.arqTemp ?? []));

  // A small field, and a full one on its wider road.
  for (const widening of [1, 1.25]) {
    const track = new Track({ ...def, halfWidth: def.halfWidth * widening });
    const road = pistaLivre.segs(track);
    const cleared = pistaLivre.limpa(track, scene);
    // Nothing may be left for the clearing to remove, at either width. A stored scene has to fit
    // the wider road as it is.
    expect(cleared).toMatchObject({ _pistaLivre: { removidos: 0 } });
    // Areas are walked along their edges, because a long side can cross the road while both its
    // corners are well away from it. Trees and streets count by their given points alone.
    const places = [
      ...[cleared.predios, cleared.arquibancadas, scene.agua].flat().flatMap(({ p }) => outline(p)),
      ...cleared.arvores.map(([x, z]): Place => [x, z]),
      ...scene.ruas.flatMap(({ p }) => p),
    ];
    const nearest = Math.min(...places.map(([x, z]) => pistaLivre.perto(road, x, z).d));
    expect(nearest).toBeGreaterThan(track.halfWidth);
  }
});

const track = new Track(content.TRACKS[0]!);
const terrain = (elev?: number[]): ReturnType<typeof montarRelevo> => montarRelevo({ tr: track, circ: { elev } });

test('the terrain follows the heights of the lap and stays level far from it', () => {
  // No heights at all give no terrain, while a single one gives a plane at that height.
  expect(terrain([]).relevo).toBeNull();
  const level = terrain([7]).relevo!;
  expect(level(0, 0)).toBeCloseTo(7, 5);

  // Heights spread evenly over the lap: 0 at the start, 10 after a quarter, 20 halfway. Only their
  // order is checked, so the terrain may smooth the peaks.
  const { relevo } = terrain([0, 10, 20, 10]);
  const at = (lapFraction: number): number => {
    const { x, z } = track.pointAt(lapFraction * track.length);
    return relevo!(x, z);
  };
  expect(at(0)).toBeLessThan(at(0.25));
  expect(at(0.25)).toBeLessThan(at(0.5));
  // Both places lie beyond the track's largest x by more than 220, one 900 further out than the
  // other, and have to be equally high.
  const edge = Math.max(...track.pts.map(({ x }) => x)) + 220;
  expect(relevo!(edge + 1000, 0)).toBeCloseTo(relevo!(edge + 100, 0), 5);
});
