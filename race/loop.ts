// The frames of a race: input, simulation, events, picture, one after the other and one at a time.
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { handleEvents } from './events/events.ts';
import { driveAudio } from './events/race-audio.ts';
import { drawHud } from './hud/hud.ts';
import { drawMinimap } from './hud/minimap.ts';
import { drawStandings } from './hud/standings.ts';
import { readInput } from './input/input.ts';
import type { RaceKind } from './kinds/kind.ts';
import { lookAt } from '../ui/load-order.ts';
import { renderer } from './picture.ts';
import { tellLoading } from './place.ts';
import { state } from './state.ts';

/** Seconds that the player watches the own car after its flag. */
const END_BEAT = 1.5;
/**
 * The longest frame that counts, in seconds: a stutter must not throw the car off the road. Before the green light it
 * throws nobody, and a picture may take its time; nor does it where the server moves the cars, whatever frames there are.
 */
const MAX_FRAME = { driving: 0.05, waiting: 0.5 };
/** Milliseconds between two pictures: while paused, and under the renderer's cap of 30 a second. */
const PAUSED_GAP = 120;
const CAPPED_GAP = 27;
const MOST_ERRORS = 5;

let loopAgendado = false;
let loopErros = 0;

/** Asks for the next frame, unless one is on its way. */
export function agendaLoop(): void {
  if (loopAgendado) return;
  loopAgendado = true;
  requestAnimationFrame((now) => {
    loopAgendado = false;
    loop(now);
  });
}

/** One bad frame never freezes the race. */
function loop(now: number): void {
  try {
    loopCore(now);
  } catch (error) {
    if (loopErros++ < MOST_ERRORS) console.error('loop', error);
  }
  if (state.running) agendaLoop();
}

function loopCore(now: number): void {
  const { kind, race, hero } = state;
  if (!state.running || !kind || !race || !hero) return;
  globalThis.ZNK_PERF?.quadro(now);

  // A frame may carry a time from before the moment at which the clock was set.
  const longest = MAX_FRAME[kind.pausable && race.state !== 'countdown' ? 'driving' : 'waiting'];
  const dt = Math.max(0, Math.min(longest, (now - state.last) / 1000));
  state.last = now;
  if (state.covered && kind.pausable) return;
  if (!state.paused && !state.intro && (state.ready || !kind.pausable)) {
    step(kind, race, hero, dt);
    if (state.endBeat !== null && state.endBeat <= 0) return kind.end();
  }

  if (!state.ready) {
    if (!state.intro) tellLoading();
    return;
  }

  if (state.paused) {
    if (now - state.ultPausa < PAUSED_GAP) return;
    state.ultPausa = now;
  }
  // While paused the picture stands still.
  if (!state.paused) state.dtDraw += dt;
  if (renderer.cap30 && !state.paused && state.ultDesenho !== 0 && now - state.ultDesenho < CAPPED_GAP) {
    renderer.assaFolga();
    return;
  }
  inHand(kind, race, hero, () => draw(race, hero, now));
}

function inHand(kind: RaceKind, race: Race, hero: Vehicle, show: () => void): void {
  if (kind.withHands) kind.withHands(race, hero, show);
  else show();
}

/** Moves the race on by the time that has passed. */
function step(kind: RaceKind, race: Race, hero: Vehicle, dt: number): void {
  if (!globalThis.ZNK_AUTO) readInput(hero);
  const waited = race.state === 'countdown';
  kind.advance(race, dt);
  // The green light: what a race can begin without is on its way from now on.
  if (waited && race.state !== 'countdown') lookAt('road');
  handleEvents();
  inHand(kind, race, hero, () => driveAudio(dt));
  if (state.endBeat === null && (hero.finished || race.state === 'finished')) {
    state.endBeat = END_BEAT;
    kind.flag?.();
  }
  if (state.endBeat !== null) state.endBeat -= dt;
}

function draw(race: Race, hero: Vehicle, now: number): void {
  const dt = state.dtDraw;
  state.dtDraw = 0;
  state.ultDesenho = now;
  const began = performance.now();
  renderer.draw(race, hero, dt);
  drawHud(dt);
  drawMinimap();
  drawStandings();
  if (!state.paused) renderer.custoQuadro(performance.now() - began);
}
