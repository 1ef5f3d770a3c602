// Paints what every circuit shows while a menu leaves the time: the first race then starts as fast as the next.

import { whenIdle } from '../render/idle.ts';
import { inTurn } from '../ui/load-order.ts';
import { parametro } from '../ui/parameter.ts';
import { pintaPovo } from './crowd/strip.ts';
import { groundTextures } from './ground/textures.ts';
import { treeKinds } from './trees/art.ts';

/** Idle milliseconds to wait for. Most pictures take more, but a page that moves never has more, and a menu can lose a frame. */
const NEEDS = 8;

let layer: Promise<unknown> | undefined;

/** Fetches the unit of the live sprites. A race doesn't wait for it; the address can leave it out. */
export async function fetchLayer(): Promise<void> {
  if (parametro('amb') === '0') return;
  await (layer ??= inTurn(['races', 'grid'], () => import('./dressing/ambiente.ts')).catch((error: unknown) => {
    layer = undefined;
    console.warn('ambiente', error);
  }));
}

export function paintAhead(): void {
  const names = Object.keys(groundTextures) as (keyof typeof groundTextures)[];
  const pictures = [
    ...names.map((name) => () => groundTextures[name]),
    ...treeKinds(false, '', '').map((kind) => () => kind.cv),
    pintaPovo,
  ];
  void fetchLayer();
  whenIdle(NEEDS, () => {
    pictures.pop()?.();
    return pictures.length > 0;
  });
}
