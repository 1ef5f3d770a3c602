// The painted strip behind the kerbs, in the colours of the circuit.

import { dressOf } from '../../../content/circuits/drawn.ts';
import type { Context, GroundPoint } from '../../../render/view.ts';
import { addPolygon, caixa, dentro, type ScreenBox, type Surface } from '../../plane.ts';
import type { Site } from '../../site.ts';
import type { Road } from '../../track/analysis.ts';
import { padrao } from '../pattern.ts';
import { groundTextures } from '../textures.ts';

export interface Stripe {
  p: GroundPoint[];
  color: string;
  caixa: ScreenBox;
}

/** Metres of a stripe where its colour doesn't change along the road. */
const PIECE = 24;
/** Metres that it lies under the road's edge. */
const UNDER = 0.3;
/** Opacity of the paint on the old asphalt below it. */
const WORN = 0.8;

/** They take turns along the road, or lie side by side all along it. */
export function layStripes(scene: Site & Pick<Road, 'bordas'>): Stripe[] {
  const { tr, pista0, bordas, def, rua } = scene;
  const { verge } = dressOf(def.cena);
  if (rua || !bordas || !verge) return [];
  const { colors, wide, long } = verge;
  const edge = pista0.asfalto - UNDER;
  const kerb = pista0.asfalto + pista0.zebra;
  const each = wide / colors.length;
  const count = colors.length * Math.round(tr.length / (long ?? PIECE) / colors.length);
  const stripe = (k: number, side: -1 | 1, color: string, from: number, to: number): Stripe => {
    const p = bordas.faixa((k * tr.length) / count, ((k + 1) * tr.length) / count, () => side * from, () => side * to, 1);
    return { p, color, caixa: caixa(scene, p) };
  };
  return ([-1, 1] as const).flatMap((side) =>
    Array.from({ length: count }, (_, k) =>
      long
        ? [stripe(k, side, colors[k % colors.length]!, edge, kerb + wide)]
        : colors.map((color, i) => stripe(k, side, color, i === 0 ? edge : kerb + i * each, kerb + (i + 1) * each)),
    ).flat(),
  );
}

export function paintVerge(scene: Surface & { stripes: readonly Stripe[] }, g: Context, window: ScreenBox): void {
  const seen = scene.stripes.filter(({ caixa }) => dentro(caixa, window));
  if (seen.length === 0) return;
  const trace = (list: readonly Stripe[]): void => {
    g.beginPath();
    for (const { p } of list) addPolygon(scene.R, g, p);
  };
  trace(seen);
  g.fillStyle = padrao(scene.R, g, groundTextures.asfaltoVelho) ?? '#5C5D61';
  g.fill();
  g.globalAlpha = WORN;
  for (const color of new Set(seen.map((stripe) => stripe.color))) {
    trace(seen.filter((stripe) => stripe.color === color));
    g.fillStyle = color;
    g.fill();
  }
  g.globalAlpha = 1;
}
