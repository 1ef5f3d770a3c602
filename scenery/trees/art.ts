// Painted trees.

import { imutavel, type Picture } from '../../render/baked.ts';

export type Species = 'redonda' | 'ipe' | 'pinheiro' | 'palmeira';

export interface TreeArt {
  cv: Picture;
  /** Pixel of the trunk's foot. */
  ax: number;
  ay: number;
  /** Height in metres. */
  alt: number;
}

/** The six kinds that stand on a circuit, by the `tipo` of a tree. */
export function treeKinds(_street: boolean, _name: string): TreeArt[] {
  return [];
}

/** A soft round spot; the colour has an "A" where its alpha goes. */
export function manchaRadial(_color: string): Picture {
  return imutavel(128, 128, () => {});
}
