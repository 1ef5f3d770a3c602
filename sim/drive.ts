// A car on the ground: drive, steering, tyres, and only then the turn of its nose. That order is
// the handling: turned first, the car would follow its nose and never slide.
import { atan2, hypot, pow, tan } from '../maths/dmath.ts';
import { runGearbox } from './gearbox.ts';
import { aim } from './hull.ts';
import { clamp, moveTowards, wrapAngle } from '../maths/numbers.ts';
import type { Vehicle } from './vehicle.ts';
import { WEAPON } from './weapons.ts';

/** Factor on the lateral grip of tyres that hold. */
const ADERENCIA = 1.0;

export function drive(car: Vehicle, dt: number): void {
  const c = car.cfg;
  const i = car.input;
  const slick = car.slickTime > 0;
  aim(car);
  const fx = car.sinYaw;
  const fz = car.cosYaw;
  let vr = car.vx * fz - car.vz * fx;

  const vf = accelerate(car, car.vx * fx + car.vz * fz, dt);
  const sp = Math.abs(vf);
  car.steerSmooth = moveTowards(car.steerSmooth, i.steer, 12 * dt);
  const steerAngle = car.steerSmooth * (c.steerLow / (1 + sp * c.steerFalloff));

  let rearGrip = c.grip;
  let frontGrip = c.grip;
  if (i.handbrake) rearGrip *= c.handbrakeGrip;
  if (car.driftActive) rearGrip = Math.min(rearGrip, c.driftGrip);
  if (car.offTrack) {
    rearGrip *= 0.55;
    frontGrip *= 0.55;
  } else if (car.onKerb) {
    rearGrip *= 0.93;
  }
  if (slick) {
    rearGrip *= WEAPON.slick.grip;
    frontGrip *= 0.55;
  }

  // The front tyres cap the turn; handbrake and drift may go beyond it.
  const yawLimit = frontGrip / Math.max(sp, 4) * c.yawGain;
  let yawTarget = clamp((vf / c.wheelbase) * tan(steerAngle), -yawLimit, yawLimit);
  if (car.driftActive || i.handbrake) yawTarget *= 1 + c.yawAssist * 0.09;
  if (slick) yawTarget = clamp(yawTarget + WEAPON.slick.spin * car.slickSign, -2.2 * yawLimit, 2.2 * yawLimit);
  const slipAngle = atan2(vr, sp || 0.001);
  yawTarget *= 1 - clamp(Math.abs(slipAngle) / c.driftMax, 0, 0.45);
  car.yawRate = moveTowards(car.yawRate, yawTarget, 16 * dt);

  const loose = i.handbrake || car.driftActive || slick;
  vr = moveTowards(vr, 0, rearGrip * (loose ? 1 : ADERENCIA) * dt);
  const slipCap = sp * car.slipLimit;
  if (Math.abs(vr) > slipCap) vr = Math.sign(vr) * slipCap;
  car.vx = fx * vf + fz * vr;
  car.vz = fz * vf - fx * vr;

  car.yaw = wrapAngle(car.yaw + car.yawRate * dt);
  aim(car);
  slide(car, Math.abs(car.vx * car.cosYaw - car.vz * car.sinYaw), sp, dt);

  car.speed = hypot(car.vx, car.vz);
  car.x += car.vx * dt;
  car.z += car.vz * dt;
}

/** Pedals, boost and gearbox: the new forward speed. */
function accelerate(car: Vehicle, vf: number, dt: number): number {
  const c = car.cfg;
  const i = car.input;
  car.boosting = i.boost && car.boost > 0.02 && vf > 3;
  if (car.boosting) car.boost = Math.max(0, car.boost - c.boostDrain * dt);

  const top = car.boosting ? c.topSpeed + c.boostTop : c.topSpeed;
  let power = c.accel * pow(Math.max(0, 1 - Math.max(0, vf) / top), c.accelFalloff);
  if (car.boosting) power *= c.boostAccel;
  power *= runGearbox(car, vf, dt);
  if (car.shiftTime > 0) power *= 0.12;

  let accel = i.throttle * power;
  if (vf > 0.2) accel -= i.brake * c.brake;
  if (i.brake > 0.1 && vf < 0.2) accel -= i.brake * 9;
  accel -= vf * 0.045;
  if (car.offTrack) accel -= Math.sign(vf) * 5;
  return clamp(vf + accel * dt, -9, top);
}

/** Whether the car drifts, what that earns, and how it shows. `slip` is its lateral speed. */
function slide(car: Vehicle, slip: number, sp: number, dt: number): void {
  const c = car.cfg;
  const hardTurn = Math.abs(car.steerSmooth) > 0.5 && sp > 14;
  if (!car.driftActive && slip > c.driftEnter && sp > 7 && (car.input.handbrake || car.slickTime > 0 || hardTurn)) {
    car.driftActive = true;
  }
  if (car.driftActive && slip < c.driftExit) car.driftActive = false;
  car.drift = clamp(slip / (c.driftEnter * 1.6), 0, 1);
  if (car.driftActive) {
    car.boost = Math.min(1, car.boost + c.boostFromDrift * dt);
    if (sp > 8) car.driftTime += dt;
  }
}
