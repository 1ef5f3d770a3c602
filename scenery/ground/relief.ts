// The terrain under a circuit: it follows the heights of the lap and evens out away from the road.

import type { Relief } from '../plane.ts';
import type { Site } from '../site.ts';

/** The terrain of a circuit, and the grid behind it. */
export interface Land {
  readonly relevo: Relief | null;
  readonly grade?: TerrainGrid;
}

/** Heights at the nodes of a grid; node (a, b) is element a · nz + b. */
export interface TerrainGrid {
  x0: number;
  z0: number;
  nx: number;
  nz: number;
  /** Metres between two nodes. */
  C: number;
  G: Float32Array;
}

const SPACING = 10;
/** Metres of terrain beyond the road on every side. */
const MARGIN = 220;
/** Every so many centreline points one height counts. */
const EVERY = 4;
/** Metres, squared: a node on the road must not hang on a single height. */
const SOFT = 400;

export function montarRelevo({ circ, tr }: Pick<Site, 'circ' | 'tr'>): Land {
  const { elev } = circ;
  if (!elev?.length) return { relevo: null };
  const sources: { x: number; z: number; h: number }[] = [];
  for (let i = 0; i < tr.n; i += EVERY) sources.push({ ...tr.pts[i]!, h: heightAt(elev, tr.dist[i]! / tr.length) });

  const xs = sources.map(({ x }) => x);
  const zs = sources.map(({ z }) => z);
  const x0 = Math.min(...xs) - MARGIN;
  const z0 = Math.min(...zs) - MARGIN;
  const nx = Math.ceil((Math.max(...xs) + MARGIN - x0) / SPACING) + 1;
  const nz = Math.ceil((Math.max(...zs) + MARGIN - z0) / SPACING) + 1;
  const G = new Float32Array(nx * nz);
  for (let a = 0; a < nx; a++) {
    for (let b = 0; b < nz; b++) {
      let sum = 0;
      let weights = 0;
      for (const { x, z, h } of sources) {
        const dx = x0 + SPACING * a - x;
        const dz = z0 + SPACING * b - z;
        const near = dx * dx + dz * dz + SOFT;
        const weight = 1 / (near * Math.sqrt(near));
        sum += h * weight;
        weights += weight;
      }
      G[a * nz + b] = sum / weights;
    }
  }
  const grade: TerrainGrid = { x0, z0, nx, nz, C: SPACING, G };
  return { relevo: (x, z) => heightOn(grade, x, z), grade };
}

function heightAt(elev: readonly number[], lapFraction: number): number {
  const place = (lapFraction - Math.floor(lapFraction)) * elev.length;
  const i = Math.floor(place);
  const from = elev[i % elev.length]!;
  return from + (elev[(i + 1) % elev.length]! - from) * (place - i);
}

function heightOn({ x0, z0, nx, nz, C, G }: TerrainGrid, x: number, z: number): number {
  const fx = Math.max(0, Math.min(nx - 1.001, (x - x0) / C));
  const fz = Math.max(0, Math.min(nz - 1.001, (z - z0) / C));
  const a = Math.floor(fx);
  const b = Math.floor(fz);
  const at = a * nz + b;
  const here = G[at]! + (G[at + 1]! - G[at]!) * (fz - b);
  const next = G[at + nz]! + (G[at + nz + 1]! - G[at + nz]!) * (fz - b);
  return here + (next - here) * (fx - a);
}
