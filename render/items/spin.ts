// The items as they turn: pictures from many sides, one file for each kind.

import type { Picture } from '../baked.ts';
import { assetUrl } from '../images.ts';
import { inNextRace } from '../next-race.ts';
import { cutSheet } from '../sheet.ts';

/** Views of one full turn; a kind that is missing here has none. */
export const ITENS3D: Record<string, number | undefined> = {
  ammo: 48,
  drop: 16,
  nitro: 16,
  repair: 16,
  armor: 16,
  shield: 16,
};
/** Pixels a side of a view in its sheet, and views in a row. As art/sheets.py packs them. */
const SIDE = 96;
const ACROSS = 8;

const views = new Map<string, readonly Picture[]>();
const asked = new Map<string, Promise<void>>();

/** Brings all views of a kind; done when they have come or won't. */
export function loadItem(kind: string): Promise<void> {
  if (!asked.has(kind)) asked.set(kind, fetchViews(kind));
  return asked.get(kind)!;
}

async function fetchViews(kind: string): Promise<void> {
  const cells = Array.from({ length: ITENS3D[kind]! }, (_, i) => [(i % ACROSS) * SIDE, Math.floor(i / ACROSS) * SIDE, SIDE, SIDE] as const);
  try {
    views.set(kind, await cutSheet(assetUrl(`itens3d/${kind}_race.webp`), cells));
  } catch {
    inNextRace(() => void asked.delete(kind));
  }
}

/** One view of an item, or null until all of them are there: one by one, it would jump between them and its flat icon. */
export function item3d(kind: string, view: number): Picture | null {
  if (!ITENS3D[kind]) return null;
  void loadItem(kind);
  return views.get(kind)?.[view] ?? null;
}
