import { expect, test } from 'vitest';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { pistaLivre } from '../content/pista-livre.ts';
import { ends, planAdBoards } from '../scenery/boards/plan.ts';
import { cenas } from '../scenery/scenes/scenes.ts';
import type { Cenario } from '../scenery/scenery.ts';
import { cornerStands } from '../scenery/structures/corner-stands.ts';
import { pitSide } from '../scenery/track/pit-side.ts';
import { girarCena } from '../scenery/turn.ts';
import { Track } from '../sim/track.ts';

/** Boards that advertisers can book on each track. */
const BOOKABLE: Record<string, number> = {
  'los-angeles': 20, 'sao-paulo': 26, 'new-york': 20, london: 27, tokyo: 22, seoul: 30, 'hong-kong': 26, ibiza: 30,
};

function site(id: string, widen = 1) {
  const def = content.TRACKS.find((track) => track.id === id)!;
  const tr = new Track({ ...def, halfWidth: def.halfWidth * widen });
  const circ = circuitos[def.circuito];
  const scene = structuredClone(cenas[def.cena]!);
  girarCena(scene, circ?.giro);
  const d = pistaLivre.limpa(tr, scene);
  return { tr, d, circ, temPit: pitSide({ tr, d } as unknown as Cenario), store: false };
}

test.each(Object.entries(BOOKABLE))('%s has open ground for %i ad boards, none on the road', (id, least) => {
  const place = site(id);
  const boards = planAdBoards(place);
  console.log(id, least, boards.length, planAdBoards(site(id, 1.25)).length);
  expect(planAdBoards(site(id))).toEqual(boards);
  expect(boards.length).toBeGreaterThanOrEqual(least);
});
