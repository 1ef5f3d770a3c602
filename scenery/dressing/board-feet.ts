// What holds the ad boards: legs with braces and ballast, and their shadows. Over the legs of all but the smallest boards
// `boards/paint.ts` paints its own.

import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { oval, poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import type { AdBoard } from '../boards/place.ts';
import { dentro, janela, SOMBRA, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';

/**
 * Draws what stands around the ad boards in two separate passes over the same visible boards:
 * `estruturaPlacas` lays shadows, then legs, braces and ballast, and `topoPlacas` adds the lit
 * upper edge. Both only read the scene and take their boards from `shown`, so a board gets either
 * both parts or neither.
 */
type BoardScene = Surface & Air & { anuncios: readonly AdBoard[] };

const STEEL = '#2E3136';
/** Metres: ballast blocks, half as wide and as high. */
const BLOCK = { half: 0.42, high: 0.38 };
/** Shares of the board's width where its legs stand. */
const LEGS = [0.12, 0.88] as const;

const shown = (scene: BoardScene): AdBoard[] => {
  const window = janela(scene);
  return scene.anuncios.filter(({ _ok, caixa }) => _ok && dentro(caixa, window));
};

export function estruturaPlacas(scene: BoardScene, g: Context): void {
  const { R, clima } = scene;
  for (const board of shown(scene)) {
    const { a, b, ex, ez, w, y0, y1, tipo } = board;
    // Away from the viewer.
    const back = ez - ex > 0 ? -1 : 1;
    // A board 5 metres wide has its braces 0.6 metres behind it; from about 13.3 metres on the
    // depth stays at 1.6.
    const deep = Math.min(1.6, 0.12 * w);
    // Steps at right angles to the board. With `ex` 1 and `ez` 0, `back` is 1 and only `z` falls,
    // by `deep`.
    const behind = ({ x, z }: GroundPoint): GroundPoint => ({ x: x + back * ez * deep, z: z - back * ex * deep });
    const ground = (points: readonly GroundPoint[], color: string): void => {
      g.fillStyle = color;
      poly(g, points.map(({ x, z }) => R.toScreen(x, 0, z)));
    };
    const under = ({ x, z }: GroundPoint, height: number): GroundPoint => ({ x: x + SOMBRA.x * height, z: z + SOMBRA.z * height });
    ground([a, b, behind(b), behind(a)], 'rgba(6,8,10,0.3)');
    // The shadow runs from the lower edge's height to the upper one's, so a raised board leaves a
    // lit gap at its feet. The dark patch before it needs no sun.
    if (clima.sombra > 0.02) ground([under(a, y0), under(b, y0), under(b, y1), under(a, y1)], `rgba(8,14,12,${(0.55 * clima.sombra).toFixed(3)})`);

    for (const share of LEGS) {
      const foot = { x: a.x + (b.x - a.x) * share, z: a.z + (b.z - a.z) * share };
      const prop = behind(foot);
      const up = (height: number): Point => R.toScreen(foot.x, height, foot.z);
      const wide = Math.max(1.5, (tipo === 'XL' ? 0.32 : 0.18) * R.ppm);
      // The brace meets the leg at 62% of the board's height and is drawn first, so that the leg
      // covers the joint.
      strokeLine(g, R.toScreen(prop.x, 0, prop.z), up(0.62 * y1), STEEL, wide);
      strokeLine(g, up(0), up(0.92 * y1), STEEL, wide);
      const lit = [up(0), up(0.92 * y1)].map(({ x, y }) => ({ x: x - 0.06 * R.ppm, y })) as [Point, Point];
      strokeLine(g, ...lit, 'rgba(190,196,204,0.35)', Math.max(1, 0.05 * R.ppm));
      // The rear block comes first, so the front one overlaps it.
      for (const { x, z } of [prop, foot]) paintBallast(g, R.toScreen(x, 0, z), R.ppm);
    }
  }
}

function paintBallast(g: Context, { x, y }: Point, ppm: number): void {
  const half = BLOCK.half * ppm;
  const high = BLOCK.high * ISO_H * ppm;
  g.fillStyle = '#8D8B85';
  g.fillRect(x - half, y - high, 2 * half, high);
  oval(g, x, y - high, half, 0.6 * half * ISO_Y, '#A9A79F');
}

/** Light on their upper edges. */
export function topoPlacas(scene: BoardScene, g: Context): void {
  const { R } = scene;
  for (const { a, b, y1 } of shown(scene)) {
    const edge = [a, b].map(({ x, z }) => {
      const at = R.toScreen(x, y1, z);
      // Lifted by 0.12 metres in screen pixels, which puts the line just above the edge.
      return { x: at.x, y: at.y - 0.12 * R.ppm };
    }) as [Point, Point];
    strokeLine(g, ...edge, 'rgba(230,234,240,0.45)', Math.max(1, 0.06 * R.ppm));
  }
}
