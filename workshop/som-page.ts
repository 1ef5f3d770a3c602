// Development page: every sound of the game by a click, with a level meter.
import '../ui/ui.css';
import './som-page.css';
import { content } from '../content/content.ts';
import { demoRace } from './demo-race.ts';
import { driveAudio, forgetSounds } from '../race/events/race-audio.ts';
import { BARKS, type Moment } from '../race/events/lines.ts';
import { state } from '../race/state.ts';
import { h, type Child } from '../ui/h.ts';
import { toast } from '../ui/toast.ts';
import { audio } from '../audio/audio.ts';

/**
 * Each kind becomes a button of its own in EFFECTS, so "ammo" is listed there as "pickup ammo".
 */
const PICKUPS = ['ammo', 'drop', 'nitro', 'repair', 'armor', 'shield', 'muzzo'];
/**
 * Taken off their object, these are called bare from here on, so they must work without `this`.
 */
const { fire, drop, wipeout, hit, crash, nitro, jump, lap, win, lose, ui, coin, scrape, count, pickup, voice } = audio.sfx;

/**
 * The keys are the labels of the buttons, in this order. Entries given by name alone run without
 * arguments and so sound with their defaults; the arrows below pass the variants.
 */
const EFFECTS: Record<string, () => void> = {
  fire, drop, wipeout, hit, crash, nitro, jump, lap, win, lose, ui, coin,
  'fire, far': () => fire(false),
  'second place': () => coin(true),
  'scrape, light': () => scrape(0),
  'scrape, hard': () => scrape(1),
  'count 3': () => count(3),
  'count 0': () => count(0),
  'shift up': () => audio.shift(true),
  'shift down': () => audio.shift(false),
  'blow-off': () => audio.blowoff(1),
  'exhaust pop': () => audio.pop(0.8),
  'thunder, near': () => audio.trovao(0.1),
  'thunder, far': () => audio.trovao(0.9),
  ...Object.fromEntries(PICKUPS.map((kind) => [`pickup ${kind}`, () => pickup(kind)])),
};

/** The button of the song or the engine that sounds. */
let playing: HTMLElement | null = null;

/**
 * Brings the page back to rest. Clearing the race in `state` makes `frame` skip the driving part,
 * so the gauge keeps the texts set here until a car is clicked.
 */
function silence(): void {
  audio.stopMusic();
  audio.stopEngine();
  audio.stopTyres();
  state.race = state.hero = null;
  gear.textContent = '–';
  revs.style.width = '0';
  speed.textContent = 'Click a car';
  playing?.setAttribute('aria-pressed', 'false');
  playing = null;
}

/** Something that goes on until it is clicked again or another one is. */
function player(label: string, start: () => void): HTMLElement {
  const click = (): void => {
    // Has to be read before `silence`, which sets `playing` to null. Otherwise a second click on
    // the same button would start the sound again instead of ending it.
    const again = playing === button;
    silence();
    // Browsers let a page sound only after the user has acted, so this belongs inside the click.
    audio.resume();
    if (again) return;
    playing = button;
    button.setAttribute('aria-pressed', 'true');
    // Comes after `silence`, since `drive` fills the very `state` that `silence` empties.
    start();
  };
  const button = h('button', { class: 'ui-btn small', 'aria-pressed': 'false', on: { click } }, label);
  return button;
}

/**
 * Leaves `playing` alone, so an effect or a spoken line can be heard over a running engine or
 * song.
 */
function once(label: string, play: () => void): HTMLElement {
  const click = (): void => {
    audio.resume();
    play();
  };
  return h('button', { class: 'ui-btn small', on: { click } }, label);
}

function recorded(title: string, url: string, trim: number): HTMLElement {
  return player(title, () => audio.playRecorded(url, trim, () => toast(`${title}: the file can't be played`, 'harm')));
}

/**
 * Cells come in threes: label, recorded, synthesised. Empty spans fill the corner of the heading
 * row and the end of the menu's row; without them all later cells would shift.
 */
function songs(): Child[] {
  const theme = content.menuMusic();
  const cities = Object.values(content.TRACKS).flatMap((track) => {
    const { url, title, trim } = content.musicFor(track);
    const synthesised = player(audio.trackName(track.id), () => audio.playTrack(track.id));
    return [h('span', { class: 'ui-label' }, track.name), recorded(title, url, trim), synthesised];
  });
  return [
    h('span'), h('span', { class: 'ui-label' }, 'Recorded'), h('span', { class: 'ui-label' }, 'Synthesised'),
    h('span', { class: 'ui-label' }, 'Menu'), recorded(theme.title, theme.url, theme.trim), h('span'),
    ...cities,
  ];
}

/** A race with the computer at the wheel, heard as the game lets it be heard. */
function drive(driver: string, car: string): void {
  const { race, hero } = demoRace({ driver, field: 1, track: 'sao-paulo' });
  // From the next frame on, `frame` finds the race here, advances it and lets `driveAudio` follow
  // it.
  Object.assign(state, { race, hero });
  forgetSounds();
  audio.engineProfile(car);
  audio.startEngine();
  audio.startTyres();
}

/**
 * `index` is the text's place in its BARKS list and also picks the recording, so the order of the
 * texts matters. If no recording plays, `voice` steps in, with one sound for "abateu" and another
 * for all other moments.
 */
function line(driver: string, moment: Moment, index: number, text: string): HTMLElement {
  return once(text, () => {
    if (!audio.falaGravada(driver, moment, index, true)) voice(driver, moment === 'abateu' ? 'zombaria' : 'dor');
  });
}

/**
 * Volumes are shares from 0 to 1, the slider counts in hundredths: 0.35 is shown as 35 and handed
 * back as 0.35. `set` is called without its object.
 */
function volume(label: string, start: number, set: (share: number) => void): HTMLElement {
  const input = (event: Event): void => {
    const slider = event.target as HTMLInputElement;
    slider.style.setProperty('--v', slider.value);
    set(Number(slider.value) / 100);
  };
  const value = Math.round(100 * start);
  const slider = h('input', { class: 'ui-slider', type: 'range', value, style: { '--v': value }, on: { input } });
  return h('label', { class: 'ui-label' }, label, slider);
}

const panel = (title: string, layout: string, ...children: Child[]): HTMLElement =>
  h('section', { class: 'ui-panel' }, h('h2', { class: 'ui-head' }, title), h('div', { class: layout }, children));

/**
 * These elements are kept in constants because `silence`, `showLevel` and `frame` write to them;
 * they must exist before the first of these runs.
 */
const loudness = h('i');
const peak = h('i');
const decibels = h('b', { class: 'ui-num' });
const gear = h('b', { class: 'ui-num' });
const revs = h('i');
const speed = h('span', { class: 'ui-label' });

const drivers = content.DRIVERS.map(({ id, name, car }) => player(name, () => drive(id, car)));
/**
 * Each driver needs an entry in BARKS, or building the page fails here.
 */
const lines = content.DRIVERS.map(({ id, name }) => {
  const moments = Object.entries(BARKS[id]!) as [Moment, readonly string[]][];
  return panel(name, 'grid', moments.flatMap(([moment, texts]) => texts.map((text, i) => line(id, moment, i, text))));
});

document.body.append(
  h('main', { id: 'sounds', class: 'screen on' },
    h('div', { class: 'ui-page' },
      h('header', null,
        h('h1', { class: 'ui-title' }, 'Sound'),
        h('div', { class: 'volumes' },
          volume('Music', audio.musicVol, audio.setMusicVol),
          volume('Effects', audio.sfxVol, audio.setSfxVol),
          volume('Voices', audio.voiceVol, audio.setVoiceVol),
        ),
        h('div', { class: 'level', role: 'img', 'aria-label': 'Level' },
          h('div', { class: 'meter armor' }, loudness),
          h('div', { class: 'meter' }, peak),
          decibels,
        ),
      ),
      h('div', { class: 'body' },
        h('div', { class: 'column' },
          panel('Songs', 'songs', songs()),
        ),
        h('div', { class: 'column' },
          panel('Engines', '',
            h('div', { class: 'grid' }, drivers),
            h('div', { class: 'gauge' }, gear, h('div', { class: 'meter' }, revs), speed),
          ),
          panel('Effects', 'grid', Object.entries(EFFECTS).map(([label, play]) => once(label, play))),
        ),
        h('div', { class: 'column' }, lines),
      ),
    ),
  ),
);

silence();

/**
 * Made once, on the first frame that finds the audio running, and then reused.
 */
let meter: AnalyserNode | undefined;
const samples = new Float32Array(2048);

function showLevel(): void {
  if (!audio.ctx || !audio.master) return;
  if (!meter) {
    meter = audio.ctx.createAnalyser();
    // A side branch: it only listens, and the master's other connections stay as they are.
    audio.master.connect(meter);
  }
  meter.getFloatTimeDomainData(samples);
  const power = samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length;
  const highest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  // The bars reach from -60 dB to full scale.
  const width = (level: number): string => `${Math.max(0, 100 + (2000 / 60) * Math.log10(level))}%`;
  // The root of the mean square. A level of 1 fills the bar, 0.1 is -20 dB and gives about 67%,
  // and 0.001 or less, even silence, gives 0%.
  loudness.style.width = width(Math.sqrt(power));
  peak.style.width = width(highest);
  // Below -60 dB a dash is shown, which also keeps the logarithm of zero out of the text. A peak
  // of 0.5 reads -6.0 dB.
  decibels.textContent = highest > 0.001 ? `${(20 * Math.log10(highest)).toFixed(1)} dB` : '–';
}

let before = performance.now();
function frame(now: number): void {
  // After a pause, as when the tab was hidden, the race moves on by 0.05 seconds at most instead
  // of catching up.
  const dt = Math.min(0.05, (now - before) / 1000);
  before = now;
  const { race, hero } = state;
  if (race && hero) {
    race.advance(dt);
    // Nothing on this page draws these effects, so they are dropped after each advance.
    race.fx.length = 0;
    driveAudio(dt);
    // Gears count from 0, so gear 0 is shown as 1.
    gear.textContent = String(hero.gear + 1);
    revs.style.width = `${100 * Math.min(1, hero.rpm)}%`;
    // From metres per second: 50 becomes 180 km/h.
    speed.textContent = `${Math.round(3.6 * hero.speed)} km/h`;
  }
  // Outside the condition, because songs and single effects move the meter without a race.
  showLevel();
  requestAnimationFrame(frame);
}
requestAnimationFrame(frame);
