// The gauge moves: needle, rev lights, nitro, pedals, gear.
import type { Vehicle } from '../../sim/vehicle.ts';
import { drawGauge, UNLIT, UNLIT_NITRO, type GaugePicture } from './gauge-picture.ts';
import {
  G_A0, gearChange, kmh, needleAfter, needleTarget, nitroLights, pedalLight, redlined, revLights,
} from './gauge-reading.ts';
import { hudCls, hudNo, hudStyle, hudTxt } from './writer.ts';

/** The needle is written in steps of a twentieth of a degree. */
const STEPS = 20;
/** Below these the car idles in neutral: m/s, and throttle. */
const STANDING = 1.2;
const COASTING = 0.05;

interface Gauge extends GaugePicture {
  angle: number;
  revsLit: number;
  nitroLit: number;
  gear: number;
}

let GAUGE: Gauge | null = null;

function buildGauge(): Gauge | null {
  const drawing = hudNo('gsvg');
  return drawing && { ...drawGauge(drawing), angle: G_A0, revsLit: 0, nitroLit: 0, gear: 0 };
}

export function updateGauge(car: Readonly<Vehicle>, dt: number): void {
  const gauge = (GAUGE ??= buildGauge());
  if (!gauge) return;
  const { speed, rpm, input } = car;

  gauge.angle = needleAfter(gauge.angle, needleTarget(speed), dt);
  hudStyle(gauge.needle, 'transform', `rotate(${Math.round(gauge.angle * STEPS) / STEPS}deg)`);
  gauge.revsLit = light(gauge.revs, gauge.revsLit, revLights(rpm), UNLIT);
  gauge.nitroLit = light(gauge.nitro, gauge.nitroLit, nitroLights(car.boost), UNLIT_NITRO);

  const red = redlined(rpm, car.shiftTime);
  hudCls('gauge', red ? 'redline' : '');
  hudStyle(gauge.shift, 'visibility', red ? 'visible' : 'hidden');
  hudStyle(gauge.brake, 'opacity', pedalLight(input.brake).toFixed(2));
  hudStyle(gauge.throttle, 'opacity', pedalLight(input.throttle).toFixed(2));

  hudTxt('hspd', String(kmh(speed)));
  hudTxt('hgear', speed < STANDING && input.throttle < COASTING ? 'N' : String(car.gear + 1));
  if (gearChange(gauge.gear, car) !== 0) pop(gauge.badge);
  gauge.gear = car.gear;
}

/** Lights the first `lit` segments, touching only those that change. */
function light(segments: readonly SVGElement[], was: number, lit: number, unlit: number): number {
  for (let i = Math.min(was, lit); i < Math.max(was, lit); i++) {
    segments[i]!.setAttribute('opacity', String(i < lit ? 1 : unlit));
  }
  return lit;
}

function pop(badge: SVGElement): void {
  badge.classList.remove('shift');
  badge.getBoundingClientRect();
  badge.classList.add('shift');
}
