// The painted strip behind the kerbs, in the colours of the circuit.

import type { Context, GroundPoint } from '../../../render/view.ts';
import { addPoli, dentro, type ScreenBox } from '../../plane.ts';
import type { Cenario } from '../../scenery.ts';
import { roadsideOf } from './circuits.ts';

interface Stripe {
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

const stripes = new WeakMap<Cenario, Stripe[]>();

export function paintVerge(scene: Cenario, g: Context, window: ScreenBox): void {
  let all = stripes.get(scene);
  if (!all) stripes.set(scene, (all = layStripes(scene)));
  const seen = all.filter(({ caixa }) => dentro(caixa, window));
  if (seen.length === 0) return;
  const trace = (list: readonly Stripe[]): void => {
    g.beginPath();
    for (const { p } of list) addPoli(scene.R, g, p);
  };
  trace(seen);
  g.fillStyle = scene.padrao(g, scene.tex.asfaltoVelho) ?? '#5C5D61';
  g.fill();
  g.globalAlpha = WORN;
  for (const color of new Set(seen.map((stripe) => stripe.color))) {
    trace(seen.filter((stripe) => stripe.color === color));
    g.fillStyle = color;
    g.fill();
  }
  g.globalAlpha = 1;
}

function layStripes(scene: Cenario): Stripe[] {
  const { tr, pista0, bordas, def } = scene;
  const { verge } = roadsideOf(def.cena);
  if (!bordas || !verge) return [];
  const { colors, wide, long } = verge;
  const count = colors.length * Math.round(tr.length / (long || PIECE) / colors.length);
  const from = pista0.asfalto - UNDER;
  const width = pista0.zebra + UNDER + wide;
  return ([-1, 1] as const).flatMap((side) =>
    Array.from({ length: count }, (_, k) => {
      const [s0, s1] = [(k * tr.length) / count, ((k + 1) * tr.length) / count];
      const stripe = (color: string, a: number, b: number): Stripe => {
        const p = bordas.faixa(s0, s1, () => side * (from + a * width), () => side * (from + b * width), 1);
        return { p, color, caixa: scene.caixa(p) };
      };
      if (long > 0) return [stripe(colors[k % colors.length], 0, 1)];
      const kerb = 1 - wide / width;
      return colors.map((color, i) => stripe(color, i === 0 ? 0 : kerb + ((1 - kerb) * i) / colors.length, kerb + ((1 - kerb) * (i + 1)) / colors.length));
    }).flat(),
  );
}
