// Ponds, lakes and harbours.

import { withState, type Context } from '../../render/view.ts';
import { dentro, poli, type ScreenBox, type Surface } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { GroundLists } from './areas.ts';

/**
 * Paints still water in passes over the bodies whose box meets the window. Soft banks come first,
 * for all of them, so that no bank darkens a neighbour's water. The flat fills then cover the
 * inner half of each bank, and last come shallows and glints, clipped to the outline, with a pale
 * shoreline on top. Bank, shallows and shoreline share one path, which leaves out edges that are
 * not shore.
 */
type Water = GroundLists['aguas'][number];

const LEVEL = -0.04;
const GLINTS = 120;
/** How far from the shore earth and shallows reach, in metres, and how many faint layers they take. */
const BANK = { metres: 1.6, layers: 6, color: 'rgba(70,60,36,0.10)' };
const SHALLOWS = { metres: 5, layers: 12, color: 'rgba(146,190,176,0.045)' };

export function paintWater(scene: Surface & Pick<GroundLists, 'aguas'>, g: Context, window: ScreenBox): void {
  const seen = scene.aguas.filter(({ caixa }) => dentro(caixa, window));
  g.lineJoin = 'round';
  g.lineCap = 'round';
  for (const water of seen) paintRim(scene, g, water, BANK);
  for (const water of seen) {
    poli(scene.R, g, water.p, LEVEL);
    g.fillStyle = '#3D6E7E';
    g.fill();
  }
  for (const water of seen) {
    withState(g, () => {
      // The outline is traced again because other paths have replaced it since the fill. The clip
      // must end with this body, or the next one would be cut to it.
      poli(scene.R, g, water.p, LEVEL);
      g.clip();
      paintRim(scene, g, water, SHALLOWS);
      paintGlints(scene, g, water);
    });
    traceShore(scene, g, water);
    g.strokeStyle = 'rgba(220,235,225,0.45)';
    g.lineWidth = Math.max(1, 0.12 * scene.R.ppm);
    g.stroke();
  }
  g.lineJoin = 'miter';
  g.lineCap = 'butt';
}

function traceShore({ R }: Surface, g: Context, { p, shore }: Water): void {
  g.beginPath();
  p.forEach((a, i) => {
    if (!shore[i]) return;
    const b = p[(i + 1) % p.length]!;
    const [from, to] = [R.toScreen(a.x, LEVEL, a.z), R.toScreen(b.x, LEVEL, b.z)];
    // Edge i runs from corner i to the next, the last one back to corner 0. A new subpath starts
    // only after a gap, so neighbouring shore edges are joined.
    if (i === 0 || !shore[i - 1]) g.moveTo(from.x, from.y);
    g.lineTo(to.x, to.y);
  });
}

function paintRim(scene: Surface, g: Context, water: Water, { metres, layers, color }: typeof BANK): void {
  traceShore(scene, g, water);
  g.strokeStyle = color;
  for (let i = 1; i <= layers; i++) {
    // Strokes lie centred on the shore, hence the factor 2. For the bank, the widths grow from
    // 0.53 to 3.2 metres, reaching 0.27 to 1.6 metres to each side; all six overlap at the shore,
    // where the colour is strongest.
    g.lineWidth = (2 * metres * scene.R.ppm * i) / layers;
    g.stroke();
  }
}

function paintGlints({ R }: Surface, g: Context, { p }: Water): void {
  // The seed depends only on the number of corners, so a repaint puts the glints in the same
  // places.
  const rnd = new Rnd(31 * p.length);
  g.fillStyle = 'rgba(160,210,220,0.10)';
  for (let i = 0; i < GLINTS; i++) {
    const a = p[Math.floor(rnd.next() * p.length)]!;
    const b = p[Math.floor(rnd.next() * p.length)]!;
    const t = rnd.next();
    // A point between two corners can lie outside a hollow outline; the caller's clip hides it
    // there.
    const at = R.toScreen(a.x + (b.x - a.x) * t, LEVEL, a.z + (b.z - a.z) * t);
    g.fillRect(at.x, at.y, R.ppm * (0.8 + rnd.next() * 2.2), 1.5);
  }
}
