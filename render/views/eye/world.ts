// What the views from the road know of a track: its sides point by point, its kerbs, and what stands and lies around it.

import type { Outline, SceneDef } from '../../../content/circuits/scene.ts';
import type { Track } from '../../../sim/track.ts';
import type { GroundPoint } from '../../view.ts';
import { keepInside, type WorldBox } from './camera.ts';

/** A centreline point with its left normal, its curvature in 1/m and the direction of the road. */
export interface RoadPoint extends GroundPoint {
  nx: number;
  nz: number;
  c: number;
  tx: number;
  tz: number;
}

/** An area with its middle and the distance of its farthest corner. */
export interface Area {
  o: { p: Outline; h?: number };
  cx: number;
  cz: number;
  r: number;
  cor: string;
  /** Twice its ground, positive or negative by the way in which its corners follow. */
  turn: number;
  /** Still seen on textured grass, and cleared of snow. */
  paved: boolean;
}

export interface World {
  track: Track;
  n: number;
  v: RoadPoint[];
  /** Metres along the lap to each point. */
  s: Float64Array;
  /** 1 where the road has kerbs. */
  zeb: Uint8Array;
  chao: Area[];
  agua: Area[];
  predios: Area[];
  arquib: Area[];
  ruas: SceneDef['ruas'];
  /** Colours of the sky at its top and at the horizon. */
  ceu: readonly [top: string, horizon: string];
  solo: string;
  caixa: WorldBox | null;
  /** Points on either side of the road without a fence, once the boards are known. */
  open: Record<1 | -1, Uint8Array> | null;
}

const COR_CHAO: Record<string, string | undefined> = {
  mata: '#23481f',
  grama: '#3b6b2c',
  parque: '#3b6b2c',
  areia: '#b69c6c',
  brita: '#b69c6c',
  asfalto: '#4a4b50',
  estacionamento: '#55565c',
  terra: '#6b5537',
  concreto: '#77777c',
};
const PAVED = new Set(['asfalto', 'estacionamento', 'concreto', 'brita']);
const OTHER_GROUND = '#40602f';
/** 1/m: a sharper bend has kerbs. And metres: shorter gaps between kerbs are closed, shorter kerbs left out. */
const KERB = { bend: 1 / 150, gap: 18, least: 15 };
/** Metres between the road's edge and a building. */
const CLEAR = 1.5;

export let mundo: World;

export function monta(track: Track): World {
  const scene = globalThis.ZNK_CENAS?.[track.def.cena];
  const clear = (o: { p: Outline }): boolean => isClear(track, o.p);
  const { sky } = track.def.palette;
  mundo = {
    track,
    n: track.n,
    v: track.pts.map(({ x, z }, i) => {
      const { x: tx, z: tz } = track.tan[i]!;
      return { x, z, nx: -tz, nz: tx, c: track.curv[i]!, tx, tz };
    }),
    s: track.dist,
    zeb: kerbs(track.curv, track.dist, track.n),
    chao: (scene?.chao ?? []).map((o) => areaOf(o, COR_CHAO[o.k] ?? OTHER_GROUND, PAVED.has(o.k))),
    agua: (scene?.agua ?? []).map((o) => areaOf(o)),
    predios: (scene?.predios ?? []).filter(clear).map((o) => areaOf(o)),
    arquib: (scene?.arquibancadas ?? []).filter(clear).map((o) => areaOf(o)),
    ruas: scene?.ruas ?? [],
    ceu: sky ? [sky[0], sky[1]] : ['#6f93b8', '#cfdbe6'],
    solo: '#3f6a2e',
    caixa: null,
    open: null,
  };
  keepInside(null);
  return mundo;
}

function areaOf(o: Area['o'], cor = '', paved = false): Area {
  const cx = o.p.reduce((sum, [x]) => sum + x, 0) / o.p.length;
  const cz = o.p.reduce((sum, [, z]) => sum + z, 0) / o.p.length;
  const turn = o.p.reduce((sum, [x, z], i) => sum + x * o.p[(i + 1) % o.p.length]![1] - z * o.p[(i + 1) % o.p.length]![0], 0);
  return { o, cx, cz, turn, r: Math.max(...o.p.map(([x, z]) => Math.hypot(x - cx, z - cz))), cor, paved };
}

/** Whether an outline keeps off the road, looked at in four places of each side. */
function isClear(track: Track, outline: Outline): boolean {
  return outline.every(([x, z], i) => {
    const [nextX, nextZ] = outline[(i + 1) % outline.length]!;
    return [0, 0.25, 0.5, 0.75].every((t) => {
      const { u } = track.project(x + (nextX - x) * t, z + (nextZ - z) * t);
      return Math.abs(u) >= track.halfWidth + CLEAR;
    });
  });
}

/** Settled once for each point, so that kerbs don't change with the distance from which they are seen. */
export function kerbs(curv: ArrayLike<number>, s: ArrayLike<number>, n: number): Uint8Array {
  const zeb = Uint8Array.from({ length: n }, (_, i) => Number(Math.abs(curv[i]!) > KERB.bend));
  turnShortRuns(zeb, s, 0, KERB.gap);
  turnShortRuns(zeb, s, 1, KERB.least);
  return zeb;
}

/** Turns runs of a value that are shorter than `least` metres. Those at the line go on behind it and stay. */
function turnShortRuns(zeb: Uint8Array, s: ArrayLike<number>, value: 0 | 1, least: number): void {
  for (let from = 0; from < zeb.length;) {
    let to = from;
    while (to + 1 < zeb.length && zeb[to + 1] === zeb[from]) to++;
    if (zeb[from] === value && from > 0 && to < zeb.length - 1 && s[to]! - s[from]! < least) zeb.fill(1 - value, from, to + 1);
    from = to + 1;
  }
}
