// Listens to every sound that the engine makes itself.
import { expect, test } from 'vitest';
import type * as Lab from './audio-lab.ts';
import { loadSource, openPage } from './page.ts';

declare const unit: typeof Lab;

const lab = async () => {
  const page = await openPage('/silence');
  await loadSource(page, 'tests/browser/audio-lab.ts');
  return page;
};

/** Each effect with the pitch that it begins with; noise has a range. */
const EFFECTS: [name: string, args: unknown[], pitch: number, highest?: number][] = [
  ['fire', [], 880],
  ['drop', [], 300],
  ['wipeout', [], 60, 2600],
  ['hit', [], 60, 1200],
  ['scrape', [0], 1000, 4000],
  ['scrape', [1], 1000, 4000],
  ['crash', [], 60, 1400],
  ['pickup', [], 880],
  ['pickup', ['ammo'], 1500],
  ['pickup', ['drop'], 300],
  ['pickup', ['nitro'], 784],
  ['pickup', ['repair'], 523],
  ['pickup', ['armor'], 330],
  ['pickup', ['shield'], 1318],
  ['pickup', ['muzzo'], 1046],
  ['voice', ['luna', 'zombaria'], 520],
  ['voice', ['nobody'], 300],
  ['nitro', [], 200, 900],
  ['jump', [], 440],
  ['count', [3], 660],
  ['count', [0], 1320],
  ['lap', [], 784],
  ['ui', [], 1200],
  ['coin', [], 1046],
  ['trovao', [0.2], 60, 4000],
  ['blowoff', [1], 60, 9000],
  ['shift', [true], 60, 4000],
  ['shift', [false], 60, 4000],
  ['win', [], 523],
  ['coin', [true], 1046],
  ['lose', [], 392],
];

test('every effect sounds at its pitch, unclipped', async () => {
  const page = await lab();
  const heard = await page.evaluate(async (effects) => {
    const { audio, loudest, peak, RATE, record } = unit;
    const operations = { ...audio, ...audio.sfx } as unknown as Record<string, (...args: unknown[]) => void>;
    // The first second is the tyres': a compressor that has heard nothing yet swallows the first sound.
    const sound = await record(effects.length + 1, 2, (n) => {
      const [name, args] = effects[n / 2 - 1] ?? ['startTyres', []];
      if (n % 2 === 0) operations[name]!(...args);
      // The ends of a race are longer than their second.
      else if (n / 2 > effects.length - 3) audio.hush();
    });
    return effects.map((_, i) => {
      const part = sound.subarray((i + 1) * RATE, (i + 1.9) * RATE);
      return { pitch: loudest(part.subarray(0, 0.06 * RATE)), peak: peak(part) };
    });
  }, EFFECTS);

  for (const [i, [name, args, lowest, highest = lowest]] of EFFECTS.entries()) {
    const { pitch, peak } = heard[i]!;
    const label = `${name}(${args.join()})`;
    expect.soft(peak, label).toBeGreaterThan(0.005);
    expect.soft(peak, label).toBeLessThan(0.9);
    expect.soft(pitch, label).toBeGreaterThan(0.95 * lowest);
    expect.soft(pitch, label).toBeLessThan(1.05 * highest);
  }
});

test('fight, prizes and gears are heard over the engine, the end of a race most of all, and nothing clips', async () => {
  const page = await lab();
  const { levels, loudest } = await page.evaluate(async () => {
    const { audio, onSmallSpeakers, peak, RATE, record } = unit;
    const { coin, crash, fire, hit, lose, nitro, pickup, win, wipeout } = audio.sfx;
    const slide = (): void => audio.tyreState(1, 40, true);
    const drive = (): void => {
      audio.startEngine();
      audio.engineState(0.7, 1, true, 2);
    };
    const fight = (): void => [drive, slide, crash, fire, hit].forEach((sound) => sound());
    const podium = (): void => coin(true);
    const earn = (): void => pickup('repair');
    const change = (): void => audio.shift(true);
    const sounds = { silence: audio.startTyres, drive, slide, crash, fire, hit, nitro, wipeout, earn, change, fight, win, podium, lose };
    // Two seconds each: the one sounds, the other is for its end.
    const heard = await record(2 * Object.keys(sounds).length, 1, (n) => {
      if (n % 2 === 0) return Object.values(sounds)[n / 2]!();
      audio.tyreState(0, 0, false);
      audio.stopEngine();
    });
    const part = (i: number): Float32Array => heard.subarray(2 * i * RATE, (2 * i + 1) * RATE);
    const levels = Object.fromEntries(Object.keys(sounds).map((name, i) => [name, onSmallSpeakers(part(i))]));
    return { levels, loudest: peak(heard) };
  });
  for (const name of ['slide', 'crash', 'fire', 'hit', 'nitro', 'wipeout']) {
    expect.soft(levels[name]! - levels['drive']!, name).toBeGreaterThan(-3);
    expect.soft(levels[name]! - levels['drive']!, name).toBeLessThan(12);
  }
  for (const name of ['earn', 'change']) expect.soft(levels[name]! - levels['drive']!, name).toBeGreaterThan(-6);
  for (const name of ['win', 'podium', 'lose']) expect.soft(levels[name]!, name).toBeGreaterThan(levels['fight']!);
  expect(loudest).toBeLessThan(1);
});

test('an engine climbs through each gear, drops at the shift and grows louder with load', async () => {
  const page = await lab();
  const cars = await page.evaluate(async () => {
    const { audio, peak, RATE, record, repetition } = unit;
    const names = ['revolto', 'phantom', 'blade', 'vice', 'ronin', 'aurum'];
    /** Position within the gear, throttle, gear. */
    const states: [number, number, number][] = [[0, 0, 0], [1, 1, 0], [0.4, 1, 1], [1, 1, 4]];
    const FPS = 20;
    const HOLD = 0.6;
    const cases = names.flatMap((name) => states.map((state) => ({ name, state })));
    const expected: number[] = [];
    const sound = await record(cases.length * HOLD, FPS, (n) => {
      const { name, state } = cases[Math.floor(n / (FPS * HOLD))]!;
      const [rpm, load, gear] = state;
      audio.engineProfile(name);
      audio.startEngine();
      audio.engineState(rpm, load, false, gear);
      const { f0, gs, span, vk = 0 } = audio.perfil;
      expected[Math.floor(n / (FPS * HOLD))] = (f0 + gear * gs + rpm * span) * (rpm === 1 ? 1 + vk : 1);
    });
    return cases.map(({ name, state }, i) => {
      const part = sound.subarray((i + 0.5) * HOLD * RATE, (i + 1) * HOLD * RATE);
      // The sub-octave makes the whole repeat at half the pitch.
      return { name, state, error: (2 * repetition(part, expected[i]! / 2)) / expected[i]!, peak: peak(part) };
    });
  });
  for (const { name, state, error, peak } of cars) {
    const label = `${name} at ${state.join()}`;
    expect.soft(error, label).toBeCloseTo(1, 1);
    expect.soft(peak, label).toBeGreaterThan(state[1] ? 0.1 : 0.02);
    expect.soft(peak, label).toBeLessThan(0.9);
  }
});

test('every synthesised song sounds in its key for all its four bars', async () => {
  const page = await lab();
  const songs = await page.evaluate(async () => {
    const { audio, peak, RATE, record, strength } = unit;
    const names = Object.keys(audio.SETLIST);
    const SLOT = 8;
    const FPS = 4;
    let schedule = (): void => {};
    globalThis.setInterval = ((tick: () => void) => {
      schedule = tick;
      return 1;
    }) as unknown as typeof setInterval;
    const sound = await record(names.length * SLOT, FPS, (n) => {
      if (n % (SLOT * FPS) === 0) audio.playTrack(names[n / (SLOT * FPS)]!);
      schedule();
    });
    return names.map((name, i) => {
      const { bpm, root } = audio.SETLIST[name]!;
      const fourBars = (4 * 4 * 60) / bpm;
      const part = sound.subarray(i * SLOT * RATE, (i * SLOT + fourBars) * RATE);
      /** Loudness over the song of the note `n` semitones above the key, high enough to be clear of the drums. */
      const note = (n: number): number => {
        let sum = 0;
        for (let at = 0; at < part.length; at += RATE / 4) {
          sum += strength(part.subarray(at, at + RATE / 4), 55 * 2 ** ((root + 24 + n) / 12)) ** 2;
        }
        return sum;
      };
      // No song has a tritone over its key.
      return { name, peak: peak(part), key: note(0) / note(6) };
    });
  });
  for (const { name, peak, key } of songs) {
    expect.soft(peak, name).toBeGreaterThan(0.2);
    expect.soft(peak, name).toBeLessThan(0.9);
    expect.soft(key, name).toBeGreaterThan(4);
  }
});
