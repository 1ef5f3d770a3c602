// Armed races of every track and both field widths, reduced to their fingerprints.
import { content } from '../../content/content.ts';
import { demoRace } from '../../workshop/demo-race.ts';
import { fingerprint } from '../../sim/fingerprint.ts';

export function raceFingerprints(): Record<string, string> {
  return Object.fromEntries(
    content.TRACKS.flatMap(({ id: track }) =>
      [4, 6].map((field) => {
        const { race } = demoRace({ track, field, laps: 2, seed: field, driver: 'ronin' });
        while (race.state !== 'finished') race.tick();
        return [`${track} ${field}`, `${fingerprint(race)} ${race.cars.map((car) => car.takedowns).join('')}`];
      }),
    ),
  );
}
