// Where each live sprite lies in its atlas. The packer of art/ambience writes the table.

import table from '../../public/assets/ambiente/ambiente-atlas.json' with { type: 'json' };

/** Pixels of the full size: its rectangle, and its foot measured from the upper left corner of that. */
export type AtlasSprite = readonly [x: number, y: number, w: number, h: number, footX: number, footY: number];

export interface AtlasGroup {
  /** Height in metres of the median person of a sheet, by its prefix. */
  ref: Readonly<Record<string, number>>;
  /** Files in full and in half size. */
  img: string;
  lod1: string;
  s: Readonly<Record<string, AtlasSprite>>;
}

export type AtlasTable = Readonly<Record<string, AtlasGroup>>;

export const ambienteAtlas = table as unknown as AtlasTable;
