/*
 * Checks where ad boards, stands, birds and ground-bound people end up round each circuit. Most
 * tests take a finished place from `site`, at the plain road width or at `WIDENING`, and compare
 * its positions with the road, the water and each other. Two others hold the boards against stored
 * data: the catalogue that rentals refer to, and the photo table with its pictures, read by paths
 * relative to the working folder.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { boardId, type Board } from '../protocol/board-catalogue.ts';
import { montarAves } from '../scenery/birds/birds.ts';
import { boardRect, ends, flatRect } from '../scenery/boards/plan.ts';
import { FreeGround } from '../scenery/free-ground.ts';
import { cross } from '../scenery/plane.ts';
import { placePeople } from '../scenery/people/trackside.ts';
import { CORNER_STAND, cornerStands } from '../scenery/structures/corner-stands.ts';
import { WIDENING } from '../sim/builder.ts';
import catalogue from '../content/boards.json' with { type: 'json' };
import { placedBoards } from '../tools/boards.ts';
import type { BoardPhoto } from '../workshop/board-photos.ts';
import { site } from './circuit-site.ts';

/** Boards that advertisers can book on each track. */
const BOOKABLE: Record<string, number> = {
  'los-angeles': 20, 'sao-paulo': 26, 'new-york': 20, london: 27, tokyo: 22, seoul: 30, 'hong-kong': 26, ibiza: 30,
};

test.each(Object.entries(BOOKABLE))('%s keeps open ground for %i ad boards', (id, least) => {
  const { boards, tr, d } = site(id);
  expect(boards.length).toBeGreaterThanOrEqual(least);
  expect(site(id).boards).toEqual(boards);
  // Where a harbour comes up to the wall a few have to stand in it.
  const water = new FreeGround(tr, d.agua);
  // One foot off open ground is enough to make a board wet. Of 20 boards 3 may be (0.15), while 4
  // give exactly 0.2 and fail.
  const wet = boards.filter((board) => !ends(board).every((foot) => water.isOpen(foot)));
  expect(wet.length / boards.length).toBeLessThan(0.2);
});

test.each(Object.keys(BOOKABLE))('a board of %s keeps its number and its place when the road widens', (id) => {
  const [narrow, wide] = [site(id).anuncios, site(id, WIDENING).anuncios];
  // Compared index by index, so the order counts too. `anuncios` also holds boards whose `_ok` is
  // false, which keeps both lists in step when the wide road costs a board its place.
  expect(wide.map(({ m, tipo }) => [m.k, tipo])).toEqual(narrow.map(({ m, tipo }) => [m.k, tipo]));
  expect(narrow.every(({ _ok }) => _ok)).toBe(true);
  expect(wide.filter(({ _ok }) => !_ok).length).toBeLessThanOrEqual(2);
  // Sorted by number, as a plain sort would compare the distances as text. The middle entry is
  // then the median: index 13 of 27.
  const moved = wide.map(({ cx, cz }, i) => Math.hypot(cx - narrow[i]!.cx, cz - narrow[i]!.cz)).sort((a, b) => a - b);
  // Half of them go straight out with the road.
  expect(moved[moved.length >> 1]).toBeLessThan(8);
});

test('boards stay where they were rented: number, place and size', async () => {
  // Keyed by id, so the order of the two lists doesn't matter, but a missing, added or altered
  // board does.
  const byId = (boards: readonly Pick<Board, 'pista' | 'indice'>[]) => Object.fromEntries(boards.map((board) => [boardId(board), board]));
  expect(byId(await placedBoards())).toEqual(byId(catalogue));
});

test('each board that can be rented has its photo: npm run art -- boards takes them again', () => {
  const table = JSON.parse(readFileSync('public/assets/placas/placas.json', 'utf8')) as Record<string, BoardPhoto>;
  const ids = catalogue.map(boardId).sort();
  expect(Object.keys(table).sort()).toEqual(ids);
  expect(readdirSync('public/assets/placas').filter((name) => name.endsWith('.webp')).sort()).toEqual(ids.map((id) => `${id}.webp`));
  // Upright at both ends, and large enough to show art.
  const poor = Object.entries(table).filter(([, { w, h, q: [a, b, c, d] }]) => {
    // `a` and `b` are the ends of the edge with the larger y, `c` and `d` lie opposite them. In a
    // photo of 100 by 60 the corners (10, 50), (80, 50), (80, 20), (10, 20) pass: 70 wide and 30
    // high at both ends.
    const inside = [a, b, c, d].every(([x, y]) => x > 0 && x < w && y > 0 && y < h);
    return !inside || a[0] !== d[0] || b[0] !== c[0] || b[0] - a[0] < 60 || a[1] - d[1] < 24 || b[1] - c[1] < 24;
  });
  expect(poor).toEqual([]);
});

test.each(Object.keys(BOOKABLE))('nothing at %s stands on the road, on water or before a board, however wide', (id) => {
  for (const widen of [1, WIDENING]) {
    const place = site(id, widen);
    const { tr, free, circ } = place;
    const boards = place.anuncios.filter(({ _ok }) => _ok);
    const stands = cornerStands(place);
    const feet = [...boards.flatMap(ends), ...stands.flat()];
    const nearest = Math.min(...feet.flatMap(({ x, z }) => tr.pts.map((p) => Math.hypot(p.x - x, p.z - z))));
    expect(nearest).toBeGreaterThan(tr.halfWidth);

    const hidden = stands.filter((stand) => boards.some((board) => cross(boardRect(board), flatRect(stand, CORNER_STAND.h, 0))));
    expect(hidden).toEqual([]);
    // Birds in flight may be over anything, so they are left out. The least numbers here and for
    // people keep the last check from passing on empty lists.
    const birds = montarAves({ ...place, arqs: [], rua: false }).filter(({ voo }) => !voo);
    expect(birds.length).toBeGreaterThan(9);
    const people = placePeople({ tr, circ, free });
    expect(people.length).toBeGreaterThan(4);
    expect([...birds, ...people, ...stands.flat()].filter((at) => !free.isOpen(at))).toEqual([]);
  }
});

test('the store build names no outside brand', () => {
  const names = new Set(site('ibiza', 1, true).boards.map(({ m }) => m.k));
  expect([...names].sort()).toEqual(['apex', 'crown', 'hyper', 'nitrocat', 'turbo', 'volt', 'zero', 'znk']);
});
