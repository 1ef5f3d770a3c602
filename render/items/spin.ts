// The items as they turn: pictures from many sides, fetched when first seen.

import { assetUrl, lazyImage } from '../images.ts';

/** Views of one full turn; a kind that is missing here has none. */
export const ITENS3D: Record<string, number | undefined> = {
  ammo: 48,
  drop: 16,
  nitro: 16,
  repair: 16,
  armor: 16,
  shield: 16,
};

const asked = new Set<string>();

/**
 * One view of an item, or null until it has loaded. The first look at a kind asks for all its views:
 * one by one, the item would jump between them and its flat icon for a whole turn.
 */
export function item3d(kind: string, view: number): HTMLImageElement | null {
  const views = ITENS3D[kind];
  if (!views) return null;
  if (!asked.has(kind)) {
    asked.add(kind);
    for (let v = 0; v < views; v++) load(kind, v);
  }
  return load(kind, view);
}

function load(kind: string, view: number): HTMLImageElement | null {
  return lazyImage(assetUrl(`itens3d/${kind}_${view}.webp`));
}
