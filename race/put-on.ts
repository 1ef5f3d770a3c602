// Puts a race on the page. Every kind of race comes this way, and leaves by take-off.ts.
import { audio } from '../audio/audio.ts';
import { content } from '../content/content.ts';
import type { BuiltRace } from '../sim/builder.ts';
import type { Recorder } from '../sim/recorder.ts';
import { semErro } from '../ui/attempt.ts';
import { inTurn, lookAt } from '../ui/load-order.ts';
import { element, isTouch } from '../ui/page.ts';
import { resetEvents } from './events/events.ts';
import { aquecerVozes } from './events/speech.ts';
import { raceHooks } from './hooks.ts';
import { resetHud } from './hud/hud.ts';
import { buscarCoroas, marcarCoroas } from './identity.ts';
import { goFullscreen } from './input/fullscreen.ts';
import { clearInput } from './input/input.ts';
import { thumbsDrive } from './input/touch.ts';
import type { RaceKind } from './kinds/kind.ts';
import { agendaLoop } from './loop.ts';
import { layOutPlace } from './place.ts';
import { state } from './state.ts';

/** Milliseconds after the start at which the song's title is shown. */
const TITLE_DELAY = 2600;

interface Entrance {
  kind: RaceKind;
  built: BuiltRace;
  /** The player's car. */
  hero: BuiltRace['hero'];
  /** Writes the player's log; null where somebody else keeps it. */
  recorder: Recorder | null;
}

/** Everything of the race before is forgotten. The first frame comes later, so the caller may still set what it needs. */
export function putRaceOn({ kind, built, hero, recorder }: Entrance): void {
  const { race, track, header, def } = built;
  semErro(() => globalThis.ZNK_INTRO?.fechar(true));
  Object.assign(state, {
    kind,
    stage: def.id,
    race,
    track,
    hero,
    recorder,
    raceHeader: header,
    seed: header.seed,
    running: true,
    paused: false,
    intro: false,
    ready: false,
    endBeat: null,
    hitStop: 0,
    dtDraw: 0,
    ultDesenho: 0,
    ultPausa: 0,
    quadroFinal: null,
    vencedorNome: '',
    bonusPendente: null,
  } satisfies Partial<typeof state>);
  semErro(aquecerVozes);
  semErro(() => marcarCoroas(race.cars));
  void buscarCoroas();
  resetEvents();

  raceHooks.starts();
  element('hud').classList.add('on');
  element('app').classList.add('waiting');
  resetHud(`${def.name.toUpperCase()} · ${def.subtitle}`, race.laps);
  element('touch').classList.toggle('on', thumbsDrive());
  if (isTouch()) goFullscreen(false);
  clearInput();
  state.last = performance.now();

  semErro(() => {
    audio.resume();
    audio.engineProfile(hero.cfg.id);
    audio.startEngine();
    audio.startTyres();
  });
  agendaLoop();
  lookAt('race');
  void layOutPlace(built, hero);
  void inTurn('grid', async () => {
    if (state.race === race && state.running) semErro(() => playMusic(built, kind));
  });
}

/** The track's recorded song; without it, the synthesised one. */
function playMusic({ race, def }: BuiltRace, kind: RaceKind): void {
  const name = (song: string | undefined): void => {
    if (song) kind.song?.(song);
  };
  const { url, trim, title } = content.musicFor(def);
  let song = title;
  if (!audio.playRecorded(url, trim, () => name(audio.playTrack(def.id)))) {
    audio.playTrack(def.id);
    song = audio.trackName(def.id);
  }
  setTimeout(() => {
    if (state.race === race && state.running) name(song);
  }, TITLE_DELAY);
}
