// Armed races of every track and both field widths, reduced to their fingerprints.
import { content } from '../../content/content.ts';
import { replay } from '../../sim/replay.ts';
import { sim } from '../../sim/sim.ts';

export function raceFingerprints(): Record<string, string> {
  return Object.fromEntries(
    content.TRACKS.flatMap(({ id: track }) =>
      [4, 6].map((field) => {
        const { race, hero } = replay.buildRace(sim, content, { track, field, laps: 2, seed: field, driver: 'ronin' });
        race.ais.push(new sim.AiDriver(hero, 0.94, new sim.Rng(1)));
        while (race.state !== 'finished') race.tick();
        return [`${track} ${field}`, `${sim.fingerprint(race)} ${race.cars.map((car) => car.takedowns).join('')}`];
      }),
    ),
  );
}
