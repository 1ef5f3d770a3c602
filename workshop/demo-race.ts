// A race in which the computer drives every car, for looking at the picture and for measuring it.

import { content } from '../content/content.ts';
import { AiDriver } from '../sim/ai.ts';
import { buildRace, type BuiltRace } from '../sim/builder.ts';
import { DT, Rng } from '../maths/numbers.ts';
import { sim } from '../sim/sim.ts';

interface DemoOptions {
  track?: string;
  seed?: number;
  field?: number;
  driver?: string;
  laps?: number;
  /** Seconds that the race has run already. */
  ahead?: number;
}

export function demoRace(options: DemoOptions): BuiltRace {
  const { track = 'sao-paulo', seed = 7, field = 6, driver = 'muzzo', laps = 0, ahead = 0 } = options;
  const built = buildRace(sim, content, { track, seed, field, driver, laps, upgrades: {} });
  built.race.ais.push(new AiDriver(built.hero, 0.9, new Rng(seed)));
  for (let t = 0; t < ahead; t += DT) {
    built.race.tick();
    built.race.fx.length = 0;
  }
  return built;
}
