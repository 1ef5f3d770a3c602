// `npm run bench`: how fast a server re-runs races, and what the page spends on a frame.
import { content } from '../content/content.ts';
import { demoRace } from '../workshop/demo-race.ts';
import { pageCosts } from './bench-page.ts';
import { visits } from './bench-load.ts';

const FIELDS = [4, 6];
const ROUNDS = 5;

console.log(`a race of three laps on one core     ns a tick     times real time`);
for (const track of content.TRACKS) {
  const cells = FIELDS.map((field) => {
    const runs = Array.from({ length: ROUNDS }, () => runRace(track.id, field));
    // The fastest run counts, since other work on the machine can only make a run slower.
    const best = runs.reduce((a, b) => (b.nanoseconds < a.nanoseconds ? b : a));
    const perTick = best.nanoseconds / best.ticks;
    // A tick stands for a sixtieth of a second, about 16.7 million nanoseconds. At 20,000 ns a
    // tick the race runs 833 times as fast as it is played.
    return `${field} cars ${perTick.toFixed(0).padStart(6)} ${(1e9 / 60 / perTick).toFixed(0).padStart(6)}×`;
  });
  console.log(`${track.id.padEnd(14)} ${cells.join('     ')}`);
}

/**
 * The browser measurements start only after the races are done, so that they don't compete for the
 * processor.
 */
const { hud, pictures } = await pageCosts();
const ms = (cost: number): string => `${cost.toFixed(2).padStart(6)} ms`;
console.log(`\na drawn frame, 1920 × 1080        median    slowest 5 %      slowest      floor`);
for (const { track, median, p95, worst, floor } of pictures) {
  const ratio = `${(median / floor).toFixed(1)} × the floor`;
  console.log(`${track.padEnd(28)} ${ms(median)}     ${ms(p95)}    ${ms(worst)}  ${ms(floor)}   ${ratio}`);
}
console.log(`\n                              with scenery / without   car pictures / flat cars    a circuit     a tile`);
for (const { track, median, bare, mesh, build, tile } of pictures) {
  // The full picture divided by the reduced one: 1.25 means that the scenery, or the car pictures,
  // add a quarter to the frame.
  const ratio = (other: number): string => (median / other).toFixed(2).padStart(12);
  console.log(`${track.padEnd(28)} ${ratio(bare)}             ${ratio(mesh)}             ${ms(build)}  ${ms(tile)}`);
}
console.log(`\nagainst the classic view         above the car      cockpit     hood cam`);
for (const { track, median, views } of pictures) {
  // The other way round than above: here the classic view is the divisor, so 1.25 is a view that
  // costs a quarter more than it.
  console.log(`${track.padEnd(28)} ${views.map((cost) => `${(cost / median).toFixed(2)} ×`.padStart(13)).join('')}`);
}
console.log(`\nlive sprites / without them          a phone's      a slow machine's      all`);
// The first entry of `life` is the frame without sprites and the divisor for the row. The others
// are reduced amounts, and the ordinary median is appended as the column for all sprites.
for (const { track, median, life: [without, ...fewer] } of pictures) {
  console.log(`${track.padEnd(28)} ${[...fewer, median].map((cost) => `${(cost / without!).toFixed(2)} ×`.padStart(15)).join('')}`);
}
console.log(`\nHUD, minimap and standings   ${ms(hud.calls)} a frame and ${ms(hud.layout)} of layout, ${ms(hud.p95)} in the slowest 5 %`);

const { phone, here } = await visits();
console.log(`\na first visit           painting   START answers   car moves   with wheels   requests       data   longest tasks`);
for (const [name, { painting, answers, moves, wheels, requests, megabytes, tasks }] of Object.entries({ 'phone, slow line': phone, 'phone, this machine': here })) {
  const seconds = (time: number): string => `${time.toFixed(1).padStart(6)} s`;
  const sizes = `${String(requests).padStart(8)}  ${megabytes.toFixed(1).padStart(6)} MB   ${tasks.join(', ')} ms`;
  console.log(`${name.padEnd(20)}    ${seconds(painting)}        ${seconds(answers)}    ${seconds(moves)}      ${seconds(wheels)}   ${sizes}`);
}

/**
 * The clock starts before the race is made, so its construction is spread over the ticks as well.
 * The loop has no other limit than the state, so the demo race must reach its finish without
 * input.
 */
function runRace(track: string, field: number): { ticks: number; nanoseconds: number } {
  const started = process.hrtime.bigint();
  const { race } = demoRace({ track, field, laps: 3 });
  while (race.state !== 'finished') race.tick();
  return { ticks: race.ticks, nanoseconds: Number(process.hrtime.bigint() - started) };
}
