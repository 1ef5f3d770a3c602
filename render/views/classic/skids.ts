// Rubber on the road.

import type { SkidStore } from '../../effects/skids.ts';
import { withState, type Context, type GroundPoint, type Point, type View } from '../../view.ts';

/** Alpha levels of the marks: each is one stroke. */
const SKID_NIV = 16;
const DARKEST = 0.55;

export function drawSkids(view: View & SkidStore, g: Context): void {
  const levels: Path2D[] = [];
  for (const tyres of view.carState.values()) for (const tyre of tyres) addTrail(view, tyre, levels);
  withState(g, () => {
    // Flat ends: round ones would overlap into a string of beads.
    g.lineCap = 'butt';
    g.lineJoin = 'bevel';
    g.lineWidth = Math.max(1.5, 0.55 * view.ppm);
    levels.forEach((path, level) => {
      g.strokeStyle = `rgba(10,8,14,${((level * DARKEST) / SKID_NIV).toFixed(3)})`;
      g.stroke(path);
    });
  });
}

/** Adds a tyre's marks to the paths of their levels. Those that follow each other are one line: it costs less than its pieces. */
function addTrail(view: View & SkidStore, tyre: GroundPoint, levels: Path2D[]): void {
  const margin = 4 * view.ppm;
  let path: Path2D | undefined;
  let end: Point | undefined;
  for (const mark of view.skids) {
    if (mark.tyre !== tyre) continue;
    const from = view.toScreen(mark.x1, 0.012, mark.z1);
    if (!view.onScreen(from, margin)) continue;
    const level = Math.min(SKID_NIV, Math.round((mark.life / mark.max) * (0.4 + 0.6 * mark.heat) * SKID_NIV));
    if (level < 1) continue;
    const before = path;
    path = levels[level] ??= new Path2D();
    if (path !== before || from.x !== end?.x || from.y !== end.y) path.moveTo(from.x, from.y);
    end = view.toScreen(mark.x2, 0.012, mark.z2);
    path.lineTo(end.x, end.y);
  }
}
