// The page's first race: six cats, no picture, the standings as they change.
import './modules.ts';

const standings = document.getElementById('standings')!;
const { race, hero } = ZNK_REPLAY.buildRace(ZNK2, ZNK_CONTENT, { track: 'los-angeles', driver: 'muzzo', seed: Date.now() });
race.ais.push(new ZNK2.AiDriver(hero, 0.94, new ZNK2.Rng(race.cars.length)));

let last = performance.now();
requestAnimationFrame(function frame(now) {
  race.advance((now - last) / 1000);
  last = now;
  const rows = race.order.map((car, index) => `${index + 1}  ${car.name.padEnd(14)} lap ${Math.max(0, car.lap) + 1}  ${(car.speed * 3.6).toFixed(0)} km/h`);
  standings.textContent = [`${race.track.name}  ${race.time.toFixed(1)} s`, ...rows].join('\n');
  if (race.state !== 'finished') requestAnimationFrame(frame);
});
