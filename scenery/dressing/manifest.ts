// Which city's people come to a circuit, and what they bring.

import { cityOf } from '../crowd/bystanders.ts';
import type { AtlasTable } from './ambiente-atlas.ts';

export interface EnvManifest {
  cid: string;
  /** Of the generator that places everything. */
  seed: number;
  /** Species of the birds on the ground, in turn. */
  aves: readonly ('pombo' | 'pega')[];
  /** Prefixes of the sheets with spectators, and of the one with the city's uniforms. */
  fas: readonly string[];
  serv: string | undefined;
  /** Marshals where the city has no uniforms, and photographers: rows of a sheet. */
  fiscal: readonly string[];
  foto: readonly string[];
}

/** Null for a circuit that stays as the scenery draws it. */
export function manifestoDe(scene: string, table: AtlasTable): EnvManifest | null {
  const cid = cityOf(scene);
  if (!cid) return null;
  const sheets = Object.keys(table[`povo_${cid}`]?.ref ?? {}).sort();
  if (sheets.length === 0) {
    console.warn('ambiente', `no crowd for ${scene}: povo_${cid} has no heights`);
    return null;
  }
  const isUniform = (prefix: string): boolean => prefix.endsWith('90_');
  return {
    cid,
    seed: 4096 + 977 * cid.charCodeAt(0) + 31 * cid.charCodeAt(1),
    aves: ['pombo', 'pombo', 'pega'],
    fas: sheets.filter((prefix) => !isUniform(prefix)),
    serv: sheets.find(isUniform),
    fiscal: ['anJ_0', 'anJ_1', 'anJ_2'],
    foto: ['anJ_3', 'anJ_4', 'anJ_5'],
  };
}
