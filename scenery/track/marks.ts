// What the years and the cars left on the asphalt: repairs, cracks, rubber, brake marks.

import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { dentro, type ScreenBox, type Surface } from '../plane.ts';
import type { RoadSegment, Wear } from './analysis.ts';
import { ends, fillByColor, LIFT, type RoadView, type Segments } from './fill.ts';

/**
 * Bands along the racing line, wide and faint ones under narrow ones, the wheels' two tracks on top:
 * metres aside from its middle, half their width, opacity on the straight and what braking adds.
 */
const RUBBER = [
  ...[3.2, 2.8, 2.4, 2, 1.6].map((half) => ({ aside: 0, half, light: 0.02, braking: 0.028 })),
  ...[-0.8, 0.8].flatMap((aside) => [
    { aside, half: 0.53, light: 0.05, braking: 0.05 },
    { aside, half: 0.37, light: 0.06, braking: 0.06 },
  ]),
];

/**
 * Only what `dentro` accepts for the window is drawn. Patches go first, gathered into at most two
 * fills, one per tint, with cracks stroked over them. A `k` of exactly 1 takes the lighter tint.
 */
export function paintWear(scene: Surface & Wear, g: Context, window: ScreenBox): void {
  const patches = scene.remendos.filter((patch) => dentro(patch.caixa, window));
  fillByColor(scene, g, patches.map(({ k, q }) => [k < 1 ? 'rgba(20,20,24,0.20)' : 'rgba(120,120,126,0.16)', q] as const), LIFT.patch);

  g.strokeStyle = 'rgba(18,18,22,0.55)';
  g.lineWidth = Math.max(1, 0.035 * scene.R.ppm);
  for (const crack of scene.trincas) if (dentro(crack.caixa, window)) strokePath(scene, g, crack.p, LIFT.crack);
}

export function paintRubber(scene: RoadView, g: Context, visible: Segments): void {
  const { linha, freio } = scene;
  const band = (f: RoadSegment, aside: number, half: number): GroundPoint[] => {
    // Each end takes its own offset from `linha`, so a stretch begins at the offset where the one
    // before it ended and the band has no step.
    const from = linha[f.i]! + aside;
    const to = linha[f.j]! + aside;
    const [a, b] = ends(scene, f, from - half, to - half);
    // The second edge is unpacked as `d`, `c` so that the returned corners run round the outline;
    // otherwise two sides would cross.
    const [d, c] = ends(scene, f, from + half, to + half);
    return [a, b, c, d];
  };
  for (const { aside, half, light, braking } of RUBBER) {
    // Under full braking the widest band gets 0.02 + 0.028 = 0.048, without braking 0.020.
    // Rounding to three places lets stretches of nearly equal opacity share a colour string, and
    // so a single fill.
    const pieces = visible.map((f) => [`rgba(14,14,16,${(light + braking * freio[f.i]!).toFixed(3)})`, band(f, aside, half)] as const);
    fillByColor(scene, g, pieces, LIFT.rubber);
  }
}

export function paintBrakeMarks(scene: Surface & Wear, g: Context, window: ScreenBox): void {
  g.lineWidth = Math.max(1, 0.22 * scene.R.ppm);
  for (const { p, a, caixa } of scene.marcas) {
    if (!dentro(caixa, window)) continue;
    const at = ({ x, z }: GroundPoint): Point => scene.R.toScreen(x, LIFT.brake, z);
    const [from, to] = [at(p[0]!), at(p.at(-1)!)];
    const fade = g.createLinearGradient(from.x, from.y, to.x, to.y);
    // With `a` at 0.6, opacity climbs from 0 to 0.6 halfway between the end points, holds until
    // 0.85 and fades back to 0.
    for (const [place, part] of [[0, 0], [0.5, 1], [0.85, 1], [1, 0]] as const) fade.addColorStop(place, `rgba(8,8,10,${(part * a).toFixed(3)})`);
    g.strokeStyle = fade;
    strokePath(scene, g, p, LIFT.brake);
  }
}

function strokePath({ R }: Surface, g: Context, points: readonly GroundPoint[], y: number): void {
  g.beginPath();
  for (const { x, z } of points) {
    const at = R.toScreen(x, y, z);
    // On a fresh path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
    g.lineTo(at.x, at.y);
  }
  g.stroke();
}
