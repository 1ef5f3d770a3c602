// Turns what the player chose, or what the server issued, into a race against the computer.
import { content } from '../content/content.ts';
import type { RankedRace } from '../protocol/ranked.ts';
import { AiDriver } from '../sim/ai.ts';
import { buildRace } from '../sim/builder.ts';
import type { HeaderInput } from '../sim/header.ts';
import { Rng } from '../maths/numbers.ts';
import { Recorder } from '../sim/recorder.ts';
import { sim } from '../sim/sim.ts';
import { semErro } from '../ui/attempt.ts';
import { parametro } from '../ui/parameter.ts';
import { T } from '../ui/translate.ts';
import { aplicarIdentidade } from './identity.ts';
import type { RaceKind } from './kinds/kind.ts';
import { practice } from './kinds/solo.ts';
import { liberada, furthestCity, trackDef } from './profile.ts';
import { chosenMode, state } from './state.ts';
import { upgPagos } from './upgrades.ts';
import { loadedShare } from './place.ts';
import { putRaceOn } from './put-on.ts';
import { takeSeed } from './seed.ts';

/** How well the computer drives the player's car, and what its dice differ by from the race's. */
const HARNESS_SKILL = 0.94;
const HARNESS_SEED = 4242;

/** Races that count come when nothing else is wanted, or when one is to begin. */
export const counted = () =>
  import('./counted.ts').catch(() => {
    throw new Error(T('The server did not answer. Try again in a moment.'));
  });

/** The race that is chosen on the page: free, unless an entry was paid for it. A server may have issued another one. */
export function startRace(kind: RaceKind = practice, issued?: RankedRace['race']): void {
  if (issued) return start(kind, issued);
  garantirCidadeLiberada();
  const { id, laps } = trackDef(state.stage);
  const seed = state.pendingSeed ?? takeSeed(id);
  start(kind, { track: id, seed, driver: state.driver, field: chosenMode().field, laps, upgrades: upgPagos() });
}

/** Raises for an unknown driver or track, before anything on the page has changed. */
function start(kind: RaceKind, request: HeaderInput): void {
  state.pendingSeed = null;
  const built = buildRace(sim, content, request);
  const { race, hero, header } = built;
  // Before the recorder, which refuses a race that drives itself.
  if (globalThis.ZNK_AUTO) {
    hero.isAI = true;
    race.ais.push(new AiDriver(hero, HARNESS_SKILL, new Rng(header.seed + HARNESS_SEED)));
  }
  semErro(() => aplicarIdentidade(hero, globalThis.ZNK_PERFIL?.perfil()));
  putRaceOn({ kind, built, hero, recorder: new Recorder(race, hero, header) });
  if (globalThis.ZNK_AUTO || !globalThis.ZNK_INTRO || parametro('nointro') === '1') return;
  state.intro = true;
  const end = (): void => {
    state.intro = false;
    state.last = performance.now();
  };
  globalThis.ZNK_INTRO.mostrar(built.def, built.track, end, loadedShare);
}

/** A locked city gives way to the furthest open one. Test runs may race anywhere. */
export function garantirCidadeLiberada(): void {
  if (new URLSearchParams(location.search).has('auto') || liberada(state.stage)) return;
  state.stage = furthestCity();
}
