// The world beside the road, as large as in life.

import type { Scenery } from '../../../scenery.ts';
import { withView } from '../../../view.ts';

/** Scale of people, things, trees and birds that the scenery's own layer paints. */
const REAL = { gente: 1.12, props: 0.92, arv: 1.16, aves: 1 };

/** Beside the road everything is as large as in life, and the sun's shadows for the view from above are off. */
export function inRealSize(cena: Scenery | null, draw: () => void): void {
  const shown = (): void => withView(cena?.clima ?? { sombra: 0 }, { sombra: 0 }, draw);
  const sizes = globalThis.ZNK_AMB_VIS;
  if (sizes) withView(sizes, REAL, shown);
  else shown();
}
