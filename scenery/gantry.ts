// The start gantry: two posts, and between them a wall of lamps that follows the countdown.

import { rgba } from '../render/colors.ts';
import { lightOf, stamp } from '../render/effects/light.ts';
import { lerpP, poly } from '../render/shapes.ts';
import { withState, type Context, type GroundPoint, type Point } from '../render/view.ts';
import type { Race } from '../sim/race.ts';
import { addPoli, SOMBRA } from './plane.ts';
import type { Cenario } from './scenery.ts';

/** The feet of its posts: right and left of the road. */
export interface StartGantry {
  a: GroundPoint;
  b: GroundPoint;
}

/** Metres. */
const POST = { beside: 2.2, top: 7.6, w: 0.44 };
const PANEL = { bottom: 7.4, top: 12.6 };
const LEDS = { columns: 16, rows: 5 };

const PALETTES = {
  red: { lit: '#FF2B2B', core: '#FF9A9A', dark: '#4A0F12' },
  amber: { lit: '#FFC21A', core: '#FFF0A8', dark: '#4A3708' },
  green: { lit: '#2BFF6A', core: '#B8FFD0', dark: '#07301A' },
} as const;

/** Seconds of countdown left below which each red bar is lit, and below which all are amber. */
const RED = [3.0, 2.7, 2.4] as const;
const AMBER = 1.4;
/** Seconds of green after the start. */
const GREEN = 2.5;

export function placeGantry({ tr, pista0 }: Cenario): StartGantry {
  const post = (side: -1 | 1): GroundPoint => {
    const { x, z } = tr.pointAt(tr.gridS, side * (pista0.asfalto + POST.beside));
    return { x, z };
  };
  return { a: post(-1), b: post(1) };
}

/** The panel's shadow on the road. */
export function paintGantryShadow({ R, portico, clima }: Cenario, g: Context): void {
  if (!portico || clima.sombra <= 0) return;
  const { a, b } = portico;
  const under = ({ x, z }: GroundPoint, height: number): GroundPoint => ({ x: x + SOMBRA.x * height, z: z + SOMBRA.z * height });
  g.fillStyle = `rgba(10,12,18,${clima.sombra})`;
  g.beginPath();
  addPoli(R, g, [under(a, PANEL.bottom), under(b, PANEL.bottom), under(b, PANEL.top), under(a, PANEL.top)]);
  g.fill();
}

export function desenhaPoste({ R }: Cenario, g: Context, { x, z }: GroundPoint): void {
  const foot = R.toScreen(x, 0, z);
  const top = R.toScreen(x, POST.top, z);
  const w = POST.w * R.ppm;
  g.fillStyle = '#2A2D33';
  g.fillRect(foot.x - w / 2, top.y, w, foot.y - top.y);
}

function lamps(race: Race | null): { color: keyof typeof PALETTES; lit: readonly boolean[] } {
  if (race?.state === 'countdown') {
    if (race.countdown < AMBER) return { color: 'amber', lit: [true, true, true] };
    return { color: 'red', lit: RED.map((left) => race.countdown < left) };
  }
  if (race?.state === 'racing' && race.time < GREEN) return { color: 'green', lit: [true, true, true] };
  return { color: 'red', lit: [false, false, false] };
}

export function desenhaPortico({ R, portico }: Cenario, g: Context, race: Race | null): void {
  if (!portico) return;
  const { a, b } = portico;
  const at = (p: GroundPoint, y: number): Point => R.toScreen(p.x, y, p.z);
  const bottom = [at(a, PANEL.bottom), at(b, PANEL.bottom)] as const;
  const beyond = (test: (p: Point) => boolean): boolean => bottom.every(test);
  if (beyond((p) => p.x < -80) || beyond((p) => p.x > R.W + 80)) return;
  if (beyond((p) => p.y < -140) || beyond((p) => p.y > R.H + 60)) return;
  const top = [at(a, PANEL.top), at(b, PANEL.top)] as const;

  g.fillStyle = '#06070B';
  poly(g, [bottom[0], bottom[1], top[1], top[0]]);
  g.strokeStyle = '#1B1E26';
  g.lineWidth = Math.max(2, 0.22 * R.ppm);
  g.lineJoin = 'round';
  g.stroke();

  /** t from the right post to the left one, v from the lower edge to the upper. */
  const onPanel = (t: number, v: number): Point => lerpP(lerpP(...bottom, t), lerpP(...top, t), v);
  const { color, lit } = lamps(race);
  const palette = PALETTES[color];
  const dot = Math.max(1.1, 0.2 * R.ppm);
  const paths = { dark: new Path2D(), lit: new Path2D(), core: new Path2D() };
  const led = (path: Path2D, { x, y }: Point, r: number): void => {
    path.moveTo(x + r, y);
    path.arc(x, y, r, 0, 2 * Math.PI);
  };
  lit.forEach((on, bar) => {
    const from = 0.05 + 0.3 * bar;
    const wide = 0.26;
    if (on && R.quality > 0) {
      const r = 0.19 * Math.hypot(bottom[1].x - bottom[0].x, bottom[1].y - bottom[0].y);
      drawBloom(g, onPanel(from + wide / 2, 0.5), r, palette.lit);
    }
    for (let i = 0; i < LEDS.columns; i++) {
      for (let j = 0; j < LEDS.rows; j++) {
        const p = onPanel(from + (wide * (i + 0.5)) / LEDS.columns, 0.2 + (0.6 * (j + 0.5)) / LEDS.rows);
        led(on ? paths.lit : paths.dark, p, on ? dot : 0.8 * dot);
        if (on) led(paths.core, p, dot / 2);
      }
    }
  });
  for (const part of ['dark', 'lit', 'core'] as const) {
    g.fillStyle = palette[part];
    g.fill(paths[part]);
  }
}

/** The light of a lit bar in the air around it. */
function drawBloom(g: Context, { x, y }: Point, r: number, color: string): void {
  const light = lightOf(`gantry ${color}`, [[0.1, color], [0.3, rgba(color, 0.32)], [0.6, rgba(color, 0.07)], [1, rgba(color, 0)]]);
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    stamp(g, light, x - r, y - r, 2 * r, 2 * r, 0.9);
  });
}
