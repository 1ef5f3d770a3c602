// What is only drawn of a circuit, its scene and its dress: a part of the page of their own, since no table and no race needs them.

import { CIRCUITS } from './circuits.ts';
import { PLAIN, type Dress } from './dress.ts';
import type { SceneDef, SceneTable } from './scene.ts';

/** The scenes that have been loaded. */
export const cenas: SceneTable = {};
const dresses: Record<string, Dress> = {};

/** Brings what is drawn of a circuit. Raises when it can't be had. */
export async function fetchDrawn(circuit: string): Promise<void> {
  if (Object.hasOwn(cenas, circuit)) return;
  const [{ scene }, { dress }] = (await Promise.all([import(`./${circuit}/scene.ts`), import(`./${circuit}/dress.ts`)])) as [
    { scene: SceneDef },
    { dress: Dress },
  ];
  cenas[circuit] ??= scene;
  dresses[circuit] ??= dress;
}

/** For pages and tests that look at many circuits. */
export const fetchAllDrawn = (): Promise<unknown> => Promise.all(CIRCUITS.map(({ line }) => fetchDrawn(line.id)));

export const dressOf = (circuit: string): Dress => (Object.hasOwn(dresses, circuit) && dresses[circuit]) || PLAIN;
