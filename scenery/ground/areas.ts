// What lies flat on the ground: areas, water, streets, the pit lane.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import { contains, faixaQuads, groundPoints } from '../geometry.ts';
import { caixa, type ScreenBox } from '../plane.ts';
import type { Place } from '../../content/circuits/scene.ts';
import { laidOutFor, type Site } from '../site.ts';

export interface GroundArea {
  k: string;
  p: GroundPoint[];
  caixa: ScreenBox;
}

interface WaterArea {
  p: GroundPoint[];
  /** For each edge from its corner on: whether land begins there, not another area of water. */
  shore: boolean[];
  caixa: ScreenBox;
}

interface StreetQuad {
  q: GroundPoint[];
  cor: string;
  k: string;
  caixa: ScreenBox;
}

interface PitQuad {
  q: GroundPoint[];
  caixa: ScreenBox;
}

export interface GroundLists {
  areas: GroundArea[];
  aguas: WaterArea[];
  ruas: StreetQuad[];
  pit: PitQuad[];
  pitLinha: GroundPoint[];
}

const PIT_WIDTH = 11;
/** Metres from the wall to the first bushes. */
const RAIL = 0.8;

const STREET_COLORS: Record<string, string> = {
  primary: '#4B4B50',
  secondary: '#4E4E53',
  tertiary: '#525257',
  residential: '#56565A',
  service: '#5E5E61',
  footway: '#B9B1A2',
  steps: '#A9A196',
  path: '#9B8A6C',
  pista: '#3E3F44',
};
const OTHER_STREET = '#5A5A5E';

export function groundLists(scene: Pick<Site, 'd' | 'relevo' | 'tr'>): GroundLists {
  const { chao, agua, ruas, pitLane } = scene.d;
  const outlined = (places: readonly Place[]): { p: GroundPoint[]; caixa: ScreenBox } => {
    const p = groundPoints(places);
    return { p, caixa: caixa(scene, p) };
  };
  const strip = (line: readonly GroundPoint[], w: number): PitQuad[] => faixaQuads(line, w).map((q) => ({ q, caixa: caixa(scene, q) }));
  const pitLinha = groundPoints(pitLane ?? []);
  const wider = scene.tr.halfWidth > laidOutFor(scene.tr).halfWidth;
  const waters = (agua ?? []).map(({ p }) => outlined(p));
  return {
    areas: (chao ?? []).map(({ k, p }) => ({ k, ...outlined(k === 'mata' && wider ? p.map((place) => behindWall(scene.tr, place)) : p) })),
    aguas: waters.map((water) => ({ ...water, shore: shoreOf(water.p, waters) })),
    ruas: (ruas ?? []).flatMap(({ k, w, p }) => {
      const cor = Object.hasOwn(STREET_COLORS, k) ? STREET_COLORS[k]! : OTHER_STREET;
      return strip(groundPoints(p), w).map((quad) => ({ ...quad, cor, k }));
    }),
    pit: strip(pitLinha, PIT_WIDTH),
    pitLinha,
  };
}

function shoreOf(p: readonly GroundPoint[], waters: readonly { p: GroundPoint[] }[]): boolean[] {
  return p.map((a, i) => {
    const b = p[(i + 1) % p.length]!;
    const middle = { x: (a.x + b.x) / 2, z: (a.z + b.z) / 2 };
    return !waters.some((other) => other.p !== p && contains(other.p, middle));
  });
}

/** Woods begin at the guard-rail. The road of a full field is wider than the one that the scene was laid out for. */
function behindWall(tr: Track, [x, z]: Place): Place {
  const { u, tan } = tr.project(x, z);
  const further = tr.halfWidth + RAIL - Math.abs(u);
  if (further <= 0) return [x, z];
  return [x - Math.sign(u) * tan.z * further, z + Math.sign(u) * tan.x * further];
}
