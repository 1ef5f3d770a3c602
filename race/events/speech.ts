// Lets the cats speak: a bubble over the car and, near the player, a voice.
import { audio } from '../../audio/audio.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { T } from '../../ui/translate.ts';
import { renderer } from '../picture.ts';
import { state } from '../state.ts';
import { BARKS, BARKS_PADRAO, type Moment } from './lines.ts';

/** Seconds of race between two lines of one car; being wiped out is always worth a word. */
const BREATH = 2.2;
/** Metres, along both axes together, within which a voice is heard, and a shot at its full strength. */
const EARSHOT = 90;
const MOMENTS: readonly Moment[] = ['apanhou', 'explodiu', 'abateu'];

/** Race time of each car's last line. */
const ultimaFala = new Map<Vehicle, number>();

export function forgetSpeech(): void {
  ultimaFala.clear();
}

/** The number of each list's last line. */
const lastLine = new Map<readonly string[], number>();

/** The number of any line but the last one. */
function freshLine(lines: readonly string[]): number {
  const others = [...lines.keys()].filter((n) => n !== lastLine.get(lines));
  const n = others[Math.floor(Math.random() * others.length)] ?? 0;
  lastLine.set(lines, n);
  return n;
}

export const inEarshot = ({ x, z }: Vehicle): boolean =>
  state.hero !== null && Math.abs(x - state.hero.x) + Math.abs(z - state.hero.z) < EARSHOT;

export function falar(car: Vehicle | null, momento: Moment, color?: string): void {
  if (!car) return;
  const dying = momento === 'explodiu';
  const now = state.race?.time ?? 0;
  if (!dying && (car.wiped > 0 || now - (ultimaFala.get(car) ?? -99) < BREATH)) return;
  ultimaFala.set(car, now);

  const own = BARKS[car.id];
  const lines = own?.[momento] ?? BARKS_PADRAO[momento];
  const n = freshLine(lines);
  renderer.say(car, T(lines[n]!), color ?? car.color);

  if (!inEarshot(car)) return;
  if (own && audio.falaGravada(car.id, momento, n, car === state.hero)) return;
  audio.sfx.voice(car.id, momento === 'abateu' ? 'zombaria' : 'dor');
}

/** Loads the recorded lines of the player's driver. */
export function aquecerVozes(): void {
  const id = state.hero?.id;
  const lines = id && BARKS[id];
  if (!lines) return;
  for (const momento of MOMENTS) audio.preloadVoz(id, momento, lines[momento].length);
}
