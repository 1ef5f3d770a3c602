// The scenery's things of one frame that stand among the cars. Also its clock.

import { Kind, type DrawItem } from '../../render/draw-item.ts';
import type { Context, GroundPoint } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { SceneBird } from '../birds/birds.ts';
import { desenhaPoste } from '../gantry.ts';
import { desenhaBandeira, type SceneFlag } from '../people/flags.ts';
import type { TracksidePerson } from '../people/trackside.ts';
import type { Cenario } from '../scenery.ts';
import type { ScenePiece } from '../structures/piece.ts';
import { desenhaPeca } from '../structures/building.ts';
import { isStandPiece } from '../structures/stand-shape.ts';
import type { SceneTree } from '../trees/place.ts';

/** Metres from the camera beyond which tall and small things are left out. */
const FAR = 120;
const NEAR = 85;
/** Milliseconds of a frame for placing live sprites that have come late. */
const SLICE = 4;

type Painter<Thing> = (g: Context, thing: Thing) => void;

export interface ScenePainters {
  peca: Painter<ScenePiece>;
  arvore: Painter<SceneTree>;
  bandeira: Painter<SceneFlag>;
  pessoa: Painter<TracksidePerson>;
  ave: Painter<SceneBird>;
  poste: Painter<GroundPoint>;
}

export function coletar(scene: Cenario, list: DrawItem[], race: Race, hero: Vehicle, dt: number): void {
  if (!scene.guard.frame()) {
    giveUp(scene);
    return;
  }
  scene.t += dt;
  if (race.state === 'countdown') letLayerIn(scene);
  scene.guard.run('reagir', () => scene.reagir(race, hero, dt));
  const fns = (scene._fns ??= painters(scene));

  const { cam } = scene.R;
  const within = (x: number, z: number, reach: number): boolean => (x - cam.x) ** 2 + (z - cam.z) ** 2 < reach * reach;
  const add = <Thing>(d: number, o: Thing, f: Painter<Thing>): void => {
    list.push({ d, k: Kind.scenery, o, f });
  };
  for (const piece of scene.pecas) if (within(piece.cx, piece.cz, FAR)) add(piece.d, piece, fns.peca);
  for (const tree of scene.arvores) if (within(tree.x, tree.z, NEAR)) add(tree.d, tree, fns.arvore);
  for (const flag of scene.bandeiras) if (within(flag.x, flag.z, FAR)) add(flag.d + 0.5, flag, fns.bandeira);
  for (const person of scene.gente) if (within(person.x, person.z, NEAR)) add(person.d, person, fns.pessoa);
  for (const bird of scene.aves) {
    if (!bird.voo && within(bird.x, bird.z, NEAR)) add(bird.x + bird.z, bird, fns.ave);
  }
  const gantry = scene.portico;
  if (gantry && within(gantry.a.x, gantry.a.z, FAR)) {
    for (const post of [gantry.a, gantry.b]) add(post.x + post.z, post, fns.poste);
  }
}

/** The live sprites may have come after the scenery was built. In a running race nobody waits for them to be placed. */
function letLayerIn(scene: Cenario): void {
  if (scene._amb !== undefined) return;
  const end = performance.now() + SLICE;
  for (const _ of scene.dress()) if (performance.now() > end) return;
  if (scene._amb) scene.R.repaintGround();
}

/** Leaves the rest of the race to the renderer's city. */
function giveUp(scene: Cenario): void {
  const { R } = scene;
  console.error('cenário desligado');
  scene.destruir();
  R.cena = null;
  R.relevo = null;
  R.camH = 0;
  R.buildCity();
  R.invalidaChao();
}

/** What another layer may paint in its own way is called through the scenery. */
function painters(scene: Cenario): ScenePainters {
  const guarded = <Thing>(name: string, paint: Painter<Thing>): Painter<Thing> =>
    (g, thing) => scene.guard.run(name, () => paint(g, thing), g);
  return {
    peca: guarded('peca', (g, piece) => (isStandPiece(piece) ? scene.desenhaArqPeca(g, piece) : desenhaPeca(scene, g, piece))),
    arvore: guarded('arvore', (g, tree) => scene.desenhaArvore(g, tree)),
    bandeira: guarded('bandeira', (g, flag) => desenhaBandeira(scene, g, flag)),
    pessoa: guarded('pessoa', (g, person) => scene.desenhaPessoa(g, person)),
    ave: guarded('ave', (g, bird) => scene.desenhaAveChao(g, bird)),
    poste: guarded('poste', (g, post) => desenhaPoste(scene.R, g, post)),
  };
}
