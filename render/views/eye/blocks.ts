// Buildings, and grandstands where no scenery brings its own, as plain blocks.

import type { Context } from '../../view.ts';
import { corner, fill, quad, type Foot } from './batch.ts';
import { cam, LONGE, perto, prof } from './camera.ts';
import { fachada } from './facade.ts';
import { Kind, type ViewItem } from './items.ts';
import type { Area } from './world.ts';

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
    list.push({ d: Math.max(nearest, prof(cx, cz) - r) + 0.35 * r, k, pts, paint: (g) => pintaBloco(g, block) });
  }
}

function pintaBloco(g: Context, { k, faces, h, pts }: Block): void {
  const building = k === Kind.building;
  for (const { a, b, luz } of faces) {
    const l = Math.round(34 + 26 * luz);
    quad(g, a, b, 0, h, building ? `hsl(210,5%,${l + 14}%)` : `hsl(228,10%,${l - 6}%)`);
    const long = Math.hypot(b[0] - a[0], b[1] - a[1]) > 3;
    if (building && long && !fachada(g, pts[0]!, a, b, h, luz)) {
      for (let y = 1.1; y + 1.2 < h; y += 3.2) quad(g, a, b, y, y + 1.2, 'rgba(36,56,80,0.75)');
    }
  }
  if (cam.y <= h) return;
  for (const [x, z] of pts) corner(x, h, z);
  fill(g, building ? '#5d616c' : '#757a86');
}
