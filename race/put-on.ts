// Puts a race on the page. Every kind of race comes this way, and leaves by take-off.ts.
import { audio } from '../audio/audio.ts';
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { BuiltRace } from '../sim/builder.ts';
import { announce } from './events/announcer.ts';
import { resetEvents } from './events/events.ts';
import { aquecerVozes } from './events/speech.ts';
import { resetHud } from './hud/hud.ts';
import { buscarCoroas, marcarCoroas } from './identity.ts';
import { goFullscreen } from './input/fullscreen.ts';
import { clearInput } from './input/input.ts';
import { agendaLoop } from './loop.ts';
import { allowMenuMusic } from '../screens/menu-music.ts';
import { garantirDeitado } from '../shell/orientation.ts';
import { element, isTouch } from '../ui/page.ts';
import { renderer } from './picture.ts';
import { show } from '../screens/screens.ts';
import { state } from './state.ts';

/** Milliseconds after the start at which the song's title is shown. */
const TITLE_DELAY = 2600;

/**
 * Shows a built race and lets it run. `def` gives it its colours, name and music, `hero` is the player's car.
 * The first frame comes later, so the caller may still set what it needs.
 */
export function putRaceOn({ race, track, header }: BuiltRace, hero: BuiltRace['hero'], def: TrackDef): void {
  Object.assign(state, {
    race,
    track,
    hero,
    raceHeader: header,
    seed: header.seed,
    running: true,
    paused: false,
    intro: false,
    endBeat: null,
    hitStop: 0,
    dtDraw: 0,
    ultDesenho: 0,
    _finalCalled: false,
  } satisfies Partial<typeof state>);
  aquecerVozes();
  marcarCoroas(race.cars);
  buscarCoroas();
  resetEvents();

  renderer.setTrack(track, def.palette);
  renderer.camInit = false;
  renderer.particles = [];

  show('');
  element('hud').classList.add('on');
  resetHud(`${def.name.toUpperCase()} · ${def.subtitle}`, race.laps);
  if (isTouch()) {
    element('touch').classList.add('on');
    goFullscreen();
  }
  clearInput();
  state.last = performance.now();

  audio.resume();
  allowMenuMusic();
  playMusic(def);
  audio.engineProfile(hero.cfg.id);
  audio.startEngine();
  audio.startTyres();
  garantirDeitado();
  agendaLoop();
}

/** The track's recorded song; without it, the synthesised one. */
function playMusic(def: TrackDef): void {
  const name = (song: string | undefined): void => {
    if (song) announce(`♪  ${song}`);
  };
  const { url, trim, title } = content.musicFor(def);
  let song = title;
  if (!audio.playRecorded(url, trim, () => name(audio.playTrack(def.id)))) {
    audio.playTrack(def.id);
    song = audio.trackName(def.id);
  }
  setTimeout(() => name(song), TITLE_DELAY);
}
