// Trees, flags, people and what they have with them: the scenery's own painters draw them, through this camera.

import { clamp } from '../../../../maths/numbers.ts';
import type { Scenery } from '../../../scenery.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context, GroundPoint, View } from '../../../view.ts';
import { cam, paraCamera, perto, prof } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { borrow, perspPe, telaPersp } from '../projection.ts';
import { giveBack } from '../warp.ts';
import { propVisao } from './props.ts';

const REACH = { arvores: 300, bandeiras: 220, gente: 110, props: 260 };
/** Metres from the camera within which a thing isn't drawn. */
const NEAREST = 2.5;
/** Metres from the camera from which on a tree is seen through less and less, up to which, and the least that is left of it. */
const CLEAR = { from: 4, over: 12, least: 0.12 };

export function pecas2d(list: ViewItem[], cena: Scenery, R: View): void {
  const { _fns } = cena;
  if (!_fns) return;
  const add = (things: readonly GroundPoint[], reach: number, paint: (g: Context, thing: never) => void): void => {
    for (const thing of things) {
      const { x, z } = thing;
      if (!perto(x, z, reach * cam.fino)) continue;
      const d = prof(x, z);
      if (d > NEAREST) list.push({ d, k: Kind.piece, x, z, paint: (g) => desenha2d(R, g, thing, paint) });
    }
  };
  add(cena.arvores, REACH.arvores, (g, tree: GroundPoint) => {
    g.globalAlpha *= clamp((prof(tree.x, tree.z) - CLEAR.from) / CLEAR.over, CLEAR.least, 1);
    _fns.arvore(g, tree as never);
  });
  add(cena.bandeiras, REACH.bandeiras, _fns.bandeira);
  const life = cena._amb;
  if (!life) {
    add(cena.gente, REACH.gente, _fns.pessoa);
    return;
  }
  for (const thing of life.props) {
    const { x, z } = thing;
    if (!perto(x, z, REACH.props * cam.fino)) continue;
    const paint = (g: Context): void => {
      if (!propVisao(g, thing)) desenha2d(R, g, thing, life._f.prop);
    };
    list.push({ d: prof(x, z), k: Kind.prop, x, z, paint });
  }
  add(life.gente, REACH.gente, life._f.pessoa);
}

function desenha2d(R: View, g: Context, thing: GroundPoint, paint: (g: Context, thing: never) => void): void {
  const depth = paraCamera(thing.x, 0, thing.z)[1];
  if (depth < NEAREST) return;
  const { globalAlpha, globalCompositeOperation } = g;
  // Leaves look no worse without it, and without a graphics card cost half.
  g.imageSmoothingEnabled = !drawsInSoftware();
  // Nothing hides the player's car here, so nothing fades for it.
  borrow(R, { heroScreen: null, ppm: cam.F / depth, toScreen: telaPersp, persp: perspPe }, () => paint(g, thing as never));
  Object.assign(g, { globalAlpha, globalCompositeOperation });
  giveBack(g);
  g.imageSmoothingEnabled = true;
}
