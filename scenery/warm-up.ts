// Paints what every circuit shows while a menu leaves the time: the first race then starts as fast as the next.

import { whenIdle } from '../render/idle.ts';
import { pintaPovo } from './crowd/strip.ts';
import { groundTextures } from './ground/textures.ts';
import { treeKinds } from './trees/art.ts';

/** Idle milliseconds to wait for. Most pictures take more, but a page that moves never has more, and a menu can lose a frame. */
const NEEDS = 8;

export function paintAhead(): void {
  const names = Object.keys(groundTextures) as (keyof typeof groundTextures)[];
  const pictures = [
    ...names.map((name) => () => groundTextures[name]),
    ...treeKinds(false, '', '').map((kind) => () => kind.cv),
    pintaPovo,
  ];
  whenIdle(NEEDS, () => {
    pictures.pop()?.();
    return pictures.length > 0;
  });
}
