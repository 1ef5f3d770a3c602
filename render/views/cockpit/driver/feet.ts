// The driver's boots on the pedals.

import { clamp, smoothstep } from '../../../../maths/numbers.ts';
import type { Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import type { InteriorCar } from '../../interior/car.ts';
import { lit, type InsidePicture } from '../../interior/light.ts';
import { CABINS, type Placing } from '../cabins.ts';
import { stepOf } from '../state.ts';
import { imPil, PIL, type Piece } from './sprites.ts';

/** Ways a second: between the right pedals, onto the clutch, and slowly off it after the start. */
const PACE = { right: 9, left: 12, release: 2.2 };
/** Throttle and brake while the lights are red; an automatic in gear is held. */
const WAITING = { clutch: [1, 0], automatic: [0, 0.8] } as const;
/** Pixels from the clutch to where the left foot rests. */
const REST = [-92, 22] as const;

export function pes(g: Context, key: string, at: Placing, hero: InteriorCar): void {
  const pieces = PIL()?.[key];
  const pedals = CABINS[key]?.pedals;
  const right = imPil(key, 'pe-d');
  const left = imPil(key, 'pe-e');
  if (!pieces || !pedals || !right || !left) return;
  const { emb, freio, acel, bota, descanso } = pedals;
  const starting = cam.painel?.larg === 1;
  const input = [clamp(hero.input.throttle ?? 0, 0, 1), clamp(hero.input.brake ?? 0, 0, 1)] as const;
  // While starting, the pedals ignore the player's input. The brake is held only without a clutch
  // pedal and with the selector at D.
  const [throttle, brake] = !starting ? input : !emb && cam.painel?.sel === 'D' ? WAITING.automatic : WAITING.clutch;

  // Kept on `cam` between frames: `d` runs from throttle 0 to brake 1, `e` from rest 0 to clutch
  // 1.
  const feet = (cam.pes ??= { d: 0, e: 0, t: cam.tempo, solta: false });
  const dt = stepOf(feet, cam.tempo);
  const towards = (from: number, to: number, most: number): number => from + clamp(to - from, -most, most);
  // Outside the start the clutch follows the right hand, and goes down once that is a quarter of
  // the way to the knob.
  const clutch = emb !== null && (starting || (cam.mao?.f ?? 0) > 0.25);
  feet.d = towards(feet.d, brake > 0.05 ? 1 : 0, PACE.right * dt);
  feet.e = towards(feet.e, clutch ? 1 : 0, (!clutch && feet.solta ? PACE.release : PACE.left) * dt);
  // Set by the start and kept until the foot is nearly up, so only that release is slow; later
  // gear changes use the quick pace.
  feet.solta = starting || (feet.solta && feet.e > 0.02);

  const boot = (im: InsidePicture, { lp, t }: Piece, x: number, y: number, press: number, lift: number): void => {
    const w = ((bota * at.k) / lp) * (1 - 0.05 * press + 0.07 * lift);
    const h = (w * im.naturalHeight) / im.naturalWidth;
    g.drawImage(lit(im, w), at.x + x * at.k - t![0] * w, at.y + (y - 9 * press + 10 * lift) * at.k - t![1] * h, w, h);
  };
  // A cabin without a clutch must give `descanso`, as there is no pedal to measure from.
  const rest = descanso ?? [emb![0] + REST[0], emb![1] + REST[1]];
  const e = smoothstep(feet.e);
  const on = emb ?? rest;
  // The sine is 0 at both ends, so the boot lifts only on its way.
  boot(left, pieces['pe-e'], rest[0] + (on[0] - rest[0]) * e, rest[1] + (on[1] - rest[1]) * e, e, 0.6 * Math.sin(Math.PI * feet.e));
  const d = smoothstep(feet.d);
  // Pressure fades out before the foot changes pedals: at 0.25 half the throttle is left, at 0.5
  // nothing, at 0.75 half the brake is on.
  const press = d < 0.5 ? throttle * (1 - 2 * d) : brake * (2 * d - 1);
  boot(right, pieces['pe-d'], acel[0] + (freio[0] - acel[0]) * d, acel[1] + (freio[1] - acel[1]) * d, press, Math.sin(Math.PI * feet.d));
}
