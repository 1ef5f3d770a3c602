// Turns what the player chose into a running race.
import { content } from '../content/content.ts';
import { AiDriver } from '../sim/ai.ts';
import { buildRace } from '../sim/builder.ts';
import { Rng } from '../maths/numbers.ts';
import { Recorder } from '../sim/recorder.ts';
import { sim } from '../sim/sim.ts';
import { semErro } from '../ui/attempt.ts';
import { aplicarIdentidade } from './identity.ts';
import type { RankedRace } from './neighbours.ts';
import { liberada, furthestCity, trackDef } from './profile.ts';
import { chosenMode, state } from './state.ts';
import { upgPagos } from './upgrades.ts';
import { putRaceOn } from './put-on.ts';
import { clockSeed } from './seed.ts';

/** How well the computer drives the player's car, and what its dice differ by from the race's. */
const HARNESS_SKILL = 0.94;
const HARNESS_SEED = 4242;

/** Raises for an unknown driver or track, before anything on the page has changed. */
export function startRace(): void {
  if (!state.ranked) garantirCidadeLiberada();
  const def = trackDef(state.stage);
  const request = raceRequest(state.ranked);
  state.pendingSeed = null;

  const built = buildRace(sim, content, request);
  const { race, hero, header } = built;
  // Before the recorder, which refuses a race that drives itself.
  if (globalThis.ZNK_AUTO) {
    hero.isAI = true;
    race.ais.push(new AiDriver(hero, HARNESS_SKILL, new Rng(header.seed + HARNESS_SEED)));
  }
  state.recorder = new Recorder(race, hero, header);
  semErro(() => aplicarIdentidade(hero, globalThis.ZNK_PERFIL?.perfil()));
  putRaceOn(built, hero, def);

  semErro(() => globalThis.ZNK_INTRO?.fechar(true));
  if (state.mesa || globalThis.ZNK_AUTO || !globalThis.ZNK_INTRO || /[?&]nointro=1/.test(location.search)) return;
  state.intro = true;
  globalThis.ZNK_INTRO.mostrar(def, built.track, () => {
    state.intro = false;
    state.last = performance.now();
  });
}

/** The header of the race that the server issued, else of the one on the page. */
function raceRequest(ranked: RankedRace | null): object {
  if (ranked) {
    const { track, seed, driver, field, laps, upgrades } = ranked.race;
    return { track, seed, driver, field, laps, upgrades };
  }
  const { id, laps } = trackDef(state.stage);
  return {
    track: id,
    seed: state.pendingSeed ?? clockSeed(Date.now(), id),
    driver: state.driver,
    field: chosenMode().field,
    laps,
    upgrades: upgPagos(),
  };
}

/** A locked city gives way to the furthest open one. Test runs may race anywhere. */
export function garantirCidadeLiberada(): void {
  if (state.mesa || new URLSearchParams(location.search).has('auto') || liberada(state.stage)) return;
  state.stage = furthestCity();
}
