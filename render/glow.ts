// Glow: things painted a second time at a quarter of the size, blurred by enlarging and added to the frame.

import { surface } from './baked.ts';
import { LitArea, watchCalls, type Part } from './lit-area.ts';
import { withState, type Context } from './view.ts';

/** Size of a glow buffer against the frame. */
const GLOW_SCALE = 0.25;
/** Shares of the wide halo and of the buffer itself in the light that is added. */
const HALO_ALPHA = 0.85;
const CORE_ALPHA = 0.45;

/** A context that knows whether anything was painted since it was last cleared. */
export type GlowContext = Context & { __sujo?: boolean };

const MARKING = ['fill', 'stroke', 'fillRect', 'strokeRect', 'drawImage', 'fillText', 'strokeText', 'putImageData'];

/** Makes a buffer's context note that it was painted on; an untouched buffer is neither cleared nor added. */
function marcaSujo(g: GlowContext): void {
  g.__sujo = true;
  watchCalls(g, MARKING, () => {
    g.__sujo = true;
  });
}

export class GlowLayer {
  readonly g: GlowContext = surface(1, 1).getContext('2d')!;
  /** Half the buffer's size. */
  private readonly halo: Context = surface(1, 1).getContext('2d')!;
  /** Halo and buffer summed, at the buffer's size and at half the frame's. */
  private readonly sum: Context = surface(1, 1).getContext('2d', { alpha: false })!;
  private readonly half: Context = surface(1, 1).getContext('2d', { alpha: false })!;
  private readonly lit: LitArea;

  constructor() {
    marcaSujo(this.g);
    this.lit = new LitArea(this.g);
  }

  resize(W: number, H: number): void {
    const w = Math.max(1, Math.round(W * GLOW_SCALE));
    const h = Math.max(1, Math.round(H * GLOW_SCALE));
    for (const [{ canvas }, scale] of [[this.g, 1], [this.halo, 0.5], [this.sum, 1], [this.half, 2]] as const) {
      canvas.width = Math.max(1, Math.floor(w * scale));
      canvas.height = Math.max(1, Math.floor(h * scale));
    }
  }

  /** Empties the buffer for a new frame; painters then give points in frame pixels. */
  begin(W: number, H: number): void {
    const { g } = this;
    g.setTransform(1, 0, 0, 1, 0, 0);
    if (g.__sujo) g.clearRect(0, 0, g.canvas.width, g.canvas.height);
    g.__sujo = false;
    g.setTransform(GLOW_SCALE, 0, 0, GLOW_SCALE, 0, 0);
    this.lit.begin(W, H);
  }

  compositarBrilho(frame: Context, W: number, H: number): void {
    if (!this.g.__sujo) return;
    enlarge(this.halo, this.g, 'copy', 1);
    // Black adds nothing, and surfaces without transparency are copied faster. Some browsers make none: cleared, they
    // would let the light of the last frames through.
    Object.assign(this.sum, { globalCompositeOperation: 'source-over', globalAlpha: 1 });
    this.sum.fillRect(0, 0, this.sum.canvas.width, this.sum.canvas.height);
    enlarge(this.sum, this.halo, 'lighter', HALO_ALPHA);
    enlarge(this.sum, this.g, 'lighter', CORE_ALPHA);
    const parts = this.lit.parts();
    // One surface after the other: one that is read and then written again is copied whole.
    within(this.half, parts, this.half.canvas.width / W, () => enlarge(this.half, this.sum, 'source-over', 1));
    within(frame, parts, 1, () => {
      frame.globalCompositeOperation = 'lighter';
      // So soft a picture shows no steps at twice its size, and blending a whole frame smoothly is slow.
      frame.imageSmoothingEnabled = false;
      frame.drawImage(this.half.canvas, 0, 0, W, H);
    });
  }
}

/** Draws in some parts of a surface only, `scale` against the frame. */
function within(g: Context, parts: readonly Part[], scale: number, draw: () => void): void {
  for (const [x, y, w, h] of parts) {
    const [left, top] = [Math.floor(x * scale), Math.floor(y * scale)];
    withState(g, () => {
      g.beginPath();
      g.rect(left, top, Math.ceil((x + w) * scale) - left, Math.ceil((y + h) * scale) - top);
      g.clip();
      draw();
    });
  }
}

/** Stretches one surface over the whole of another. */
function enlarge(to: Context, { canvas: from }: Context, how: GlobalCompositeOperation, alpha: number): void {
  to.globalCompositeOperation = how;
  to.globalAlpha = alpha;
  to.drawImage(from, 0, 0, to.canvas.width, to.canvas.height);
}
