// Which parts of a frame a glow buffer lights: adding the others would change nothing.

import type { Context } from './view.ts';

/** Left, top, width and height in frame pixels. */
export type Part = [x: number, y: number, w: number, h: number];

const COLUMNS = 24;
const ROWS = 14;
/** Pixels by which light spreads when it is enlarged. */
const SPREAD = 24;

/** Tells of every call of some of a context's operations. */
export function watchCalls(g: Context, names: readonly string[], note: (args: number[]) => void): void {
  for (const name of names) {
    const call = g[name as 'fill'] as (...args: unknown[]) => void;
    const value = (...args: unknown[]): void => {
      note(args as number[]);
      call.apply(g, args);
    };
    Object.defineProperty(g, name, { value, configurable: true });
  }
}

export class LitArea {
  /** A bit for each column. */
  private readonly rows = new Int32Array(ROWS);
  private cellW = 1;
  private cellH = 1;
  /** Reach of the path under way. */
  private left = 0;
  private top = 0;
  private right = 0;
  private bottom = 0;

  /** Watches all that is painted with `g`, which takes frame pixels and no ready-made paths. */
  constructor(g: Context) {
    const watch = watchCalls.bind(null, g);
    watch(['beginPath'], () => {
      this.left = this.top = Infinity;
      this.right = this.bottom = -Infinity;
    });
    watch(['moveTo', 'lineTo', 'quadraticCurveTo', 'bezierCurveTo'], (points) => {
      for (let i = 0; i < points.length; i += 2) this.reach(points[i]!, points[i + 1]!, 0);
    });
    watch(['arc'], ([x, y, r]) => this.reach(x!, y!, r!));
    watch(['ellipse'], ([x, y, rx, ry]) => this.reach(x!, y!, Math.max(rx!, ry!)));
    watch(['fill'], () => this.light(this.left, this.top, this.right, this.bottom, 0));
    watch(['stroke'], () => this.light(this.left, this.top, this.right, this.bottom, 2 * g.lineWidth));
    watch(['fillRect', 'strokeRect'], ([x, y, w, h]) => this.light(x!, y!, x! + w!, y! + h!, g.lineWidth));
    watch(['drawImage'], (args) => {
      const [x, y, w, h] = args.slice(-4);
      if (args.length < 5) this.lightAll();
      else this.light(x!, y!, x! + w!, y! + h!, 0);
    });
    // Nobody here needs to know how far these reach.
    const shapes = ['rect', 'roundRect', 'arcTo', 'fillText', 'strokeText', 'putImageData'];
    const transforms = ['translate', 'scale', 'rotate', 'transform', 'setTransform'];
    watch([...shapes, ...transforms], () => this.lightAll());
  }

  /** Starts a frame of this size. */
  begin(W: number, H: number): void {
    this.cellW = Math.ceil(W / COLUMNS);
    this.cellH = Math.ceil(H / ROWS);
    this.rows.fill(0);
  }

  private reach(x: number, y: number, r: number): void {
    this.left = Math.min(this.left, x - r);
    this.top = Math.min(this.top, y - r);
    this.right = Math.max(this.right, x + r);
    this.bottom = Math.max(this.bottom, y + r);
  }

  private light(left: number, top: number, right: number, bottom: number, more: number): void {
    const spread = SPREAD + more;
    const from = Math.max(0, Math.floor((left - spread) / this.cellW));
    const to = Math.min(COLUMNS - 1, Math.floor((right + spread) / this.cellW));
    if (from > to) return;
    const bits = (2 << to) - (1 << from);
    const last = Math.min(ROWS - 1, Math.floor((bottom + spread) / this.cellH));
    for (let row = Math.max(0, Math.floor((top - spread) / this.cellH)); row <= last; row++) this.rows[row]! |= bits;
  }

  private lightAll(): void {
    this.rows.fill((1 << COLUMNS) - 1);
  }

  /** The lit cells as few rectangles. */
  parts(): Part[] {
    const { rows, cellW, cellH } = this;
    const parts: Part[] = [];
    for (let row = 0; row < ROWS; row++) {
      for (let from = 0; from < COLUMNS; from++) {
        if (!(rows[row]! & (1 << from))) continue;
        let to = from + 1;
        while (rows[row]! & (1 << to)) to++;
        const [x, y, w] = [from * cellW, row * cellH, (to - from) * cellW];
        const above = parts.find((part) => part[0] === x && part[2] === w && part[1] + part[3] === y);
        if (above) above[3] += cellH;
        else parts.push([x, y, w, cellH]);
        from = to;
      }
    }
    return parts;
  }
}
