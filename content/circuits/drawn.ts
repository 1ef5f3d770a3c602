// What is only drawn of each circuit: its scene and its dress. No table and no race needs them.

import { dress as cotaDress } from './cota/dress.ts';
import { scene as cota } from './cota/scene.ts';
import { dress as imolaDress } from './imola/dress.ts';
import { scene as imola } from './imola/scene.ts';
import { dress as interlagosDress } from './interlagos/dress.ts';
import { scene as interlagos } from './interlagos/scene.ts';
import { dress as monzaDress } from './monza/dress.ts';
import { scene as monza } from './monza/scene.ts';
import { dress as silverstoneDress } from './silverstone/dress.ts';
import { scene as silverstone } from './silverstone/scene.ts';
import { dress as spaDress } from './spa/dress.ts';
import { scene as spa } from './spa/scene.ts';
import { dress as yasMarinaDress } from './yas-marina/dress.ts';
import { scene as yasMarina } from './yas-marina/scene.ts';
import { dress as zandvoortDress } from './zandvoort/dress.ts';
import { scene as zandvoort } from './zandvoort/scene.ts';
import { PLAIN, type Dress } from './dress.ts';
import type { SceneTable } from './scene.ts';

export const cenas: SceneTable = { cota, interlagos, spa, silverstone, zandvoort, monza, 'yas-marina': yasMarina, imola };

const DRESSES: Readonly<Record<string, Dress>> = {
  cota: cotaDress,
  interlagos: interlagosDress,
  spa: spaDress,
  silverstone: silverstoneDress,
  zandvoort: zandvoortDress,
  monza: monzaDress,
  'yas-marina': yasMarinaDress,
  imola: imolaDress,
};

export const dressOf = (circuit: string): Dress => (Object.hasOwn(DRESSES, circuit) && DRESSES[circuit]) || PLAIN;
