// A board on two posts beside the road.

import { rgba } from '../../../colors.ts';
import { roundRect, strokeLine } from '../../../shapes.ts';
import { withState, type Context, type View } from '../../../view.ts';
import type { CityBillboard } from './plan.ts';

/** Metres to the lower edge. */
const HEIGHT = 14;
const FADED = 0.3;

export function drawBillboard(view: View, g: Context, board: CityBillboard): void {
  const { ppm, heroScreen } = view;
  const foot = view.toScreen(board.x, 0, board.z);
  const top = view.toScreen(board.x, HEIGHT, board.z);
  const covers = board.depth > view.heroDepth && heroScreen !== null && Math.abs(heroScreen.x - foot.x) < 5 * ppm;
  withState(g, () => {
    if (covers) g.globalAlpha = FADED;
    for (const x of [-0.7 * ppm, 0.7 * ppm]) {
      strokeLine(g, { x: foot.x + x, y: foot.y }, { x: top.x + x, y: top.y }, '#0E0E15', 0.22 * ppm);
    }
    const size = Math.max(9, 0.6 * ppm);
    g.font = `700 ${Math.round(size)}px "Chakra Petch", monospace`;
    const w = g.measureText(board.text).width + 1.4 * ppm;
    const h = 2 * size;
    const panel = [top.x - w / 2, top.y - h, w, h, 0.2 * ppm] as const;
    roundRect(g, ...panel);
    g.fillStyle = 'rgba(6,5,12,0.92)';
    g.fill();
    g.fillStyle = rgba(board.color, 0.12);
    g.fill();
    g.strokeStyle = rgba(board.color, 0.95);
    g.lineWidth = Math.max(1.5, 0.1 * ppm);
    g.stroke();
    g.fillStyle = board.color;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(board.text, top.x, top.y - h / 2);

    roundRect(view.gg, ...panel);
    view.gg.strokeStyle = rgba(board.color, covers ? 0.18 : 0.6);
    view.gg.lineWidth = Math.max(2, 0.3 * ppm);
    view.gg.stroke();
  });
}
