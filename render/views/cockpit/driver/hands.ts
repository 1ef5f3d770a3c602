// The driver's gloves on the steering wheel: what the thumbs press, and when the right hand leaves for the gear lever.

import { clamp, smoothstep } from '../../../../maths/numbers.ts';
import type { Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import type { InteriorCar } from '../../interior/car.ts';
import { lit } from '../../interior/light.ts';
import { isAutomatic } from '../cabins.ts';
import { stepOf, type HandState } from '../state.ts';
import { alvoAlav, isAt, marcaAlav } from './lever-place.ts';
import { imMao, MAOS, type HandsArt } from './sprites.ts';

export interface HandsFrame {
  D: HandsArt;
  /** The picture that is shown. */
  est: HandState;
  /** The right hand: its way to the knob, and how far it has let go of the wheel. */
  f: number;
  foraD: number;
}

/** Seconds that a thumb stays on a button, and a finger on a paddle. */
const PRESS = { store: 0.3, nitro: 0.06, paddle: 0.22 };
/** Seconds for which the hand wants the knob: at a new gear, and while the lever moves. */
const GRIP = { gear: 0.1, moving: 0.05 };
/** Ways a second to the knob and back. */
const PACE = { go: 24, back: 13 };
/** Share of its way in which the hand leaves the wheel: no change of gear shows two right hands. */
const LETS_GO = 0.12;

export const suave = (a: number, b: number, t: number): number => smoothstep(clamp((t - a) / (b - a), 0, 1));

export function passoDedos(key: string, { drops, ammo, boosting }: InteriorCar): void {
  const now = cam.tempo;
  const P = cam.painel;
  const gear = isAutomatic(key) && P?.sel === 'D' ? Number.parseInt(P.mcR, 10) : NaN;
  const hands = (cam.dedos ??= { e: 'neutro', d: 'neutro', te: 0, td: 0, drops, ammo, mc: gear });
  const left = (e: HandState, seconds: number): void => void Object.assign(hands, { e, te: now + seconds });
  const right = (d: HandState, seconds: number): void => void Object.assign(hands, { d, td: now + seconds });
  if (drops < hands.drops) left('mina', PRESS.store);
  if (ammo < hands.ammo) right('missil', PRESS.store);
  const busy = now < hands.td && (hands.d === 'missil' || hands.d === 'sobe');
  if (boosting && !busy) right('nitro', PRESS.nitro);
  if (gear > hands.mc) right('sobe', PRESS.paddle);
  if (gear < hands.mc) left('desce', PRESS.paddle);
  if (gear) hands.mc = gear;
  Object.assign(hands, { drops, ammo });
  if (now >= hands.te) hands.e = 'neutro';
  if (now >= hands.td) hands.d = 'neutro';
}

export function passoMao(key: string): void {
  const now = cam.tempo;
  const mark = marcaAlav(key, cam.painel);
  const hand = (cam.mao ??= { f: 0, mc: mark, ate: 0, t: now });
  const dt = stepOf(hand, now);
  if (mark !== hand.mc) Object.assign(hand, { mc: mark, ate: now + GRIP.gear });
  const moving = cam.alavanca && !isAt(cam.alavanca, alvoAlav(key, cam.painel));
  if (moving && hand.f > 0.5) hand.ate = Math.max(hand.ate, now + GRIP.moving);
  hand.f = clamp(hand.f + dt * (now < hand.ate ? PACE.go : -PACE.back), 0, 1);
}

/** Moves the hands on. Null while their pictures are missing. */
export function maosPrep(key: string, hero: InteriorCar): HandsFrame | null {
  const D = MAOS()?.[key];
  if (!D) return null;
  // All at once, so that the first press shows too.
  const here = D.estados.filter((state) => imMao(key, state));
  const others = ['semd', 'ante-e', 'ante-d'].map((part) => imMao(key, part));
  if (!here.includes('neutro') || others.includes(null)) return null;
  passoDedos(key, hero);
  passoMao(key);
  const { e, d } = cam.dedos!;
  const wanted = d === 'neutro' ? e : d;
  const f = cam.bola ? smoothstep(cam.mao!.f) : 0;
  return { D, est: here.includes(wanted) ? wanted : 'neutro', f, foraD: suave(0, LETS_GO, f) };
}

/** The wheel with the gloves on it, around the hub. */
export function volanteComMaos(g: Context, key: string, vw: number, vh: number, { D: { bake }, est, foraD }: HandsFrame): void {
  const draw = (name: string): void =>
    g.drawImage(lit(imMao(key, name)!, bake.w * vw), (bake.x - 0.5) * vw, (bake.y - 0.5) * vh, bake.w * vw, bake.h * vh);
  if (foraD > 0.01) draw('semd');
  if (foraD >= 0.99) return;
  const before = g.globalAlpha;
  g.globalAlpha = before * (1 - foraD);
  draw(est);
  g.globalAlpha = before;
}
