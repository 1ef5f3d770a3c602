// Rain as three tiles that fall over the picture, and fog. Without a graphics card it rains as in `weather/rain.ts`.

import { baked, type Picture } from '../../render/baked.ts';
import { lightOf, stamp } from '../../render/effects/light.ts';
import { drawsInSoftware } from '../../render/software.ts';
import type { Context } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import { slant, type Splash } from '../weather/rain.ts';
import type { Air } from '../weather/weather.ts';
import { hash2 } from './dice.ts';

/** From the far layer to the near one: pixels of its tile at 1080 lines, and screen heights a second. */
const LAYERS = [{ side: 512, fall: 0.9 }, { side: 640, fall: 1.6 }, { side: 896, fall: 2.8 }] as const;
const LINES = 1080;

interface Falling {
  x: number;
  y: number;
}

/** What the rain of a race remembers: how far each layer has fallen, and for what its tiles were painted. */
export interface RainState {
  layers: Falling[];
  made: { rain: number; lean: number; fine: boolean; lines: number } | null;
}

type WetScene = Surface & Air & { respingos: Splash[] };

export function choverAmb(scene: WetScene, g: Context, state: RainState, density: number, dt: number): void {
  const { R, clima } = scene;
  const fine = R.quality > 0;
  const lean = slant(scene);
  const { made } = state;
  const changed = !made || Math.abs(made.rain - clima.chuva) > 0.08 || Math.abs(made.lean - lean) > 0.03;
  if (changed || made.fine !== fine || made.lines !== R.H) state.made = { rain: clima.chuva, lean, fine, lines: R.H };
  const step = Math.max(0, dt);
  LAYERS.forEach(({ fall }, c) => {
    const tile = rainTile(c, state.made!, density);
    const T = tile.width;
    const at = (state.layers[c] ??= { x: 0, y: 0 });
    at.y = (at.y + R.H * fall * step) % T;
    at.x = (((at.x + R.H * fall * step * lean * (0.6 + 0.3 * c)) % T) + T) % T;
    const pattern = g.createPattern(tile, 'repeat');
    if (!pattern) return;
    // By whole pixels: a copy, where anything else is a drawing of its own.
    const [x, y] = [Math.round(at.x), Math.round(at.y)];
    g.save();
    g.translate(x, y);
    g.fillStyle = pattern;
    g.fillRect(-x, -y, R.W, R.H);
    g.restore();
  });
  drawSplashes(scene, g, fine, step);
}

function drawSplashes({ R, clima, respingos }: WetScene, g: Context, fine: boolean, dt: number): void {
  const fresh = clima.chuva * (fine ? 30 : 8) * dt * 10;
  for (let i = 0; i < fresh && respingos.length < (fine ? 56 : 20); i++) {
    respingos.push({ x: Math.random() * R.W, y: (0.1 + 0.9 * Math.random()) * R.H, t: 0 });
  }
  let alive = 0;
  for (const splash of respingos) {
    splash.t += 3.5 * dt;
    if (splash.t >= 1) continue;
    respingos[alive++] = splash;
    const r = Math.max(0.5, ((2 + 7 * splash.t) * R.H) / LINES);
    stamp(g, splashRing(), splash.x - 1.15 * r, splash.y - 0.55 * r, 2.3 * r, 1.1 * r, 0.36 * (1 - 0.6 * splash.t));
  }
  respingos.length = alive;
}

/** Where a drop has burst. */
export function splashRing(): Picture {
  return baked('rain ring', 64, 32, (g) => {
    g.strokeStyle = 'rgba(210,225,240,0.9)';
    g.lineWidth = 2.2;
    g.beginPath();
    g.ellipse(32, 16, 28, 12.5, 0, 0, 2 * Math.PI);
    g.stroke();
  });
}

type Tile = NonNullable<RainState['made']>;

/** Streaks of a tile: how many, as a share of 1080 lines how long, and how wide and opaque. */
export function streaksOf(c: number, { rain, fine }: Pick<Tile, 'rain' | 'fine'>, density: number): { count: number; long: number; wide: number; alpha: number } {
  const base = (fine ? 200 : 80) * rain + 30;
  const [onScreen, long, wide, alpha] = [
    [1.1 * base * density + 20, 0.012, 1, 0.1 + 0.06 * rain],
    [0.55 * base, 0.032, 1.2, 0.16 + 0.12 * rain],
    [(0.07 * base + 3) * (density >= 0.6 ? 1 : 0.4), 0.11, 2.4, 0.1 + 0.06 * rain],
  ][c] as [number, number, number, number];
  const count = Math.max(2, Math.round((onScreen * LAYERS[c]!.side ** 2) / (1920 * LINES)));
  return { count, long, wide, alpha };
}

/** It repeats without a seam: every streak is there nine times. */
function rainTile(c: number, made: Tile, density: number): Picture {
  const T = LAYERS[c]!.side;
  const k = made.lines / LINES;
  const pixels = Math.round(T * k);
  return baked(`rain tile ${c}`, pixels, pixels, (g) => {
    g.scale(pixels / T, pixels / T);
    const { count, long, wide, alpha } = streaksOf(c, made, density);
    g.strokeStyle = `rgba(205,218,232,${alpha.toFixed(3)})`;
    g.lineWidth = wide;
    g.lineCap = 'round';
    g.beginPath();
    for (let j = 0; j < count; j++) {
      const x = hash2(3.7 * j + c, 1.3) * T;
      const y = hash2(1.9 * j, 5.1 * c + 2) * T;
      const L = LINES * long * (0.6 + 0.8 * hash2(j, c + 9));
      for (const dx of [-T, 0, T]) {
        for (const dy of [-T, 0, T]) {
          g.moveTo(x + dx, y + dy);
          g.lineTo(x + dx - made.lean * L, y + dy - L);
        }
      }
    }
    g.stroke();
  }, made);
}

/** Opacity below which nobody sees fog. */
const THIN = 0.03;

/** A veil over the far ground, and patches that drift. */
export function nevoa({ R, clima, t }: Surface & Air, g: Context): void {
  const a = 0.05 * clima.nuvens + 0.12 * clima.chuva;
  // Without a graphics card half a frame of haze costs more than all cats.
  if (a < THIN || drawsInSoftware()) return;
  const veil = baked('fog veil', 4, 128, (to) => {
    const fill = to.createLinearGradient(0, 0, 0, 128);
    fill.addColorStop(0, 'rgb(170,182,196)');
    fill.addColorStop(1, 'rgba(170,182,196,0)');
    to.fillStyle = fill;
    to.fillRect(0, 0, 4, 128);
  });
  // So soft that nobody sees its pixels, and a third of the cost.
  g.imageSmoothingEnabled = false;
  stamp(g, veil, 0, 0, R.W, 0.55 * R.H, Math.min(1, a));
  if (R.quality === 0) return;
  const patch = lightOf('fog', [[0, 'rgb(190,200,212)'], [1, 'rgba(190,200,212,0)']]);
  const r = 0.35 * R.W;
  for (let i = 0; i < 3; i++) {
    const drift = t * (0.012 + 0.006 * i) + 0.37 * i;
    const x = ((drift % 1.4) - 0.2) * R.W;
    stamp(g, patch, x - r, (0.2 + 0.27 * i) * R.H - r, 2 * r, 2 * r, Math.min(1, 0.55 * a));
  }
}
