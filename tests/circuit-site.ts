// A circuit as a race has it, with its boards, but nothing painted.
import { limpa } from '../content/clearance/clearance.ts';
import { circuitos } from '../content/circuitos.ts';
import { cenas, fetchAllDrawn } from '../content/circuits/drawn.ts';
import { content } from '../content/content.ts';
import { moveOut } from '../scenery/boards/move-out.ts';
import { circuitBoards } from '../scenery/boards/plan.ts';
import { FreeGround } from '../scenery/free-ground.ts';
import { girarCena } from '../scenery/turn.ts';
import { Track } from '../sim/track.ts';

await fetchAllDrawn();

/** `widen` is how much wider the road of the race is than that of the track table. */
export function site(id: string, widen = 1, store = false) {
  const def = content.TRACKS.find((track) => track.id === id)!;
  const circ = circuitos[def.circuito]!;
  const shared = structuredClone(cenas[def.cena]!);
  girarCena(shared, circ.giro);
  const { tr: planned, boards } = circuitBoards(def, shared, store);
  const tr = new Track({ ...def, halfWidth: def.halfWidth * widen });
  const d = limpa(tr, shared);
  const free = new FreeGround(tr, [...d.predios, ...d.arquibancadas, ...d.agua]);
  return { tr, d, circ, free, boards, anuncios: moveOut(boards, planned, { tr, d }) };
}
