// The painted icon of the ammunition: a rocket that flies up and to the right.

import { withState, type Context } from '../view.ts';
import { along, fillStroke, glow, GOLD, INK, noGlow, outline, STEEL } from './icon-tools.ts';

/** Half the rocket's length, and the radius of its body. */
const L = 0.36;
const R = 0.085;
const LINE = 0.018;

/**
 * Draws the rocket lying along the x axis around its middle, with the nose at +x; the turn by an
 * eighth of a circle then points it up and to the right. Scaled by 0.86, the flame's tip at -0.717
 * lands near (0.06, 0.94), still inside the square.
 */
export function pintarMissil(g: Context, size: number): void {
  withState(g, () => {
    g.translate(0.5, 0.5);
    g.rotate(-Math.PI / 4);
    g.scale(0.86, 0.86);
    g.lineJoin = 'round';
    flame(g, size);
    fin(g, -1);
    fin(g, 1);
    g.beginPath();
    // Painted before the body, which covers its front part; a quarter of R stays visible as the
    // nozzle.
    g.rect(-L - 0.25 * R, -0.82 * R, 0.4 * R, 1.64 * R);
    fillStroke(g, along(g, [0, -0.82 * R], [0, 0.82 * R], ['#6B5320', '#E8B13A', '#5A3A06']), INK, LINE);
    g.beginPath();
    g.rect(-L, -R, 1.55 * L, 2 * R);
    // The gradient runs across the body, not along it, which makes the flat rectangle look round.
    fillStroke(g, along(g, [0, -R], [0, R], STEEL), INK, LINE);
    nose(g);
    ring(g, -0.62 * L, 0.96 * R);
    ring(g, 0.3 * L, 0.78 * R);
    stripe(g, size);
    shine(g);
  });
}

function flame(g: Context, size: number): void {
  const tail = -L - 0.2 * R;
  // `base` and `belly` count in body radii, `bend` and `tip` in units of the drawing.
  const tongue = (base: number, bend: number, belly: number, tip: number): void => {
    // Starts two units of 1 / size further in, about 0.008 at 256, so that no gap opens between
    // flame and nozzle, which is painted over it later.
    const inside = tail + 2 / size;
    g.beginPath();
    g.moveTo(inside, -base * R);
    g.quadraticCurveTo(tail - bend, -belly * R, tail - tip, 0);
    g.quadraticCurveTo(tail - bend, belly * R, inside, base * R);
    g.closePath();
  };
  // Fades out over 0.32 while the outer tongue is 0.34 long, so its point is already invisible and
  // shows no hard end.
  const heat = g.createLinearGradient(tail, 0, tail - 0.32, 0);
  heat.addColorStop(0, 'rgba(220,250,255,0.98)');
  heat.addColorStop(0.25, 'rgba(60,200,255,0.9)');
  heat.addColorStop(0.7, 'rgba(40,90,255,0.45)');
  heat.addColorStop(1, 'rgba(40,60,255,0)');
  tongue(0.95, 0.16, 1.25, 0.34);
  g.fillStyle = heat;
  g.fill();
  tongue(0.45, 0.08, 0.5, 0.15);
  g.fillStyle = 'rgba(255,255,255,0.95)';
  g.fill();
}

function fin(g: Context, side: number): void {
  // The inner edge lies at 0.9 R, inside the body that is painted afterwards, so no seam shows
  // where they meet.
  outline(g, [
    [-0.55 * L, 0.9 * R * side], [-0.98 * L, 2.35 * R * side], [-1.05 * L, 2.35 * R * side], [-1.02 * L, 0.9 * R * side],
  ]);
  fillStroke(g, along(g, [0, R * side], [0, 2.4 * R * side], ['#1A1C24', '#5D6475', '#2A2E3A']), INK, LINE);
  outline(g, [[-0.58 * L, R * side], [-0.97 * L, 2.25 * R * side]], false);
  g.strokeStyle = 'rgba(255,212,90,0.95)';
  g.lineWidth = 0.01;
  g.stroke();
}

function nose(g: Context): void {
  g.beginPath();
  // Begins at 0.55 L, exactly where the body ends: -L + 1.55 L.
  g.moveTo(0.55 * L, -R);
  g.quadraticCurveTo(0.95 * L, -0.9 * R, 1.12 * L, 0);
  g.quadraticCurveTo(0.95 * L, 0.9 * R, 0.55 * L, R);
  g.closePath();
  fillStroke(g, along(g, [0, -R], [0, R], GOLD), INK, LINE);
}

function ring(g: Context, x: number, width: number): void {
  g.beginPath();
  // Stands out 0.04 R beyond the body on both sides, so it reads as a band around it.
  g.rect(x, -1.04 * R, width, 2.08 * R);
  fillStroke(g, along(g, [0, -R], [0, R], GOLD), INK, LINE);
}

function stripe(g: Context, size: number): void {
  glow(g, 'rgba(255,163,26,0.95)', 0.05, size);
  // Stays set after this method, so the strokes of `shine` get round ends as well.
  g.lineCap = 'round';
  outline(g, [[-0.35 * L, 0.38 * R], [0.18 * L, 0.38 * R]], false);
  g.strokeStyle = '#FFB43A';
  g.lineWidth = 0.016;
  g.stroke();
  noGlow(g);
}

function shine(g: Context): void {
  g.lineWidth = 0.012;
  outline(g, [[-0.9 * L, -0.55 * R], [0.5 * L, -0.55 * R]], false);
  g.strokeStyle = 'rgba(255,255,255,0.75)';
  g.stroke();
  g.beginPath();
  g.moveTo(0.62 * L, -0.5 * R);
  g.quadraticCurveTo(0.9 * L, -0.42 * R, 1.02 * L, -0.12 * R);
  g.strokeStyle = 'rgba(255,255,255,0.9)';
  g.stroke();
}
