// Life around the track: cats that work, watch and cheer, what they have brought, and what flies. It only draws.

import { forgetColumns } from '../structures/column-shots.ts';
import { raiseStands } from '../structures/raise.ts';
import type { Cenario } from '../scenery.ts';
import { DENS, densidade } from './density.ts';
import { LiveLayer } from './live-layer.ts';
import { manifestoDe } from './manifest.ts';
import { placeAll } from './place-all.ts';
import { sheets } from './sheets.ts';

function* dress(scene: Cenario): Generator<void, LiveLayer | null> {
  try {
    const manifest = manifestoDe(scene.def.cena, sheets.table);
    if (!manifest) return null;
    const density = densidade(scene.R);
    const layer = new LiveLayer(scene, manifest, density, yield* placeAll(scene, manifest, density));
    yield;
    scene.aves = layer.aves;
    raiseStands(scene);
    forgetColumns();
    return layer;
  } catch (error) {
    console.error('ambiente', error);
    return null;
  }
}

export const ambiente = { DENS, densidade, dress };
export type LiveSprites = typeof ambiente;

// There once the unit has been fetched.
globalThis.ZNK_AMBIENTE = ambiente;
