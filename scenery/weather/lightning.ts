// Lightning: a flickering flash, a bolt where there is a horizon, and thunder after a while.

import { mayFlash } from '../../render/effects/flashes.ts';
import { withState, type Context, type Point } from '../../render/view.ts';
import { isCalm } from '../../ui/page.ts';
import type { Surface } from '../plane.ts';

export interface Lightning {
  /** Seconds to the next flash, and since the last. */
  prox: number;
  t: number;
  /** Share of the screen's width, and distance from near to far. */
  x: number;
  d: number;
  /** The bolt of this flash, and the width and lowest row that it was made for. */
  cam: { w: number; y: number; p: Bolt } | null;
}

interface Bolt {
  pontos: Point[];
  branches: Point[][];
}

/** Widths in pixels at 1080 rows, from the halo to the core. */
const PASSES = [
  { width: 14, color: '120,140,255', alpha: 0.35 },
  { width: 6, color: '180,195,255', alpha: 0.35 },
  { width: 2.2, color: '255,255,255', alpha: 1 },
];

/** The light that it throws over everything. */
export function trovejar(scene: Pick<Surface, 'R'> & { raio?: Lightning }, g: Context, frameTime: number): void {
  const { W, H } = scene.R;
  const dt = Math.min(0.1, Math.max(0, frameTime));
  const flash = (scene.raio ??= { prox: 2 + 5 * Math.random(), t: 9, x: 0.5, d: 0.5, cam: null });
  flash.prox -= dt;
  flash.t += dt;
  if (flash.prox <= 0 && mayFlash(scene.R.time, 2)) strike(flash);
  if (flash.t > 0.9) return;
  const light = brightness(flash);
  if (light <= 0.01 || isCalm()) return;
  g.fillStyle = `rgba(205,215,255,${Math.min(0.6, light * (0.55 - 0.3 * flash.d)).toFixed(3)})`;
  g.fillRect(0, 0, W, H);
}

/** It flickers once. */
const brightness = ({ t }: Lightning): number => Math.exp(-9 * t) + (t > 0.12 ? 0.7 * Math.exp(-11 * (t - 0.12)) : 0);

/** The bolt, down to the horizon: before it is painted whatever stands there. */
export function paintBolt({ R: { W, H }, raio: flash }: Pick<Surface, 'R'> & { raio?: Lightning }, g: Context, horizon: number): void {
  if (!flash || horizon < 0.08 * H || flash.t > 0.4) return;
  const alpha = Math.min(1, brightness(flash)) * (1 - 0.4 * flash.d);
  if (alpha >= 0.03) drawBolt(g, boltOf(flash, W, Math.min(0.95 * horizon, H)), alpha, Math.max(0.6, H / 1080));
}

function strike(flash: Lightning): void {
  flash.prox = 4 + 10 * Math.random();
  flash.t = 0;
  flash.x = 0.1 + 0.8 * Math.random();
  flash.cam = null;
  const d = (flash.d = Math.random());
  setTimeout(() => globalThis.ZNK_AUDIO?.trovao(d), 250 + 2600 * d);
}

/** Stays the same while a flash lasts, unless the picture changes much. */
function boltOf(flash: Lightning, W: number, y: number): Bolt {
  if (!flash.cam || flash.cam.w !== W || Math.abs(flash.cam.y - y) > 40) {
    flash.cam = { w: W, y, p: caminhoRaio(flash.x * W, -10, y, 0.05 * W, 2) };
  }
  return flash.cam.p;
}

function caminhoRaio(x0: number, y0: number, y1: number, width: number, depth: number): Bolt {
  const pontos = [{ x: x0, y: y0 }];
  const branches: Point[][] = [];
  const step = (y1 - y0) / (9 + Math.floor(5 * Math.random()));
  let x = x0;
  let y = y0;
  while (y < y1) {
    y += step * (0.6 + 0.8 * Math.random());
    x += (Math.random() - 0.5) * width;
    pontos.push({ x, y: Math.min(y, y1) });
    if (depth > 0 && Math.random() < 0.28) {
      const end = y + (y1 - y) * (0.3 + 0.4 * Math.random());
      branches.push(caminhoRaio(x, y, end, 0.8 * width, depth - 1).pontos);
    }
  }
  return { pontos, branches };
}

function drawBolt(g: Context, { pontos, branches }: Bolt, alpha: number, scale: number): void {
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    g.lineJoin = g.lineCap = 'round';
    for (const pass of PASSES) {
      g.strokeStyle = `rgba(${pass.color},${(alpha * pass.alpha).toFixed(3)})`;
      for (const [lines, width] of [[[pontos], pass.width], [branches, pass.width / 2]] as const) {
        g.lineWidth = width * scale;
        g.beginPath();
        for (const line of lines) line.forEach(({ x, y }, i) => (i === 0 ? g.moveTo(x, y) : g.lineTo(x, y)));
        g.stroke();
      }
    }
  });
}
