// A race whose first car is driven through recorded input, as a player's is.
import { content } from '../content/content.ts';
import type { HeaderInput } from '../sim/header.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';

/** Builds a race with its recorder; a computer presses the player's keys: pedals of 0 or 1, and a steer in steps. */
export function scriptedRace(header: HeaderInput) {
  const built = replay.buildRace(sim, content, header);
  const { race, hero } = built;
  const recorder = new replay.Recorder(race, hero, built.header);
  const pilot = new sim.AiDriver(hero, 0.94, new sim.Rng(built.header.seed + 4242));
  /** Call before each frame: the keys hold for all ticks of it. */
  const pressKeys = (): void => {
    if (race.state !== 'racing' || hero.finished) return;
    pilot.think(race.time, Math.max(0, ...race.cars.map((car) => car.progress)), race);
    const { input } = hero;
    input.throttle = input.throttle > 0.5 ? 1 : 0;
    input.brake = input.brake > 0.5 ? 1 : 0;
    input.steer = replay.quantSteer(input.steer);
  };
  return { ...built, recorder, pressKeys };
}
