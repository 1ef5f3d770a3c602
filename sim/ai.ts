// The computer driver: a line a little ahead, a speed for the corner, and a temper for each car.
import type { Persona } from '../content/cars/car.ts';
import { byCar } from '../content/cars/cars.ts';
import { atan2, hypot, sin } from '../maths/dmath.ts';
import { aim } from './hull.ts';
import { clamp, DT, lerp, wrapAngle, type Rng } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import { emptyPoint } from './track.ts';
import type { Vehicle } from './vehicle.ts';

type AiState = 'RACE' | 'ATTACK' | 'DEFEND' | 'OVERTAKE' | 'EVADE';

const PERSONA = byCar((car) => car.temper);
const PERSONA_DEFAULT: Persona = { discipline: 0.6, ram: 0.4, trap: 0.5, evade: 0.5, patience: 0.5 };

/** Seconds between two decisions. */
const DECIDE_EVERY = 0.35;
/** Off its line by more than this angle, a driver stops and turns before anything else. */
const SPUN = 1.9;

const target = emptyPoint();

export class AiDriver {
  readonly v: Vehicle;
  readonly skill: number;
  readonly rng: Rng;
  /** Metres by which it keeps beside the common line. */
  lineBias = 0;
  wobble = 0;
  aggression = 0;
  fireTimer = 0;
  readonly persona: Persona;
  state: AiState = 'RACE';
  stateTime = 0;
  decide = 0;
  evadeCool = 0;

  constructor(vehicle: Vehicle, skill: number, rng: Rng) {
    this.v = vehicle;
    this.skill = skill;
    this.rng = rng;
    // The order of the draws is part of the race.
    this.lineBias = rng.range(-0.55, 0.55);
    this.wobble = rng.range(0, 6.28);
    this.aggression = clamp(skill * 0.7 + rng.range(0, 0.4), 0, 1);
    this.fireTimer = rng.range(0.5, 2.5);
    this.persona = PERSONA[vehicle.cfg.id] ?? PERSONA_DEFAULT;
    this.decide = rng.range(0, DECIDE_EVERY);
  }

  /** Writes the car's input for this step. */
  think(t: number, leaderProgress: number, race?: Race | null): void {
    const { v } = this;
    const { input, track } = v;
    if (v.wiped > 0) return;

    const look = 11 + v.speed * 0.88;
    const curve = track.curvatureAt(v.s + look * 1.6);
    let offset = clamp(-curve * 900, -1, 1) * (track.linhaIA - 2.4);
    offset += sin(t * 0.7 + this.wobble) * 0.8 + this.lineBias;
    track.pointAt(v.s + look, offset, target);
    const err = wrapAngle(atan2(target.x - v.x, target.z - v.z) - v.yaw);

    input.handbrake = false;
    input.fire = false;
    input.drop = false;
    if (Math.abs(err) > SPUN) {
      input.throttle = 0;
      input.brake = 1;
      input.boost = false;
      input.steer = clamp(err * 1.4 - v.yawRate * 1.1, -1, 1);
      return;
    }
    input.steer = clamp(err * 2.3 - v.yawRate * (0.34 + Math.abs(err) * 0.35), -1, 1);

    const vmax = this.cornerSpeed(Math.abs(curve)) * (1 + clamp((leaderProgress - v.progress) / 150, -0.5, 0.5) * 0.10);
    const slow = v.speed < vmax;
    input.throttle = slow || (v.offTrack && v.speed < 4) ? 1 : 0;
    input.brake = slow ? 0 : clamp((v.speed - vmax) / 9, 0, 1);
    input.boost = v.boost > 0.45 && Math.abs(curve) < 0.004 && v.speed > 19;

    this.fireTimer -= DT;
    this.stateTime += DT;
    if (race) this.fight(t, race);
  }

  /** The speed that the tightest bend within braking distance allows. */
  private cornerSpeed(curve: number): number {
    const { v, skill } = this;
    const { cfg, track, speed } = v;
    const brakeDist = 12 + ((speed * speed) / (2 * cfg.brake)) * 1.30;
    let worst = curve;
    for (let q = 1; q <= 6; q++) {
      worst = Math.max(worst, Math.abs(track.curvatureAt(v.s + (q / 6) * brakeDist)));
    }
    const radius = 1 / Math.max(worst, 0.0001);
    const limit = Math.sqrt(Math.max(4, cfg.grip * 0.92) * Math.min(radius, 900));
    return Math.min(limit, cfg.topSpeed) * (0.80 + skill * 0.18);
  }

  private fight(t: number, race: Race): void {
    const { v } = this;
    const ahead = race.nearestAhead(v, v.x, v.z, v.yaw, 60);
    const behind = race.nearestBehind(v, 30);
    this.decide -= DT;
    if (this.decide <= 0) {
      this.decide = DECIDE_EVERY;
      if (this.evadeCool > 0) this.evadeCool -= DECIDE_EVERY;
      const want = this.choose(ahead, behind);
      if (want !== this.state) {
        this.state = want;
        this.stateTime = 0;
      }
    }
    this.act(t, ahead);
  }

  /** The first rule that holds. Chance is drawn only where the conditions before it hold. */
  private choose(ahead: Vehicle | null, behind: Vehicle | null): AiState {
    const { v, rng, persona } = this;
    const hunted = (v.lockedBy !== null && v.lockedBy.lockProgress > 0.7) || v.lastHitTime > 0.4;
    if (hunted && this.evadeCool <= 0 && rng.next() < 0.35 + persona.evade * 0.6) {
      this.evadeCool = 2.2;
      return 'EVADE';
    }
    if (behind && v.drops > 0 && v.track.deltaS(behind.s, v.s) < 16) return 'DEFEND';
    if (ahead && v.ammo > 0) return 'ATTACK';
    if (behind && v.drops > 0 && rng.next() < persona.trap * 0.5) return 'DEFEND';
    if (ahead && hypot(ahead.x - v.x, ahead.z - v.z) < 22) return 'OVERTAKE';
    return 'RACE';
  }

  private act(t: number, ahead: Vehicle | null): void {
    const { v, rng, persona } = this;
    const { input } = v;
    switch (this.state) {
      case 'EVADE':
        input.steer = clamp(input.steer + (sin(t * 6.5 + this.wobble) * 0.55) * persona.evade, -1, 1);
        if (v.boost > 0.3) input.boost = true;
        if (v.drops > 0 && this.fireTimer <= 0) {
          input.drop = true;
          this.fireTimer = 1.4;
        }
        break;
      case 'ATTACK':
        if (this.fireTimer <= 0 && (v.lockProgress >= 1 || rng.next() > persona.discipline * 0.92)) {
          input.fire = true;
          this.fireTimer = lerp(2.6, 0.9, this.aggression);
        }
        break;
      case 'DEFEND':
        if (this.fireTimer <= 0 && rng.next() < 0.35 + persona.trap * 0.55) {
          input.drop = true;
          this.fireTimer = lerp(3.0, 1.2, persona.trap);
        }
        break;
      case 'OVERTAKE':
        if (ahead && persona.ram > 0.05) input.steer = this.leanInto(ahead);
        if (v.boost > 0.35 && this.stateTime > lerp(0.2, 1.6, persona.patience)) input.boost = true;
        break;
      case 'RACE':
        break;
    }
  }

  private leanInto(ahead: Vehicle): number {
    const { v } = this;
    aim(v);
    const side = (ahead.x - v.x) * v.cosYaw - (ahead.z - v.z) * v.sinYaw;
    return clamp(v.input.steer + (Math.sign(side) * 0.34) * this.persona.ram, -1, 1);
  }
}
