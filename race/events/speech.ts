// Lets the cats speak: a bubble over the car and, near the player, a voice.
import { audio } from '../../audio/audio.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { T } from '../../ui/translate.ts';
import { renderer } from '../picture.ts';
import { state } from '../state.ts';
import { BARKS, BARKS_PADRAO, type Moment } from './lines.ts';

/** Seconds of race between two lines of one car; being wiped out is always worth a word. */
const BREATH = 2.2;
/** Metres, along both axes together, within which a voice is heard. */
const EARSHOT = 90;
const MOMENTS: readonly Moment[] = ['apanhou', 'explodiu', 'abateu'];

/** Race time of each car's last line. */
const ultimaFala = new Map<Vehicle, number>();

export function forgetSpeech(): void {
  ultimaFala.clear();
}

export function falar(car: Vehicle | null, momento: Moment, color?: string): void {
  if (!car) return;
  const dying = momento === 'explodiu';
  const now = state.race?.time ?? 0;
  if (!dying && (car.wiped > 0 || now - (ultimaFala.get(car) ?? -99) < BREATH)) return;
  ultimaFala.set(car, now);

  const own = BARKS[car.id];
  const lines = own?.[momento] ?? BARKS_PADRAO[momento];
  const n = Math.floor(Math.random() * lines.length);
  renderer.say(car, T(lines[n]!), color ?? car.color);

  const { hero } = state;
  if (!hero || Math.abs(car.x - hero.x) + Math.abs(car.z - hero.z) >= EARSHOT) return;
  if (own && audio.falaGravada(car.id, momento, n, car === hero)) return;
  audio.sfx.voice(car.id, momento === 'abateu' ? 'zombaria' : 'dor');
}

/** Loads the recorded lines of the player's driver. */
export function aquecerVozes(): void {
  const id = state.hero?.id;
  const lines = id && BARKS[id];
  if (!lines) return;
  for (const momento of MOMENTS) audio.preloadVoz(id, momento, lines[momento].length);
}
