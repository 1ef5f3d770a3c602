// One square of the ground as a picture, painted at once or layer by layer.

import { discard, imutavel, surface, type Picture } from '../../../baked.ts';
import { HORIZON, ISO_Y } from '../../../projection.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, withView, type Context } from '../../../view.ts';
import { drawCityGround } from './city-ground.ts';
import type { GroundView } from './ground-view.ts';
import { drawRoad } from './road.ts';
import type { Framing } from './shown.ts';
import { drawTyres } from './tyre-wall.ts';

/** Side of a tile in pixels at its own scale, and the margin painted around it. */
export const CHAO_TP = 512;
export const CHAO_PAD = 2;
const CANVAS = CHAO_TP + 2 * CHAO_PAD;
/** From the lowest to the highest. */
const LAYERS = [drawCityGround, drawRoad, drawTyres];

export interface TileScale {
  /** Pixels per metre of the tiles, and metres along their side. */
  s: number;
  T: number;
  /** Swallows the glow of what is painted into tiles. */
  sink: Context;
}

export function paintLayers(view: GroundView, g: Context): void {
  for (const paint of LAYERS) paint(view, g);
}

/** Surfaces that nothing is painted on any more: fresh memory costs more than a tile. */
const spare: Context[] = [];

function emptySurface(): Context {
  const used = spare.pop();
  // What is painted on a lost surface stays empty. Not every browser can tell.
  if (used && !used.isContextLost?.()) return used;
  return surface(CANVAS, CANVAS).getContext('2d', { alpha: false, willReadFrequently: drawsInSoftware() })!;
}

/** A tile under way: a whole one would hold up a frame. */
export class TileWork {
  private readonly g = emptySurface();
  private done = 0;

  constructor(
    private readonly scale: TileScale,
    readonly i: number,
    readonly j: number,
  ) {}

  /** Paints the next layer; true when it was the last. */
  step(view: GroundView & Framing): boolean {
    this.paint(view, this.done + 1);
    // Reading makes the browser paint now what it has only noted down.
    if (drawsInSoftware()) this.g.getImageData(0, 0, 1, 1);
    return this.done === LAYERS.length;
  }

  finish(view: GroundView & Framing): Picture {
    this.paint(view, LAYERS.length);
    const { canvas } = this.g;
    if (drawsInSoftware()) return canvas;
    // Graphics cards copy immutable pictures fastest.
    spare.push(this.g);
    return imutavel(CANVAS, CANVAS, (g) => g.drawImage(canvas, 0, 0));
  }

  /** Paints on up to a layer. */
  private paint(view: GroundView & Framing, upTo: number): void {
    const { g, i, j } = this;
    const { s, T, sink } = this.scale;
    // The ground point that lies where a frame of this size has its camera.
    const across = i * T + CHAO_TP / (2 * s);
    const down = (j * T - CHAO_PAD / s + (HORIZON * CANVAS) / s) / ISO_Y;
    const lent: Partial<GroundView & Framing> = {
      W: CANVAS,
      H: CANVAS,
      ppm: s,
      camH: 0,
      cam: { x: (down - across) / 2, z: (down + across) / 2, shake: 0 },
      _jx: 0,
      _jy: 0,
      gg: sink,
      ggG: sink,
      _assando: true,
    };
    if (this.done === 0) {
      g.fillStyle = view.pal?.ground ?? '#000';
      g.fillRect(0, 0, CANVAS, CANVAS);
    }
    withView(view, lent, () =>
      withState(g, () => {
        for (; this.done < upTo; this.done++) LAYERS[this.done]!(view, g);
      }),
    );
  }
}

export function giveUp(tile: Picture): void {
  // With a graphics card a tile is a copy, and the surface it was painted on is back already.
  if (drawsInSoftware()) spare.push((tile as HTMLCanvasElement).getContext('2d')!);
  else discard(tile);
}
