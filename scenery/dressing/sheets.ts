// Which sprites there are: their groups, the moving figures that they form, and how tall people are.

import { ambienteAtlas, type AtlasSprite, type AtlasTable } from './ambiente-atlas.ts';

/** Pixels of a metre where a sheet says nothing. */
const PPM = 140;
/** Frames of every moving figure. */
const FRAMES = 4;

/** The frames of a figure. */
export type Figure = [string, ...string[]];

export class Sheets {
  private readonly group = new Map<string, string>();
  private readonly names: string[] = [];
  /** Pixels of a metre, by prefix. */
  private readonly ppm = new Map<string, number>();

  constructor(readonly table: AtlasTable) {
    const feet = new Map<string, number[]>();
    const heights = new Map<string, number>();
    for (const [group, { ref, s }] of Object.entries(table)) {
      for (const [prefix, height] of Object.entries(ref)) heights.set(prefix, height);
      for (const [name, sprite] of Object.entries(s)) {
        this.group.set(name, group);
        this.names.push(name);
        const prefix = prefixOf(name);
        if (!feet.has(prefix)) feet.set(prefix, []);
        feet.get(prefix)!.push(sprite[5]);
      }
    }
    this.names.sort();
    for (const [prefix, height] of heights) {
      const sorted = feet.get(prefix)?.sort((a, b) => a - b);
      if (sorted) this.ppm.set(prefix, sorted[sorted.length >> 1]! / height);
    }
  }

  groupOf(name: string): string | undefined {
    return this.group.get(name);
  }

  info(name: string): AtlasSprite | undefined {
    return this.table[this.group.get(name) ?? '']?.s[name];
  }

  /** Metres from a person's soles to the top of the picture. */
  altPessoa(name: string): number {
    return (this.info(name)?.[5] ?? 0) / (this.ppm.get(prefixOf(name)) ?? PPM);
  }

  /** The moving figures of a sheet, each by its frames. A sheet with a frame too few has none. */
  animacoes(prefix: string): Figure[] {
    const names = this.names.filter((name) => name.startsWith(prefix));
    if (names.length % FRAMES !== 0) return [];
    return Array.from({ length: names.length / FRAMES }, (_, row) => names.slice(row * FRAMES, (row + 1) * FRAMES) as Figure);
  }
}

const prefixOf = (name: string): string => name.slice(0, name.indexOf('_') + 1);

export const sheets = new Sheets(ambienteAtlas);
