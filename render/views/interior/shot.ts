// The missile bay from close by: its state, the missile from behind, a shot a metre away.

import { baiaEstado, SMOKE_LIFE } from '../../cars/bay.ts';
import type { Bay, DrawnCar } from '../../cars/car-view.ts';
import { assetUrl } from '../../images.ts';
import { withState, type Context, type Point } from '../../view.ts';
import { cam } from '../eye/camera.ts';
import { smokePuff } from '../eye/on-road/smoke.ts';
import { clarao } from '../eye/road/ground-light.ts';
import type { InteriorCar } from './car.ts';
import { insidePicture, lit } from './light.ts';

/** Seconds for which a shot flashes. */
const FLASH = 0.5;
const SPARKS = 16;
/** Eight puffs lie over each other. */
const SMOKE = { cor: [168, 165, 172], dense: 0.3 };
/** What a shot does to the frame, and the seconds after it in which it does so. */
const KICK = { shake: 0.6, light: 0.18, from: 0.06, over: 0.3 };

const felt = new WeakSet<Bay>();

/** The bay of a car as it is in this frame; its shots shake the frame, each once. */
export function bayOf(hero: InteriorCar): Bay | null {
  if (!cam.R) return null;
  const [bay] = baiaEstado(hero as DrawnCar, cam.R.time).l;
  if (bay.flash > KICK.over) felt.delete(bay);
  if (bay.flash < KICK.from && !felt.has(bay)) {
    felt.add(bay);
    cam.tremor = Math.max(cam.tremor, KICK.shake);
    cam.clarao = Math.max(cam.clarao, KICK.light);
  }
  return bay;
}

/** Flash, sparks and smoke of a shot, `r` pixels large. */
export function tiroPerto(g: Context, { x, y }: Point, r: number, { flash, fumo }: Bay): void {
  if (flash < FLASH) {
    const k = 1 - flash / FLASH;
    const wide = r * (1.2 + 2.6 * (1 - k));
    const strong = Math.min(1, 1.2 * k * k);
    clarao(g, '255,140,40', x, y, 1.6 * wide, strong);
    clarao(g, '255,246,220', x, y, 0.7 * wide, strong);
    withState(g, () => {
      g.globalCompositeOperation = 'lighter';
      g.lineCap = 'round';
      g.lineWidth = Math.max(1, 0.035 * r);
      for (let i = 0; i < SPARKS; i++) {
        const angle = 2.39 * i + 0.7;
        const far = r * (0.4 + 3.2 * (1 - k)) * (0.55 + 0.45 * Math.sin(7.1 * i));
        const tail = 1 - 0.6 * k;
        const [dx, dy] = [Math.cos(angle) * far, 0.55 * Math.sin(angle) * far];
        g.strokeStyle = i % 3 === 0 ? `rgba(255,250,235,${k * k})` : `rgba(255,180,70,${k * k})`;
        g.beginPath();
        g.moveTo(x + dx * tail, y + dy * tail);
        g.lineTo(x + dx, y + dy);
        g.stroke();
      }
    });
  }
  const cor = smokeColor();
  for (const puff of fumo) {
    const age = puff.t / SMOKE_LIFE;
    const alpha = SMOKE.dense * Math.min(1, 6 * age) * (1 - age);
    if (alpha <= 0.01) continue;
    const size = r * (0.5 + 1.8 * age) * (0.7 + 3 * puff.r);
    smokePuff(g, cor, x + Math.cos(puff.a) * 2.8 * r * age, y + r * (0.3 + 2.6 * age * puff.v), size, alpha, puff.r);
  }
}

/** It lies in the light of the day, as all around it. */
function smokeColor(): string {
  const [red, green, blue, strength] = cam.R?.cena?.clima?.tom ?? [0, 0, 0, 0];
  return [red, green, blue].map((channel, i) => Math.round(SMOKE.cor[i]! * (1 - strength! * (1 - channel! / 255)))).join();
}

/** The missile from behind, `w` pixels wide; its nozzle pulses when it is ready. */
export function missilTras(g: Context, x: number, y: number, w: number, pronto: boolean): void {
  const rear = insidePicture(assetUrl('fx/missil_v4.webp'), true);
  if (!rear) return;
  const h = (w * rear.naturalHeight) / rear.naturalWidth;
  g.drawImage(lit(rear, w), x - w / 2, y - h / 2, w, h);
  if (pronto) clarao(g, '255,120,50', x, y, 0.24 * w, 0.14 + 0.2 * (0.5 + 0.5 * Math.sin(9 * cam.tempo)));
}
