// `npm run bench`: how fast a server re-runs races, and what the page's instruments cost.
import { content } from '../content/content.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { hudCost } from './bench-hud.ts';

const FIELDS = [4, 6];
const ROUNDS = 5;

console.log(`a race of three laps on one core     ns a tick     times real time`);
for (const track of content.TRACKS) {
  const cells = FIELDS.map((field) => {
    const runs = Array.from({ length: ROUNDS }, () => runRace(track.id, field));
    const best = runs.reduce((a, b) => (b.nanoseconds < a.nanoseconds ? b : a));
    const perTick = best.nanoseconds / best.ticks;
    return `${field} cars ${perTick.toFixed(0).padStart(6)} ${(1e9 / 60 / perTick).toFixed(0).padStart(6)}×`;
  });
  console.log(`${track.id.padEnd(14)} ${cells.join('     ')}`);
}

const { calls, layout, p95 } = await hudCost();
const ms = (cost: number): string => `${cost.toFixed(2)} ms`;
console.log(`HUD, minimap and standings: ${ms(calls)} a frame and ${ms(layout)} of layout, ${ms(p95)} in the slowest twentieth`);

/** Builds and runs a race in which a computer drives every car. */
function runRace(track: string, field: number): { ticks: number; nanoseconds: number } {
  const started = process.hrtime.bigint();
  const { race, hero } = replay.buildRace(sim, content, { track, field, laps: 3, seed: 7, driver: 'muzzo' });
  race.ais.unshift(new sim.AiDriver(hero, 0.94, new sim.Rng(7 + 4242)));
  while (race.state !== 'finished') race.tick();
  return { ticks: race.ticks, nanoseconds: Number(process.hrtime.bigint() - started) };
}
