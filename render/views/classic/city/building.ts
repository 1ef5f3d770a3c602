// A house of the city: a box with one lit side, or the painting that stands in its place.

import { Rng } from '../../../../maths/numbers.ts';
import { rgba, shade } from '../../../colors.ts';
import { disc, gradQuad, lerpP, neonLine, poly } from '../../../shapes.ts';
import { withState, type Context, type Point, type View } from '../../../view.ts';
import type { CityBuilding } from './plan.ts';
import { drawProp, propFor } from './props.ts';

const STOREY = 3.2;
const COLUMNS = 4;
const DARK_WINDOWS = 0.55;
/** Buildings taller than this carry a warning light. */
const TALL = 34;
const FADED = 0.2;

export function drawPlot(view: View, g: Context, b: CityBuilding): void {
  const painting = propFor(b);
  if (painting) drawProp(view, g, b, painting);
  else drawBuilding(view, g, b);
}

/** Whether a building stands before the player's car. */
function coversHero(view: View, b: CityBuilding): boolean {
  const hero = view.heroScreen;
  if (!hero) return false;
  const base = view.toScreen(b.x, 0, b.z);
  const top = view.toScreen(b.x, b.h, b.z);
  const half = (b.w + b.d) * view.ppm * 0.5 + view.ppm;
  return Math.abs(base.x - hero.x) < half && top.y - view.ppm < hero.y && hero.y < base.y + view.ppm;
}

function drawBuilding(view: View, g: Context, b: CityBuilding): void {
  if (b.depth <= view.heroDepth || !coversHero(view, b)) {
    paintBox(view, g, b);
    return;
  }
  withState(g, () =>
    withState(view.gg, () => {
      g.globalAlpha = FADED;
      view.gg.globalAlpha = FADED;
      paintBox(view, g, b);
    }),
  );
}

function paintBox(view: View, g: Context, b: CityBuilding): void {
  const { pal, ppm } = view;
  if (!pal) return;
  const corner = (x: number, z: number, y: number): Point => view.toScreen(b.x + (x * b.w) / 2, y, b.z + (z * b.d) / 2);
  const left = [corner(1, -1, 0), corner(1, -1, b.h)] as const;
  const near = [corner(1, 1, 0), corner(1, 1, b.h)] as const;
  const right = [corner(-1, 1, 0), corner(-1, 1, b.h)] as const;
  const farRoof = corner(-1, -1, b.h);
  if (right[0].x < 0 || left[0].x > view.W || near[0].y < 0 || farRoof.y > view.H) return;

  const wall = b.lit ? pal.buildingLit : pal.building;
  gradQuad(g, near[0], right[0], right[1], near[1], shade(wall, 0.72), shade(wall, 1.05));
  gradQuad(g, left[0], near[0], near[1], left[1], shade(wall, 1), shade(wall, 1.5));
  g.fillStyle = shade(wall, 1.85);
  poly(g, [farRoof, left[1], near[1], right[1]]);
  paintWindows(g, b, left, near, [rgba(pal.neon, 0.85), rgba(pal.neon2, 0.85)], ppm);

  const neon = b.hue < 0.5 ? pal.neon : pal.neon2;
  if (b.near) {
    neonLine(view, g, left[1], near[1], neon, 0.1 * ppm);
  } else if (b.lit) {
    neonLine(view, g, left[1], near[1], neon, 0.14 * ppm);
    neonLine(view, g, near[1], right[1], neon, 0.14 * ppm);
  }
  if (b.sign) {
    const color = b.hue < 0.5 ? '#FF2BD1' : '#28E9FF';
    neonLine(view, g, lerpP(near[0], near[1], 0.3), lerpP(near[0], near[1], 0.92), color, 0.2 * ppm);
  }
  if (b.h > TALL) {
    const on = (1.4 * view.time + 3 * b.hue) % 1 < 0.5;
    disc(g, farRoof.x, farRoof.y - 0.4 * ppm, Math.max(1.5, 0.12 * ppm), on ? '#FF3B4E' : 'rgba(255,59,78,0.2)');
  }
}

/** The same windows are lit in every frame. */
function paintWindows(
  g: Context,
  b: CityBuilding,
  left: readonly [Point, Point],
  near: readonly [Point, Point],
  colors: readonly [string, string],
  ppm: number,
): void {
  const rng = new Rng(b.seed);
  const rows = Math.max(1, Math.floor(b.h / STOREY));
  const w = Math.max(1.5, 0.16 * ppm);
  const h = Math.max(2, 0.3 * ppm);
  for (let row = 0; row < rows; row++) {
    const up = (row + 0.42) / rows;
    const from = lerpP(left[0], left[1], up);
    const to = lerpP(near[0], near[1], up);
    for (let column = 0; column < COLUMNS; column++) {
      if (rng.next() > DARK_WINDOWS) continue;
      g.fillStyle = colors[rng.next() < 0.5 ? 0 : 1];
      const at = lerpP(from, to, (column + 0.5) / COLUMNS);
      g.fillRect(at.x - w / 2, at.y - h / 2, w, h);
    }
  }
}
