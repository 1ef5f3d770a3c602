// Buildings, and grandstands where no scenery brings its own, as plain blocks.

import { css, hex, mix, type Triple } from '../../../colors.ts';
import type { Context } from '../../../view.ts';
import { corner, fill, quad, type Foot } from '../batch.ts';
import { cam, LONGE, perto, prof } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { mundo, type Area } from '../world.ts';
import { fachada, FLOOR, frontOf } from './facade.ts';

type BlockKind = typeof Kind.building | typeof Kind.standBlock;

interface Face {
  /** Metres from the camera to its middle. */
  d: number;
  a: Foot;
  b: Foot;
  /** 1 where it runs from east to west, 0 where it runs from north to south. */
  luz: number;
}

interface Block {
  k: BlockKind;
  /** The farthest first. */
  faces: Face[];
  h: number;
  pts: Area['o']['p'];
}

/** What one sees of the photographic fronts from far off: the wall, the glass, and the metres of glass in each floor. */
const FRONTS: readonly { wall: Triple; glass: Triple; high: number }[] = [
  { wall: [214, 194, 156], glass: [92, 108, 120], high: 1.3 },
  { wall: [206, 212, 218], glass: [78, 104, 126], high: 2.5 },
  { wall: [198, 204, 210], glass: [104, 130, 150], high: 2.1 },
];

/** Metres, for blocks without a height. */
const HEIGHT = { [Kind.building]: 11, [Kind.standBlock]: 6 };

export function blocos(list: ViewItem[], blocks: readonly Area[], k: BlockKind): void {
  for (const { o, cx, cz, r, turn } of blocks) {
    if (!perto(cx, cz, LONGE + r, r + 5)) continue;
    const { p: pts, h } = o;
    const faces = pts.flatMap((a, i): Face[] => {
      const b = pts[(i + 1) % pts.length]!;
      const [dx, dz] = [b[0] - a[0], b[1] - a[1]];
      // Faces on the other side are never seen.
      if ((dx * (cam.z - a[1]) - dz * (cam.x - a[0])) * turn > 0) return [];
      const d = Math.hypot((a[0] + b[0]) / 2 - cam.x, (a[1] + b[1]) / 2 - cam.z);
      return [{ d, a, b, luz: Math.abs(dx) / (Math.hypot(dx, dz) || 1) }];
    });
    faces.sort((a, b) => b.d - a.d);
    const nearest = Math.min(...pts.map(([x, z]) => prof(x, z)));
    const block: Block = { k, faces, h: h || HEIGHT[k], pts };
    list.push({ d: Math.max(nearest, prof(cx, cz) - r) + 0.35 * r, k, x: cx, z: cz, pts, paint: (g) => paintBlock(g, block) });
  }
}

function paintBlock(g: Context, { k, faces, h, pts }: Block): void {
  const building = k === Kind.building;
  const { wall, glass, high } = FRONTS[frontOf(pts[0]!)]!;
  const air = hex(mundo.ceu[1]);
  for (const { d, a, b, luz } of faces) {
    // In its own light, and in the air between.
    const seen = ([red, green, blue]: Triple): string => {
      const light = 0.66 + 0.34 * luz;
      return css(mix([red * light, green * light, blue * light], air, Math.min(0.45, Math.max(0, (d - 120) / 900))));
    };
    if (!building) {
      quad(g, a, b, 0, h, `hsl(228,10%,${Math.round(28 + 26 * luz)}%)`);
      continue;
    }
    quad(g, a, b, 0, h, seen(wall));
    if (Math.hypot(b[0] - a[0], b[1] - a[1]) <= 3 || fachada(g, pts[0]!, a, b, h, luz)) continue;
    const windows = seen(glass);
    for (let y = 0.5; y + high < h; y += FLOOR) quad(g, a, b, y, y + high, windows);
  }
  if (cam.y <= h) return;
  for (const [x, z] of pts) corner(x, h, z);
  fill(g, building ? '#5d616c' : '#757a86');
}
