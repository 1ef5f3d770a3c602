// The gantry over the start: real posts, and the scenery's own panel of lamps, hung lower than for the view from above.

import { clamp } from '../../../../maths/numbers.ts';
import type { Race } from '../../../../sim/race.ts';
import type { Scenery } from '../../../scenery.ts';
import { withState, type Context, type GroundPoint, type View } from '../../../view.ts';
import { quad, type Place } from '../batch.ts';
import { cam, LONGE, paraCamera, perto, prof, tela, type CameraPoint } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { borrow, telaPersp } from '../projection.ts';
import { clarao } from '../road/ground-light.ts';
import { giveBack } from '../warp.ts';
import { cruza } from './reorder.ts';

/** Metres. */
const POST = { wide: 0.52, tall: 7.6 };
/** Its panel: where it hangs for the view from above, and where here. */
const PANEL = { from: 7.4, height: 5.2, low: 4.4, lowHeight: 3 };
const AMBER = '255,194,26';
const RED = '255,43,43';
const GREEN = '43,255,106';
/** Seconds left at which the red bars light up. */
const STEPS = [3, 2.7, 2.4];

export function porticoLista(list: ViewItem[], cena: Scenery, race: Race, R: View): void {
  const { portico } = cena;
  if (!portico) return;
  const { a, b } = portico;
  const [x, z] = [(a.x + b.x) / 2, (a.z + b.z) / 2];
  const d = prof(x, z);
  if (d > 1 && perto(x, z, LONGE, 20)) list.push({ d, k: Kind.gantry, paint: (g) => porticoV(g, R, cena, race, a, b) });
}

function porticoV(g: Context, R: View, cena: Scenery, race: Race, a: GroundPoint, b: GroundPoint): void {
  for (const { x, z } of [a, b]) caixa(g, x, z, POST.wide / 2, POST.tall);
  const { left, right, depth, seen } = panelOf(a, b);
  if (seen < 0.03) return;
  const lent: Partial<View> = {
    toScreen: (x, y, z) =>
      telaPersp(x, y >= PANEL.from - 0.1 ? PANEL.low + ((y - PANEL.from) * PANEL.lowHeight) / PANEL.height : y, z),
    ppm: cam.F / depth,
    quality: 0,
  };
  borrow(R, lent, () =>
    withState(g, () => {
      g.globalAlpha *= seen;
      cena.desenhaPortico(g, race);
    }),
  );
  giveBack(g);
  if (seen === 1) lampLight(g, race, tela(left), tela(right));
}

/** The ends of the panel, and how clearly it is seen: passing under it, it leaves the screen. */
function panelOf(a: GroundPoint, b: GroundPoint): { left: CameraPoint; right: CameraPoint; depth: number; seen: number } {
  const [left, right] = [paraCamera(a.x, 6, a.z), paraCamera(b.x, 6, b.z)];
  const depth = (left[1] + right[1]) / 2;
  const seen = left[1] <= 2 || right[1] <= 2 ? 0 : clamp(cam.y > 4 ? (depth - 16) / 6 : (depth - 9) / 2.5, 0, 1);
  return { left, right, depth, seen };
}

/** Fills the panel's place, where it hangs before a depth. */
export function hidePanel(g: Context, cena: Scenery | null, depth: number): void {
  if (!cena?.portico) return;
  const { a, b } = cena.portico;
  const panel = panelOf(a, b);
  if (panel.seen > 0.5 && panel.depth < depth) quad(g, [a.x, a.z], [b.x, b.z], PANEL.low, PANEL.low + PANEL.lowHeight, '#000');
}

/** Whether the panel hangs before a place. */
export function isBehindPanel(cena: Scenery | null, [x, y, z]: Place): boolean {
  if (!cena?.portico) return false;
  const { a, b } = cena.portico;
  const panel = panelOf(a, b);
  const depth = prof(x, z);
  if (panel.seen < 0.5 || panel.depth > depth || !cruza(cam.x, cam.z, x, z, [[a.x, a.z], [b.x, b.z]])) return false;
  const height = cam.y + ((y - cam.y) * panel.depth) / depth;
  return height > PANEL.low && height < PANEL.low + PANEL.lowHeight;
}

function lampLight(g: Context, race: Race, a: readonly [number, number], b: readonly [number, number]): void {
  const { state, countdown, time } = race;
  const counting = state === 'countdown';
  const color = counting ? (countdown < 1.4 ? AMBER : RED) : state === 'racing' && time < 2.5 ? GREEN : null;
  if (!color) return;
  const r = 0.17 * Math.hypot(b[0] - a[0], b[1] - a[1]);
  [0.18, 0.48, 0.78].forEach((t, bar) => {
    if (color === RED && countdown > STEPS[bar]!) return;
    clarao(g, color, a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, r, 0.32);
  });
}

/** A square post in steel grey, each side in its own light. */
function caixa(g: Context, x: number, z: number, r: number, tall: number): void {
  const sides = [
    { light: 0.78, a: [x - r, z - r], b: [x + r, z - r] },
    { light: 1, a: [x + r, z - r], b: [x + r, z + r] },
    { light: 0.7, a: [x + r, z + r], b: [x - r, z + r] },
    { light: 0.9, a: [x - r, z + r], b: [x - r, z - r] },
  ] as const;
  const far = ({ a, b }: (typeof sides)[number]): number => prof((a[0] + b[0]) / 2, (a[1] + b[1]) / 2);
  for (const { light, a, b } of [...sides].sort((p, q) => far(q) - far(p))) {
    quad(g, a, b, 0, tall, `rgb(${Math.round(52 * light)},${Math.round(56 * light)},${Math.round(64 * light)})`);
  }
}
