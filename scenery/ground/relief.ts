// The terrain under a circuit.

import type { Cenario } from '../scenery.ts';

/** Height of the terrain in metres. */
export type Relief = (x: number, z: number) => number;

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

export function montarRelevo(_scene: Cenario): { relevo: Relief | null; grade?: TerrainGrid } {
  return { relevo: null };
}
