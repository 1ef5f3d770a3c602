// The game's short effects, by name.
import { CAST } from '../content/drivers.ts';
import { blip, burst, chord } from './bursts.ts';
import { state } from './state.ts';

/** The drivers' chirps, for lines without a recording. */
const CHIRPS = Object.fromEntries(CAST.map(({ id, chirp }) => [id, chirp]));

/** How a chirp bends: pain falls, mockery rises. */
const MOODS: Record<string, number> = { dor: 0.8, zombaria: 1.22 };

const PICKUPS: Record<string, () => void> = {
  ammo() {
    blip([1500, 1100], 0.05, 'square', 0.17, 'pickup');
    burst({ f0: 2600, f1: 1400, dur: 0.05, gain: 0.12, filter: 'highpass' }, 'pickup');
  },
  drop: () => blip([300, 190], 0.13, 'triangle', 0.2, 'pickup'),
  nitro() {
    burst({ f0: 420, f1: 3200, dur: 0.32, gain: 0.2, filter: 'bandpass', q: 4 }, 'pickup');
    blip([784, 1046, 1568], 0.1, 'square', 0.13, 'pickup');
  },
  repair: () => blip([523, 659, 784, 1046], 0.16, 'triangle', 0.18, 'pickup'),
  armor() {
    blip([330, 392], 0.12, 'square', 0.19, 'pickup');
    burst({ f0: 1200, f1: 300, dur: 0.12, gain: 0.14 }, 'pickup');
  },
  shield: () => blip([1318, 1760, 2093, 2637], 0.13, 'sine', 0.16, 'pickup'),
  muzzo() {
    blip([1046, 1568, 2093], 0.09, 'square', 0.2, 'pickup');
    blip([2093, 2637], 0.16, 'sine', 0.1, 'pickup');
  },
};

export const sfx = {
  fire(near = true) {
    const loud = near ? 'fire' : undefined;
    burst({ f0: 5200, f1: 380, dur: 0.3, gain: 0.34, filter: 'bandpass', q: 2 }, loud);
    blip([880, 520], 0.09, 'sawtooth', 0.16, loud);
  },
  drop: () => blip([300, 200], 0.1, 'square', 0.18),
  wipeout() {
    burst({ f0: 2600, f1: 50, dur: 1, gain: 0.7 }, 'wipeout');
    blip([200, 150, 100, 70], 0.18, 'sawtooth', 0.25, 'wipeout');
  },
  hit: () => burst({ f0: 900, f1: 200, dur: 0.16, gain: 0.3 }, 'hit'),
  /** `f` from 0 to 1 says how hard the wall is touched. */
  scrape: (f: number) =>
    burst({ f0: 2600, f1: 1400, dur: 0.1 + 0.14 * f, gain: 0.06 + 0.13 * f, filter: 'bandpass', q: 1.4 }, 'crash'),
  crash() {
    burst({ f0: 1400, f1: 90, dur: 0.42, gain: 0.48 }, 'crash');
    blip([140, 96], 0.18, 'sawtooth', 0.24, 'crash');
  },
  pickup(kind = '') {
    const sound = PICKUPS[kind] ?? (() => blip([880, 1175, 1568], 0.09, 'square', 0.16, 'pickup'));
    sound();
  },
  voice(driverId: string, mood = '') {
    const [pitch, wave] = CHIRPS[driverId] ?? CHIRPS.muzzo!;
    const bend = MOODS[mood] ?? 1;
    // At a card table nothing drowns it.
    blip([pitch, pitch * bend, pitch * bend ** 2], 0.085, wave, 0.13, state.engine ? 'chirp' : undefined);
  },
  nitro: () => burst({ f0: 300, f1: 5000, dur: 0.45, gain: 0.22, filter: 'bandpass', q: 3 }, 'nitro'),
  jump: () => blip([440, 660, 880], 0.1, 'triangle', 0.18),
  /** Seconds left on the start lights; 0 is the green. */
  count: (n: number) => (n > 0 ? blip([660], 0.14, 'square', 0.28) : blip([1320], 0.42, 'square', 0.28)),
  lap: () => blip([784, 1046], 0.14, 'square', 0.2),
  win() {
    blip([523, 659, 784, 1046, 1318], 0.16, 'square', 0.24, 'finish');
    chord([262, 523, 659, 784, 1046], 0.56, 2.4, 'sawtooth', 0.14, 'finish');
  },
  lose() {
    blip([392, 349, 294, 233], 0.22, 'sawtooth', 0.22, 'finish');
    chord([196, 233, 294, 392], 0.62, 2, 'sawtooth', 0.18, 'finish');
  },
  ui: () => blip([1200], 0.05, 'square', 0.1),
  /** Small change, or the second and third place's prize. */
  coin(podium = false) {
    blip([1046, 1568], 0.1, 'square', 0.18, podium ? 'finish' : undefined);
    if (podium) chord([262, 392, 523, 659, 784], 0.14, 2, 'sawtooth', 0.14, 'finish');
  },
};
