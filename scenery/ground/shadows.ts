// The sun's shadows of whatever stands still. They are gathered first, so that two of them are no darker than one.

import { baked, surface } from '../../render/baked.ts';
import { ISO_Y } from '../../render/projection.ts';
import { strokeLine } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import type { SceneShadow } from '../structures/piece.ts';
import type { TreeShadow } from '../trees/place.ts';
import { addPolygon, dentro, SOMBRA, type ScreenBox, type Surface } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Air } from '../weather/weather.ts';

const COLOR = 'rgb(10,20,10)';
/** Weaker shadows can't be seen. */
const LEAST = 0.01;

/** Metres. */
const TRUNK = 0.4;
/** How far a crown's picture reaches beyond the shadow's radius, for its soft rim. */
const SOFT = 1.5;

/** What throws shadows: things with an outline, and trees. */
export interface Shadows {
  sombras: readonly SceneShadow[];
  sombrasArv: readonly TreeShadow[];
}

let layer: HTMLCanvasElement | undefined;

export function paintShadows(scene: Surface & Pick<Air, 'clima'> & Shadows, g: Context, window: ScreenBox): void {
  const { R, clima } = scene;
  if (clima.sombra <= LEAST) return;
  const solid = scene.sombras.filter(({ caixa }) => dentro(caixa, window));
  const leafy = scene.sombrasArv.filter(({ caixa }) => dentro(caixa, window));
  if (solid.length + leafy.length === 0) return;

  layer ??= surface(R.W, R.H);
  if (layer.width !== R.W || layer.height !== R.H) Object.assign(layer, { width: R.W, height: R.H });
  const to = layer.getContext('2d')!;
  to.clearRect(0, 0, R.W, R.H);
  to.fillStyle = COLOR;
  to.beginPath();
  for (const { p } of solid) addPolygon(R, to, p);
  to.fill();
  const crown = crownShadow();
  for (const { x, z, r, h } of leafy) {
    const at = R.toScreen(x, 0, z);
    strokeLine(to, R.toScreen(x - SOMBRA.x * h, 0, z - SOMBRA.z * h), at, COLOR, TRUNK * R.ppm);
    const rx = r * R.ppm * Math.SQRT2 * SOFT;
    to.drawImage(crown, at.x - rx, at.y - rx * ISO_Y, 2 * rx, 2 * rx * ISO_Y);
  }
  g.globalAlpha = clima.sombra;
  g.drawImage(layer, 0, 0);
  g.globalAlpha = 1;
}

/** Leaves let the sun through here and there. */
function crownShadow(): CanvasImageSource {
  const size = 160;
  return baked('crown shadow', size, size, (g) => {
    const rnd = new Rnd(8);
    const spot = (x: number, y: number, r: number): void => {
      const fill = g.createRadialGradient(x, y, r * 0.35, x, y, r);
      fill.addColorStop(0, 'rgba(10,20,10,0.85)');
      fill.addColorStop(1, 'rgba(10,20,10,0)');
      g.fillStyle = fill;
      g.fillRect(x - r, y - r, 2 * r, 2 * r);
    };
    spot(size / 2, size / 2, size * 0.4);
    for (let i = 0; i < 26; i++) {
      const angle = rnd.range(0, 2 * Math.PI);
      const out = size * 0.32 * Math.sqrt(rnd.next());
      spot(size / 2 + Math.cos(angle) * out, size / 2 + Math.sin(angle) * out, size * rnd.range(0.08, 0.16));
    }
  });
}
