// Everything live that stands still around a circuit, placed once for each race.

import type { Rng } from '../../maths/numbers.ts';
import type { SceneBird } from '../birds/birds.ts';
import type { Cenario } from '../scenery.ts';
import { placeBirds } from './birds.ts';
import { diceOf } from './dice.ts';
import type { EnvManifest } from './manifest.ts';
import { Cast, type EnvPerson } from './place-people.ts';
import { placeProps, type EnvProp } from './place-props.ts';
import { placeDetails, placePuddles, type Puddle, type RoadDetails } from './place-road.ts';
import { Places } from './places.ts';

export interface Standing {
  props: readonly EnvProp[];
  gente: readonly EnvPerson[];
  aves: readonly SceneBird[];
  pocas: readonly Puddle[];
  details: RoadDetails;
  /** Go on with what flies. */
  dice: Rng;
}

/** In steps, since the whole would hold up the page. Their order is the order of the dice. */
export function* placeAll(scene: Cenario, manifest: EnvManifest, density: number): Generator<void, Standing> {
  const { tr, pista0, clima } = scene;
  const dice = diceOf(manifest.seed, tr.n);
  const places = new Places(tr, scene.free);
  const props = yield* placeProps(places, dice, density);
  const cast = new Cast(places, dice, density, manifest);
  yield;
  for (const prop of props) cast.crew(prop);
  cast.patrol();
  yield;
  for (const post of scene.gente) cast.post(post);
  cast.spectators();
  cast.mascot();
  yield;
  const pocas = scene.molhado ? placePuddles(tr, dice, pista0.asfalto, clima.chuva) : [];
  const details = placeDetails(tr, dice, pista0.asfalto, scene);
  yield;
  const aves = placeBirds(places, dice, density, manifest.aves);
  return { props, gente: cast.people, aves, pocas, details, dice };
}
