// The road layer of a ground tile, from the run-off up to the water on it.

import { dressOf } from '../../content/circuits/drawn.ts';
import type { Context, GroundPoint } from '../../render/view.ts';
import { paintGantryShadow, type Gantry } from '../gantry.ts';
import { padrao } from '../ground/pattern.ts';
import { groundTextures } from '../ground/textures.ts';
import { dentro, janela, type Surface } from '../plane.ts';
import { hash } from '../random.ts';
import type { Site } from '../site.ts';
import type { Air } from '../weather/weather.ts';
import type { Road, RoadSegment, Wear } from './analysis.ts';
import { across, ends, fillAll, fillByColor, LIFT, traceAlong, type Segments } from './fill.ts';
import { paintBrakeMarks, paintRubber, paintWear } from './marks.ts';
import { paintKerbsAndLines } from './paint.ts';
import { RUN_OFF } from './run-off.ts';
import { drawStartLine } from './start-line.ts';
import { paintWater } from './water.ts';

/** Metres of road that were laid in one go. */
const LAID = 90;
/** Where two lanes of it meet, as shares of the half-width. */
const JOINTS = [-0.36, 0.34];
const LANES = 7;
/** How much lighter a lane can be than the next. */
const LANE_TONE = 0.07;
/** Warm light on the road, for each share of the sun's shadows. */
const SUNLIGHT = 0.3;

/** Metres from the road's edge, and what lies there. */
const WORN_GRASS = [
  ...[1.6, 1.3, 1.05, 0.8, 0.55].map((metres) => [metres, 'rgba(56,48,28,0.07)'] as const),
  [0.25, 'rgba(26,24,18,0.28)'],
] as const;

type RoadScene = Surface & Site & Road & Wear & Pick<Air, 'clima'> & Gantry & { readonly molhado: boolean };

export function pista(scene: RoadScene, g: Context): void {
  const window = janela(scene);
  const visible = scene.faixas.filter((f) => dentro(f.caixa, window));
  if (visible.length === 0) return;
  if (scene.rua) paintStreet(scene, g, visible);
  else paintRunOff(scene, g, visible);
  paintWornGrass(scene, g, visible);
  paintAsphalt(scene, g, visible);
  paintWear(scene, g, window);
  paintRubber(scene, g, visible);
  paintBrakeMarks(scene, g, window);
  paintKerbsAndLines(scene, g, visible);
  if (scene.molhado) paintWater(scene, g, visible);
  drawStartLine(scene, g);
  paintGantryShadow(scene, g);
}

function paintStreet(scene: RoadScene, g: Context, visible: Segments): void {
  const half = scene.tr.halfWidth - 0.4;
  g.fillStyle = padrao(scene.R, g, groundTextures.asfaltoVelho, 1.2) ?? '#5C5D61';
  fillAll(scene, g, visible.map((f) => across(scene, f, -half, half)), LIFT.under);
}

function paintRunOff(scene: RoadScene, g: Context, visible: Segments): void {
  const { tr, pista0, zOn } = scene;
  const outline = (f: RoadSegment): GroundPoint[] => {
    if (f.runOff) return f.runOff;
    const out = -f.dentro as -1 | 1;
    const from = pista0.asfalto + (zOn[out][f.i] ? pista0.zebra : 0) - RUN_OFF.under;
    return across(scene, f, out * from, out * (tr.halfWidth - RUN_OFF.wall));
  };
  const gravel = visible.filter((f) => f.escape === 'brita');
  const paved = visible.filter((f) => f.escape === 'asfalto').map(outline);
  g.fillStyle = padrao(scene.R, g, groundTextures.asfaltoVelho, 1.2) ?? '#5C5D61';
  const beds = [...paved, ...gravel.flatMap((f) => (f.bed ? [f.bed] : []))];
  fillAll(scene, g, beds, LIFT.under);
  paintSunlight(scene, g, beds);
  g.fillStyle = padrao(scene.R, g, groundTextures.brita) ?? '#B9A27A';
  fillAll(scene, g, gravel.map(outline), LIFT.under);
}

/** Dirt and worn grass beside the road: wide strokes along its edges, whose inner half the road itself will cover. */
function paintWornGrass(scene: RoadScene, g: Context, visible: Segments): void {
  const { R, pista0, zOn } = scene;
  g.beginPath();
  for (const side of [-1, 1] as const) {
    for (const f of visible) traceAlong(scene, g, f, side * (pista0.asfalto + (zOn[side][f.i] ? pista0.zebra : 0)));
  }
  g.lineCap = 'round';
  for (const [metres, color] of WORN_GRASS) {
    g.strokeStyle = color;
    g.lineWidth = 2 * metres * R.ppm;
    g.stroke();
  }
  g.lineCap = 'butt';
}

function paintAsphalt(scene: RoadScene, g: Context, visible: Segments): void {
  const { R, pista0 } = scene;
  const outlines = visible.map((f) => f.asf);
  g.fillStyle = padrao(scene.R, g, groundTextures.asfalto) ?? '#45464B';
  fillAll(scene, g, outlines, 0);
  g.fillStyle = dressOf(scene.def.cena).road;
  fillAll(scene, g, outlines, LIFT.tone);

  const toned = visible.flatMap((f) => {
    const t = hash(Math.floor(f.d0 / LAID)) - 0.5;
    if (Math.abs(t) < 0.12) return [];
    return [[t > 0 ? `rgba(255,255,255,${(0.07 * t).toFixed(3)})` : `rgba(0,0,0,${(-0.1 * t).toFixed(3)})`, f.asf] as const];
  });
  fillByColor(scene, g, toned, LIFT.tone);

  fillByColor(scene, g, visible.flatMap((f) => lanes(scene, f)), LIFT.tone);
  g.strokeStyle = 'rgba(16,16,20,0.30)';
  g.lineWidth = Math.max(1, 0.045 * R.ppm);
  g.beginPath();
  for (const share of JOINTS) for (const f of visible) traceAlong(scene, g, f, share * pista0.asfalto);
  g.stroke();

  paintSunlight(scene, g, outlines);
  paintDust(scene, g, visible);
}

/** The road was laid in lanes, and no two took the same colour: they show which way it bends. */
function lanes(scene: RoadScene, f: RoadSegment): (readonly [string, GroundPoint[]])[] {
  const { asfalto } = scene.pista0;
  const laid = Math.floor(f.d0 / LAID);
  const wide = (2 * asfalto) / LANES;
  return Array.from({ length: LANES }, (_, k) => {
    const tone = Math.round(8 * (hash(97 * laid + k) - 0.5)) / 8;
    const u = -asfalto + k * wide;
    const [a, b] = ends(scene, f, u);
    const [d, c] = ends(scene, f, u + wide);
    return [tone > 0 ? `rgba(255,255,255,${LANE_TONE * tone})` : `rgba(0,0,0,${-2 * LANE_TONE * tone})`, [a, b, c, d]] as const;
  });
}

/** What the cars throw out of the racing line gathers along the edges. */
function paintDust(scene: RoadScene, g: Context, visible: Segments): void {
  const { R, pista0 } = scene;
  g.beginPath();
  for (const side of [-1, 1]) for (const f of visible) traceAlong(scene, g, f, side * (pista0.asfalto - 0.2));
  g.strokeStyle = 'rgba(206,190,156,0.045)';
  g.lineCap = 'round';
  for (const metres of [4.6, 3.2, 2, 1]) {
    g.lineWidth = metres * R.ppm;
    g.stroke();
  }
  g.lineCap = 'butt';
}

function paintSunlight(scene: RoadScene, g: Context, outlines: readonly GroundPoint[][]): void {
  if (scene.clima.sombra <= 0) return;
  g.fillStyle = `rgba(255,240,212,${(SUNLIGHT * scene.clima.sombra).toFixed(3)})`;
  fillAll(scene, g, outlines, LIFT.tone);
}
