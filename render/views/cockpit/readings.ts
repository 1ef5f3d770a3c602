// What the instruments read: shaped for the eye from what the car does.

import { clamp } from '../../../maths/numbers.ts';
import type { Race } from '../../../sim/race.ts';
import type { InteriorCar } from '../interior/car.ts';
import { cam } from '../eye/camera.ts';
import { isAutomatic } from './cabins.ts';
import { alvoAlav, isAt } from './driver/lever-place.ts';
import type { GaugeReadings } from './state.ts';

const FIRST: GaugeReadings = {
  rpm: 0.14, vel: 0, turbo: -0.6, oleo: 1, agua: 82, afr: 14.7, comb: 0.97, tps: 0, bat: 13.9, mcR: 'N', mc: 'N', sel: null, larg: 0,
  corrida: null, dist: 0, seg: 0,
};
/** An automatic's selector goes to "D" so many seconds before the start. */
const SELECTED = 1.9;
/** km/h below which a car stands. */
const STANDS = 2;
/** Seconds after which the shown gear follows at the latest, and an automatic's always. */
const LATEST = 0.35;
const AUTOMATIC_SHIFT = 0.06;

export function leituras(hero: InteriorCar, race: Race | null, key: string): GaugeReadings {
  const P = (cam.painel ??= { ...FIRST });
  const dt = Math.min(0.1, cam.dtQ || 0.016);
  const near = (value: number, target: number, rate: number): number => value + (target - value) * Math.min(1, dt * rate);
  const revs = clamp(hero.rpm || 0.14, 0, 1.05);
  const throttle = Math.max(0, hero.input.throttle ?? 0);
  const load = throttle * clamp((revs - 0.28) / 0.5, 0, 1);
  const speed = Math.abs(hero.speed || 0);
  const starting = race?.state === 'countdown';

  P.rpm = near(P.rpm, revs, 14);
  P.vel = near(P.vel, speed * 3.6, 10);
  const boost = load * 2.05 - 0.62 + (hero.boosting ? 0.45 : 0);
  P.turbo = near(P.turbo, boost, boost > P.turbo ? 3.2 : 6);
  P.oleo = near(P.oleo, 1.1 + revs * 5.4, 4);
  P.agua = near(P.agua, 84 + revs * 9 + (hero.boosting ? 4 : 0), 0.4);
  P.afr = near(P.afr, load > 0.5 ? 11.8 : throttle > 0.05 ? 13.2 : 15.4, 3);
  P.comb = Math.max(0.12, 0.97 - (Math.max(0, hero.lap || 0) / (race?.laps ?? 3)) * 0.62);
  P.larg = starting ? 1 : 0;
  readGear(P, hero, race, key, speed * 3.6);
  showGear(P, key);
  if (starting) P.rpm = near(P.rpm, (P.sel === 'D' ? 0.5 : 0.9) + 0.035 * Math.sin(23 * cam.tempo), 10);
  P.bat = 13.9 - load * 0.3;
  P.tps = near(P.tps, starting ? 1 : throttle, 12);
  if (P.corrida !== race) Object.assign(P, { corrida: race, dist: 0, seg: 0 });
  if (race?.state === 'racing') {
    P.dist += (speed * dt) / 1000;
    P.seg += dt;
  }
  return P;
}

function readGear(P: GaugeReadings, { gear }: InteriorCar, race: Race | null, key: string, kmh: number): void {
  const starting = race?.state === 'countdown';
  const running = starting || race?.state === 'racing';
  const stands = kmh < STANDS;
  if (isAutomatic(key)) P.sel = starting ? (race.countdown > SELECTED ? 'N' : 'D') : running || !stands ? 'D' : 'N';
  else P.sel = null;
  if (P.sel === 'N' || (!P.sel && stands && !running)) P.mcR = 'N';
  else P.mcR = starting || stands ? '1' : String((gear || 0) + 1);
}

/** The instruments change gear when the lever lies in it. */
function showGear(P: GaugeReadings, key: string): void {
  if (P.mc === P.mcR) return;
  if (P.mcDesde === undefined || P.mcPara !== P.mcR) Object.assign(P, { mcPara: P.mcR, mcDesde: cam.tempo });
  const since = cam.tempo - P.mcDesde!;
  const there = isAutomatic(key) ? since > AUTOMATIC_SHIFT : !cam.alavanca || !cam.mao || isAt(cam.alavanca, alvoAlav(key, P));
  if (there || since > LATEST) P.mc = P.mcR;
}
