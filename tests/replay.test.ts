import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { content } from '../content/content.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { scriptedRace } from '../tools/scripted-race.ts';

const header = { track: 'london', driver: 'luna', field: 4, laps: 1, seed: 3 };

test('a race recorded under uneven frames re-simulates to what the player saw', () => {
  const { race, hero, recorder, pressKeys } = scriptedRace({ ...header, field: 6, laps: 2 });
  const frames = new sim.Rng(5);
  while (race.state !== 'finished') {
    pressKeys();
    race.advance(frames.range(0.002, 0.05));
  }
  const log = JSON.parse(JSON.stringify(recorder.toLog())) as RaceLog;
  const result = replay.replay(sim, content, log, { keepRace: true });
  expect(result).toMatchObject({
    finished: true,
    fingerprint: sim.fingerprint(race),
    winner: race.order[0]!.id,
    heroPosition: hero.pos,
  });
  expect(result.race!.cars.map((car) => car.finishTime)).toEqual(race.cars.map((car) => car.finishTime));
});

// Recorded with `npm run race -- --track ID --seed 11 --laps 1 --log tests/logs/ID.json`. When an
// outcome moves on purpose, raise RULES_VERSION and record them anew.
test.each([
  ['los-angeles', '6f4bccc4'],
  ['sao-paulo', '9fc1bd1e'],
  ['new-york', '7083f85b'],
  ['london', 'c01be0c6'],
  ['tokyo', '0800bce3'],
  ['seoul', '9d73cd42'],
  ['hong-kong', 'bf7626a5'],
  ['ibiza', '19986e8f'],
])('the stored race of %s still ends as it did', (track, fingerprint) => {
  const log = JSON.parse(readFileSync(`tests/logs/${track}.json`, 'utf8')) as RaceLog;
  expect(replay.replay(sim, content, log)).toMatchObject({ finished: true, fingerprint });
});

describe('a log from a stranger', () => {
  const { race, recorder, pressKeys } = scriptedRace(header);
  while (race.ticks < 300) {
    pressKeys();
    race.tick();
  }
  const log = recorder.toLog();
  const h = log.h;

  test.each([
    ['nothing at all', null, 'not a ZNK input log'],
    ['a foreign magic', { ...log, m: 'ZNK2' }, 'not a ZNK input log'],
    ['no header', { ...log, h: undefined }, 'log was recorded under rules v'],
    ['another version', { ...log, h: { ...h, v: RULES_VERSION - 1 } }, `log was recorded under rules v${RULES_VERSION - 1}, this build is v${RULES_VERSION}`],
    ['a version that only looks right', { ...log, h: { ...h, v: String(RULES_VERSION) } }, `log was recorded under rules v${RULES_VERSION}`],
    ['no ticks', { ...log, n: 0 }, 'implausible tick count: 0'],
    ['a word for a number', { ...log, n: 'many' }, 'implausible tick count: many'],
    ['more than twelve minutes', { ...log, n: 43_201 }, 'implausible tick count: 43201'],
    ['a lane cut short', { ...log, i: log.i!.slice(0, 8) }, 'input log shorter than declared'],
    ['a short steering lane', { ...log, s: log.s!.slice(0, 8) }, 'input log shorter than declared'],
    ['no steering', { ...log, s: undefined }, 'log v3 sem a faixa de direcao'],
    ['an unknown track', { ...log, h: { ...h, track: 'moon' } }, 'unknown track: moon'],
    ['an unknown driver', { ...log, h: { ...h, driver: 'dog' } }, 'unknown driver: dog'],
    ['a hundred thousand humans', { ...log, h: { ...h, humans: Array(1e5).fill('muzzo') } }, 'mais humanos do que vagas na grade'],
    ['a grid below zero', { ...log, h: { ...h, field: -1 } }, 'mais humanos do que vagas na grade'],
  ])('with %s is refused at once', (_, broken, message) => {
    const started = process.cpuUsage();
    expect(() => replay.replay(sim, content, broken)).toThrow(message);
    // Microseconds of our own work, however busy the machine is; running the race would take seconds.
    expect(process.cpuUsage(started).user).toBeLessThan(500_000);
  });

  test('for a field of a million cars gets the six that there are', () => {
    expect(replay.replay(sim, content, { ...log, h: { ...h, field: 1e6 } }).cars).toHaveLength(6);
  });

  const table = { ...log, h: { ...h, driver: 'muzzo', humans: ['muzzo', 'muzzo'] } };
  const lane = { n: log.n, i: log.i, s: log.s };
  test.each([
    ['no lanes', table, 'o log tem 0 faixas para 2 humanos'],
    ['a lane missing', { ...table, p: [lane] }, 'o log tem 1 faixas para 2 humanos'],
    ['a lane longer than the race', { ...table, p: [lane, { ...lane, n: log.n + 1 }] }, 'faixa 1 com tamanho impossível'],
    ['a lane that cannot steer', { ...table, p: [{ n: 3, i: 'AAAA' }, lane] }, 'faixa 0 sem direção'],
    ['a lane that is none', { ...table, p: [null, lane] }, 'faixa 0 sem direção'],
  ])('of a table with %s is refused', (_, broken, message) => {
    expect(() => replay.replayMulti(sim, content, broken)).toThrow(message);
  });
});

test('a log broken at any one place is read as before or refused in one line', () => {
  const { race, recorder, pressKeys } = scriptedRace(header);
  while (race.ticks < 3) {
    pressKeys();
    race.tick();
  }
  const { n, i, s } = recorder.toLog();
  const whole = { m: 'ZNK1', n, i, s, p: [{ n, i, s }], h: { ...recorder.header, humans: ['luna'], upgradesPorVaga: [{ engine: 1 }] } };
  const places = ['m', 'n', 'i', 's', 'p', 'p.0', 'p.0.n', 'p.0.i', 'p.0.s', 'h', ...Object.keys(whole.h).map((key) => `h.${key}`), 'h.humans.0', 'h.upgradesPorVaga.0', 'h.upgradesPorVaga.0.engine', 'h.upgrades.engine'];
  const speechless = { toString: 1, valueOf: 1 };
  const broken = [null, 5, 'x'.repeat(1e6), [], speechless, [speechless], Array.from({ length: 1e5 }, () => ({ engine: 1 }))];
  const loud: string[] = [];
  for (const place of places) {
    for (const [index, value] of broken.entries()) {
      const log = structuredClone(whole);
      const path = place.split('.');
      const last = path.pop()!;
      Reflect.set(path.reduce<object>((at, key) => Reflect.get(at, key), log), last, value);
      const checks = [
        () => replay.replay(sim, content, log),
        () => replay.replayMulti(sim, content, log),
        () => replay.assertServerAuthoritative(log, whole.h),
      ];
      for (const check of checks) {
        try {
          check();
        } catch (error) {
          const { name, message } = error as Error;
          if (name !== 'Error' || message.length > 2000) loud.push(`${place} ← ${index}: ${name} ${message.slice(0, 60)}`);
        }
      }
    }
  }
  expect(loud).toEqual([]);
});

test('a table race runs once for all its humans, and one who leaves rolls to a stop', () => {
  const humans = ['muzzo', 'muzzo'];
  const { race, hero, heroes, recorder, pressKeys } = scriptedRace({ ...header, humans, laps: 1, field: 3 });
  while (!hero.finished) {
    pressKeys();
    race.tick();
  }
  const { n, i, s } = recorder.toLog();
  const log = { m: 'ZNK1', h: recorder.header, n, p: [{ n, i, s }, { n: 0, i: '', s: '' }] };
  const result = replay.replayMulti(sim, content, log);
  expect(result).toMatchObject({ decidida: true, humanosQueChegaram: 1, finished: false, fingerprint: sim.fingerprint(race) });
  expect(result.humanos).toMatchObject([
    { driver: 'muzzo', piloto: 'muzzo', finished: true, abandonou: false, timeMs: Math.round(hero.finishTime * 1000) },
    { driver: 'muzzo#1', piloto: 'muzzo', finished: false, abandonou: true, timeMs: null },
  ]);
  expect(heroes.map((car) => car.name)).toEqual([hero.name, `${hero.name} 2`]);
});

describe('the authority check', () => {
  const issued = { ...header, v: 20, upgrades: { engine: 2 } };
  const levels = { engine: 0, tires: 0, armor: 0, nitro: 0 };

  test.each([
    ['the issued race', {}],
    ['a seed equal below bit 32', { seed: header.seed + 2 ** 32 }],
    ['seats without levels', { upgradesPorVaga: [levels, levels] }],
  ])('accepts %s', (_, change) => {
    expect(replay.assertServerAuthoritative({ h: { ...issued, ...change } }, issued)).toBe(true);
  });

  test.each([
    ['another seed and track', { seed: 4, track: 'tokyo' }, {}, 'seed, track'],
    ['better tyres', { upgrades: { engine: 2, tires: 5 } }, {}, 'upgrade:tires'],
    ['levels for a seat that was issued none', { upgradesPorVaga: [{ engine: 5 }] }, {}, 'upgradesPorVaga:0:engine'],
    ['a seat that races with the levels of the header', { humans: ['muzzo'] }, { humans: ['muzzo'], upgradesPorVaga: [levels] }, 'upgradesPorVaga:0:engine'],
    ['more seats than issued', { upgradesPorVaga: [levels, levels] }, { upgradesPorVaga: [levels] }, 'upgradesPorVaga:tamanho'],
  ])('refuses %s', (_, change, issue, names) => {
    expect(() => replay.assertServerAuthoritative({ h: { ...issued, ...change } }, { ...issued, ...issue })).toThrow(
      `submitted race does not match the one paid for (${names})`,
    );
  });
});

test('a header takes one shape, whatever was sent', () => {
  const clean = replay.normaliseHeader({
    track: 'tokyo', driver: 'paws', seed: -1, field: '4', laps: 2.9, upgrades: { engine: 7, tires: -1, armor: 2.9, nitro: '3' },
  });
  expect(clean).toEqual({
    v: RULES_VERSION, track: 'tokyo', seed: 4294967295, driver: 'paws', field: 4, laps: 2, upgrades: { engine: 5, tires: 0, armor: 2, nitro: 3 },
  });
  expect(replay.normaliseHeader(clean)).toEqual(clean);
  const seats = replay.normaliseHeader({ humans: ['whale'], upgradesPorVaga: [{ engine: 5 }, { engine: 4 }], upgrades: { engine: 2 } });
  expect(seats).toMatchObject({ driver: 'whale', upgradesPorVaga: [{ engine: 5, tires: 0, armor: 0, nitro: 0 }] });
  expect(seats.upgradesPorVaga).toHaveLength(1);
});

test('input survives its bytes', () => {
  expect([0.3333, 2, -1, 'left', -0.5 / 127].map(replay.quantSteer)).toEqual([42 / 127, 1, -1, 0, -0]);
  for (const steer of [-1, -64 / 127, 0, 1 / 127, 1]) expect(replay.byteToSteer(replay.steerToByte(steer))).toBe(steer);
  for (const bytes of [[], [0], [1, 2], [255, 255, 255], [7, 0, 128, 254]]) {
    expect(replay.decodeBytes(replay.encodeBytes(bytes), bytes.length)).toEqual(bytes);
  }
  expect(replay.encodeBytes([256])).toBe('AA==');
  expect(replay.decodeBytes('A A\nA-A_', 1)).toEqual([0]);
});

test('a log of a race that a computer drove is never given out', () => {
  const bound = replay.buildRace(sim, content, header);
  bound.race.ais.push(new sim.AiDriver(bound.hero, 0.9, new sim.Rng(1)));
  const early = new replay.Recorder(bound.race, bound.hero, header);
  const { race, hero, recorder } = scriptedRace(header);
  race.tick();
  race.ais.push(new sim.AiDriver(hero, 0.9, new sim.Rng(1)));
  for (const late of [early, recorder]) {
    expect(() => late.toLog()).toThrow('input log is not valid for settlement: hero-is-ai');
  }
});
