import { expect, test } from 'vitest';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { pistaLivre } from '../content/pista-livre.ts';
import { ends, planAdBoards } from '../scenery/boards/plan.ts';
import { cenas } from '../content/circuits/drawn.ts';
import { FreeGround } from '../scenery/free-ground.ts';
import { cornerStands } from '../scenery/structures/corner-stands.ts';
import { pitSide } from '../scenery/track/pit-side.ts';
import { girarCena } from '../scenery/turn.ts';
import { Track } from '../sim/track.ts';

/** Boards that advertisers can book on each track. */
const BOOKABLE: Record<string, number> = {
  'los-angeles': 20, 'sao-paulo': 26, 'new-york': 20, london: 27, tokyo: 22, seoul: 30, 'hong-kong': 26, ibiza: 30,
};

/** A circuit as a race has it; `widen` is 1.25 for a full grid. */
function site(id: string, widen: number) {
  const def = content.TRACKS.find((track) => track.id === id)!;
  const tr = new Track({ ...def, halfWidth: def.halfWidth * widen });
  const circ = circuitos[def.circuito]!;
  const scene = structuredClone(cenas[def.cena]!);
  girarCena(scene, circ.giro);
  const d = pistaLivre.limpa(tr, scene);
  return { tr, d, circ, free: new FreeGround(tr, [...d.predios, ...d.arquibancadas]), temPit: pitSide({ tr, d }), store: false };
}

test.each(Object.entries(BOOKABLE))('%s keeps open ground for %i ad boards', (id, least) => {
  const boards = planAdBoards(site(id, 1));
  expect(boards.length).toBeGreaterThanOrEqual(least);
  expect(planAdBoards(site(id, 1))).toEqual(boards);
});

test.each(Object.keys(BOOKABLE))('no board and no temporary stand reaches the road of %s, however wide', (id) => {
  for (const widen of [1, 1.25]) {
    const place = site(id, widen);
    const feet = [...planAdBoards(place).flatMap(ends), ...cornerStands(place).flat()];
    const nearest = Math.min(...feet.flatMap(({ x, z }) => place.tr.pts.map((p) => Math.hypot(p.x - x, p.z - z))));
    expect(nearest).toBeGreaterThan(place.tr.halfWidth);
  }
});

test('the store build names no outside brand', () => {
  const names = new Set(planAdBoards({ ...site('ibiza', 1), store: true }).map(({ m }) => m.k));
  expect([...names].sort()).toEqual(['apex', 'crown', 'hyper', 'nitrocat', 'turbo', 'volt', 'zero', 'znk']);
});
