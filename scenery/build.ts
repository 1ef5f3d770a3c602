// Builds everything of a circuit that stands still, in the order in which one thing needs another.

import { bookSponsors } from './boards/art.ts';
import { clearTreesOfBoards, placeAdBoards, placeTextBoards } from './boards/place.ts';
import { boardRect } from './boards/plan.ts';
import { barrierLines } from './barriers/lines.ts';
import { placeGantry } from './gantry.ts';
import { groundLists } from './ground/areas.ts';
import { prepareGround } from './ground/ground.ts';
import { layStripes } from './ground/roadside/verge.ts';
import { takeYard } from './ground/roadside/plot.ts';
import { layYards } from './ground/roadside/yards.ts';
import { groundTextures } from './ground/textures.ts';
import { pintaPovo } from './crowd/strip.ts';
import { nationalFlag } from './people/countries.ts';
import { placeFlags } from './people/flags.ts';
import { placePeople } from './people/trackside.ts';
import type { Cenario } from './scenery.ts';
import { buildStructures } from './structures/build.ts';
import { smoothEdges } from './track/edges.ts';
import { kerbs } from './track/kerbs.ts';
import { pitSide } from './track/pit-side.ts';
import { racingLine } from './track/racing-line.ts';
import { pointAcross, roadSegments } from './track/segments.ts';
import { roadWear } from './track/wear.ts';
import { treeKinds } from './trees/art.ts';
import { placeTrees } from './trees/place.ts';
import { placeLamps } from './weather/night.ts';
import { cloudShadow, makeClouds } from './weather/overlays.ts';

/** Metres around a trunk. */
const TRUNK = 1.2;

/** In steps, since the whole would hold up the page. */
export function* montar(scene: Cenario): Generator<void> {
  // Nothing runs before the first `next()`, and the scene is complete only once the generator is
  // done; a caller that stops early leaves the later fields unset.
  scene.arvTipos = treeKinds(scene.rua, scene.nomeCirc, scene.def.cena);
  // Looking at a picture paints it. Done now, no frame has to.
  for (const name of Object.keys(groundTextures) as (keyof typeof groundTextures)[]) yield void groundTextures[name];
  // These calls serve the painting alone: their results are dropped, and each painter gets a step
  // of its own.
  for (const paint of [pintaPovo, () => nationalFlag(scene.d), cloudShadow]) yield void paint();

  Object.assign(scene, racingLine(scene));
  // Must come before the text boards, which skip the side named here for their point of the lap.
  scene.temPit = pitSide(scene);
  scene.ponto = pointAcross(scene.tr);
  scene.faixas = roadSegments(scene);
  Object.assign(scene, kerbs(scene));
  yield;
  Object.assign(scene, smoothEdges(scene));
  yield;
  if (scene.bordas && !scene.rua) Object.assign(scene, barrierLines(scene, scene.bordas));
  yield;
  Object.assign(scene, roadWear(scene));

  Object.assign(scene, groundLists(scene));
  yield;
  prepareGround(scene);
  yield;
  // The boards are planned from the circuit alone, so they don't give way to the trees; the trees
  // are thinned out for them further down.
  scene.anuncios = placeAdBoards(scene);
  yield;
  Object.assign(scene, buildStructures(scene));
  yield;
  Object.assign(scene, placeTrees(scene));
  yield;
  scene.bandeiras = placeFlags(scene);
  scene.placas = placeTextBoards(scene);
  // Needs both boards and trees in place. It drops trees and shadows by index, so until here the
  // two lists must keep the same order.
  Object.assign(scene, clearTreesOfBoards(scene));
  // Comes after the clearing, so that a tree taken out for a board keeps no ground.
  takeGround(scene);
  scene.portico = placeGantry(scene);
  scene.gente = placePeople(scene);
  scene.stripes = layStripes(scene);
  yield;
  scene.yards = layYards(scene);
  // Taken only when all yards are laid, so the steps after this one find their ground occupied.
  for (const yard of scene.yards) takeYard(scene.free, yard);
  yield;
  scene.lamps = placeLamps(scene);
  scene.montarAves();
  scene.nuvens = makeClouds();
  scene.gotas = [];
  scene.respingos = [];
  bookSponsors(scene);

  scene.ordem = null;
  scene.chamada = null;
  scene.curvaVista = -1;
  scene.R.billboards = [];
}

/** What stands by now keeps others away. */
function takeGround({ free, anuncios, arvores }: Cenario): void {
  for (const board of anuncios) {
    if (!board._ok) continue;
    // Half the board's width goes along with its centre: an L board along the fence is 12 × 1.3 =
    // 15.6 m wide, which gives 7.8.
    free.take({ x: board.cx, z: board.cz }, board.w / 2);
    // Unlike the line above, this passes the board's rectangle on the screen, which reaches up to
    // the top of its face.
    free.show(boardRect(board));
  }
  for (const tree of arvores) free.take(tree, TRUNK);
}
