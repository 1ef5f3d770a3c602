// The road layer of a ground tile: run-off, asphalt, rubber, kerbs, lines, water.

import { lightOf } from '../../render/effects/light.ts';
import type { Context, GroundPoint } from '../../render/view.ts';
import { addPoli, dentro, type ScreenBox } from '../plane.ts';
import { hash } from '../random.ts';
import type { Cenario } from '../scenery.ts';
import type { KerbStripe, RoadSegment } from './analysis.ts';
import { EDGE_LINE, KERB_OVERLAP } from './edges.ts';
import { KERB_COLORS } from './kerbs.ts';
import { RUN_OFF } from './run-off.ts';
import { drawStartLine } from './start-line.ts';

/** Metres above the ground, from the lowest layer to the highest. */
const LIFT = { under: -0.01, tone: 0.001, patch: 0.002, crack: 0.003, rubber: 0.004, brake: 0.005, paint: 0.006, film: 0.007, glint: 0.008 };
/** Metres of road that were laid in one go. */
const LAID = 90;
/** Bands along the racing line: metres aside from its middle, half their width, opacity on the straight and what braking adds. */
const RUBBER = [
  ...[3.2, 2.8, 2.4, 2, 1.6].map((half) => ({ aside: 0, half, light: 0.02, braking: 0.028 })),
  ...[-0.8, 0.8].flatMap((aside) => [
    { aside, half: 0.53, light: 0.05, braking: 0.05 },
    { aside, half: 0.37, light: 0.06, braking: 0.06 },
  ]),
] as const;

/** Metres from the road's edge, and what lies there. */
const VERGE = [
  ...[1.6, 1.3, 1.05, 0.8, 0.55].map((metres) => [metres, 'rgba(56,48,28,0.07)'] as const),
  [0.25, 'rgba(26,24,18,0.28)'],
] as const;

type Segments = readonly RoadSegment[];

export function pista(scene: Cenario, g: Context): void {
  const window = scene.janela();
  const visible = scene.faixas.filter((f) => dentro(f.caixa, window));
  if (visible.length === 0) return;
  if (scene.rua) paintStreet(scene, g, visible);
  else paintRunOff(scene, g, visible);
  paintVerge(scene, g, visible);
  paintAsphalt(scene, g, visible);
  paintWear(scene, g, window);
  paintRubber(scene, g, visible);
  paintBrakeMarks(scene, g, window);
  paintKerbs(scene, g, visible);
  paintEdgeLines(scene, g, visible);
  if (scene.molhado) paintWater(scene, g, visible);
  drawStartLine(scene, g);
}

/** Fills polygons as one shape, so that no ground shines through between neighbours. */
function fillAll({ R }: Cenario, g: Context, polygons: Iterable<readonly GroundPoint[]>, y: number): void {
  g.beginPath();
  for (const polygon of polygons) addPoli(R, g, polygon, y);
  g.fill();
}

/** Fills everything of one colour together. */
function fillByColor(scene: Cenario, g: Context, things: Iterable<readonly [color: string, polygon: GroundPoint[]]>, y: number): void {
  const colors = new Map<string, GroundPoint[][]>();
  for (const [color, polygon] of things) {
    const same = colors.get(color);
    if (same) same.push(polygon);
    else colors.set(color, [polygon]);
  }
  for (const [color, polygons] of colors) {
    g.fillStyle = color;
    fillAll(scene, g, polygons, y);
  }
}

/** The road from `u0` to `u1` metres left of its middle. */
function across({ ponto }: Cenario, { i, j }: RoadSegment, u0: number, u1: number): GroundPoint[] {
  return [ponto(i, u0), ponto(j, u0), ponto(j, u1), ponto(i, u1)];
}

function paintStreet(scene: Cenario, g: Context, visible: Segments): void {
  const half = scene.tr.halfWidth - 0.4;
  g.fillStyle = scene.padrao(g, scene.tex.asfaltoVelho, 1.2) ?? '#5C5D61';
  fillAll(scene, g, visible.map((f) => across(scene, f, -half, half)), LIFT.under);
}

function paintRunOff(scene: Cenario, g: Context, visible: Segments): void {
  const { tex, tr, pista0, zOn } = scene;
  const outline = (f: RoadSegment): GroundPoint[] => {
    if (f.esc) return f.esc;
    const out = -f.dentro as -1 | 1;
    const from = pista0.asfalto + (zOn[out][f.i] ? pista0.zebra : 0) - RUN_OFF.under;
    return across(scene, f, out * from, out * (tr.halfWidth - RUN_OFF.wall));
  };
  const gravel = visible.filter((f) => f.escape === 'brita');
  const paved = visible.filter((f) => f.escape === 'asfalto').map(outline);
  g.fillStyle = scene.padrao(g, tex.asfaltoVelho, 1.2) ?? '#5C5D61';
  fillAll(scene, g, [...paved, ...gravel.flatMap((f) => (f.leito ? [f.leito] : []))], LIFT.under);
  g.fillStyle = scene.padrao(g, tex.brita) ?? '#B9A27A';
  fillAll(scene, g, gravel.map(outline), LIFT.under);
}

/** Dirt and worn grass beside the road: wide strokes along its edges, whose inner half the road itself will cover. */
function paintVerge({ R, ponto, bordas, tr, pista0, zOn }: Cenario, g: Context, visible: Segments): void {
  g.beginPath();
  for (const side of [-1, 1] as const) {
    for (const { i, j, d0 } of visible) {
      const u = side * (pista0.asfalto + (zOn[side][i] ? pista0.zebra : 0));
      const a = bordas?.Pc(d0, u) ?? ponto(i, u);
      const b = bordas?.Pc(tr.dist[i + 1], u) ?? ponto(j, u);
      const from = R.toScreen(a.x, 0, a.z);
      const to = R.toScreen(b.x, 0, b.z);
      g.moveTo(from.x, from.y);
      g.lineTo(to.x, to.y);
    }
  }
  g.lineCap = 'round';
  for (const [metres, color] of VERGE) {
    g.strokeStyle = color;
    g.lineWidth = 2 * metres * R.ppm;
    g.stroke();
  }
  g.lineCap = 'butt';
}

function paintAsphalt(scene: Cenario, g: Context, visible: Segments): void {
  const outlines = visible.map((f) => f.asf);
  g.fillStyle = scene.padrao(g, scene.tex.asfalto) ?? '#45464B';
  fillAll(scene, g, outlines, 0);
  const toned = visible.flatMap((f) => {
    const t = hash(Math.floor(f.d0 / LAID)) - 0.5;
    if (Math.abs(t) < 0.12) return [];
    return [[t > 0 ? `rgba(255,255,255,${(0.07 * t).toFixed(3)})` : `rgba(0,0,0,${(-0.1 * t).toFixed(3)})`, f.asf] as const];
  });
  fillByColor(scene, g, toned, LIFT.tone);
}

function paintWear(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R, remendos, trincas } = scene;
  const patches = remendos.filter((patch) => dentro(patch.caixa, window));
  fillByColor(scene, g, patches.map(({ k, q }) => [k < 1 ? 'rgba(20,20,24,0.20)' : 'rgba(120,120,126,0.16)', q] as const), LIFT.patch);

  g.strokeStyle = 'rgba(18,18,22,0.55)';
  g.lineWidth = Math.max(1, 0.035 * R.ppm);
  for (const { p, caixa } of trincas) {
    if (!dentro(caixa, window)) continue;
    g.beginPath();
    for (const { x, z } of p) {
      const at = R.toScreen(x, LIFT.crack, z);
      g.lineTo(at.x, at.y);
    }
    g.stroke();
  }
}

/** The racing line: a soft dark band, and in it the tracks of the cars' wheels. */
function paintRubber(scene: Cenario, g: Context, visible: Segments): void {
  const { tr, linha, freio, bordas, ponto } = scene;
  const place = (k: number, s: number, u: number): GroundPoint => bordas?.Pc(s, u) ?? ponto(k, u);
  const track = ({ i, j, d0 }: RoadSegment, aside: number, half: number): GroundPoint[] => {
    const from = linha[i] + aside;
    const to = linha[j] + aside;
    const end = tr.dist[i + 1];
    return [place(i, d0, from - half), place(j, end, to - half), place(j, end, to + half), place(i, d0, from + half)];
  };
  for (const { aside, half, light, braking } of RUBBER) {
    const pieces = visible.map((f) => {
      const color = `rgba(14,14,16,${(light + braking * freio[f.i]).toFixed(3)})`;
      return [color, track(f, aside, half)] as const;
    });
    fillByColor(scene, g, pieces, LIFT.rubber);
  }
}

function paintBrakeMarks({ R, marcas }: Cenario, g: Context, window: ScreenBox): void {
  g.lineWidth = Math.max(1, 0.22 * R.ppm);
  g.lineCap = 'round';
  for (const { p, a, caixa } of marcas) {
    if (!dentro(caixa, window)) continue;
    g.strokeStyle = `rgba(8,8,10,${a.toFixed(3)})`;
    g.beginPath();
    for (const { x, z } of p) {
      const at = R.toScreen(x, LIFT.brake, z);
      g.lineTo(at.x, at.y);
    }
    g.stroke();
  }
  g.lineCap = 'butt';
}

function paintKerbs(scene: Cenario, g: Context, visible: Segments): void {
  const { tr, pista0, zBlocos } = scene;
  const outline = ({ p, s0, s1, l }: KerbStripe): GroundPoint[] => {
    if (p) return p;
    const inner = l * (pista0.asfalto - KERB_OVERLAP);
    const outer = l * (pista0.asfalto + pista0.zebra);
    return [tr.pointAt(s0, inner), tr.pointAt(s1, inner), tr.pointAt(s1, outer), tr.pointAt(s0, outer)];
  };
  const stripes = visible.flatMap((f) => zBlocos[f.i] ?? []).map((stripe) => [stripe.cor, outline(stripe)] as const);
  // White under all blocks, then the red ones: no ground shows between them, and every tile has the same edges.
  const [red, white] = KERB_COLORS;
  g.fillStyle = white;
  fillAll(scene, g, stripes.map(([, polygon]) => polygon), LIFT.paint);
  g.fillStyle = red;
  fillAll(scene, g, stripes.filter(([color]) => color === red).map(([, polygon]) => polygon), LIFT.paint);
  strokeKerbEdge(scene, g, stripes, 0, 'rgba(255,255,255,0.35)');
  strokeKerbEdge(scene, g, stripes, 1, 'rgba(20,10,10,0.40)');
}

/** One long edge of every kerb block: 0 beside the asphalt, 1 beside the grass. */
function strokeKerbEdge({ R }: Cenario, g: Context, stripes: readonly (readonly [string, GroundPoint[]])[], edge: 0 | 1, color: string): void {
  g.strokeStyle = color;
  g.lineWidth = Math.max(1, 0.08 * R.ppm);
  g.beginPath();
  for (const [, polygon] of stripes) {
    const half = polygon.length / 2;
    polygon.slice(edge * half, (edge + 1) * half).forEach((p, k) => {
      const at = R.toScreen(p.x, LIFT.paint, p.z);
      if (k === 0) g.moveTo(at.x, at.y);
      else g.lineTo(at.x, at.y);
    });
  }
  g.stroke();
}

function paintEdgeLines(scene: Cenario, g: Context, visible: Segments): void {
  const { asfalto } = scene.pista0;
  const bare = visible.flatMap((f) =>
    ([-1, 1] as const)
      .filter((side) => !scene.zOn[side][f.i])
      .map((side) => f.borda?.[side] ?? across(scene, f, side * (asfalto - EDGE_LINE), side * asfalto)),
  );
  g.fillStyle = '#EDEDE8';
  fillAll(scene, g, bare, LIFT.paint);
}

function paintWater(scene: Cenario, g: Context, visible: Segments): void {
  const { R, tr, clima, pista0 } = scene;
  g.fillStyle = `rgba(18,26,38,${(0.16 + 0.12 * clima.chuva).toFixed(3)})`;
  fillAll(scene, g, visible.map((f) => f.asf), LIFT.film);
  const glint = lightOf('wet road', [[0, 'rgba(170,190,210,0.30)'], [1, 'rgba(170,190,210,0)']]);
  for (const { i, d0 } of visible) {
    if (hash(7 * i + 3) > 0.18 + 0.2 * clima.chuva) continue;
    const side = hash(13 * i) < 0.5 ? -1 : 1;
    const at = tr.pointAt(d0 + 1.5, side * (pista0.asfalto - 0.8 - 2.2 * hash(5 * i)));
    const { x, y } = R.toScreen(at.x, LIFT.glint, at.z);
    const r = (0.8 + 2.2 * hash(i)) * R.ppm;
    g.drawImage(glint, x - r, y - r / 2, 2 * r, r);
  }
}
