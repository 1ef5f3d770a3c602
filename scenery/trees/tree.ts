// One tree in the wind.

import { shrunk } from '../../render/baked.ts';
import { drawsInSoftware } from '../../render/software.ts';
import { withState, type Context } from '../../render/view.ts';
import { cobreHeroi, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import { ARVORE_PPM, type TreeKinds } from './art.ts';
import type { SceneTree } from './place.ts';

/** Opacity of a tree that hides the player's car. */
const FADED = 0.3;
/** Speed of the player's car in m/s from which nobody sees how trees lean. */
const PASSING = 15;

export function desenhaArvore(scene: Surface & Pick<Air, 'vento' | 't'> & TreeKinds, g: Context, tree: SceneTree): void {
  const { R, vento, t } = scene;
  const art = scene.arvTipos[tree.tipo]!;
  const { cv } = art;
  const s = R.toScreen(tree.x, 0, tree.z);
  const k = (R.ppm / ARVORE_PPM) * tree.e;
  const w = cv.width * k;
  const h = cv.height * k;
  if (s.x + w < 0 || s.x - w > R.W || s.y < -20 || s.y - h > R.H + 20) return;

  const hides = cobreHeroi(scene.R, tree.d, s.x - 0.45 * w, s.x + 0.45 * w, s.y - h, s.y);
  const sway = R.quality > 0 ? (Math.sin(1.7 * t + tree.fase) * 0.035 + Math.sin(0.6 * t + 0.3 * tree.fase) * 0.03) * vento.forca : 0;
  // An upright copy costs half as much where there is no graphics card.
  const seen = drawsInSoftware() ? Math.max(0, 1 - Math.abs(R.hero?.speed ?? 0) / PASSING) : 1;
  const lean = ((vento.z - vento.x) * 0.04 * vento.forca + sway) * seen;
  withState(g, () => {
    if (hides) g.globalAlpha = FADED;
    const { picture, scale } = shrunk(cv, k);
    // Down to half its size a tree looks no better with more, and costs twice as much.
    g.imageSmoothingQuality = 'low';
    g.transform(scale, 0, -lean * scale, scale, s.x, s.y);
    g.drawImage(picture, (-art.ax * k) / scale, (-art.ay * k) / scale);
  });
}
