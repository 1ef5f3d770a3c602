// One car in a race: its pose, drivetrain, weapons and laps.
import type { CarLook, DriverDef } from '../content/drivers.ts';
import type { CarConfig } from './cars.ts';
import { trackUpdate } from './contact.ts';
import { addDent, damage, fixDents, respawn, wipeout, type Dent } from './damage.ts';
import { atan2, tan } from '../maths/dmath.ts';
import { drive } from './drive.ts';
import { fly, slideWiped } from './flight.ts';
import { IDLE_RPM } from './gearbox.ts';
import type { DamageCause, Race } from './race.ts';
import type { Track, TrackZone } from './track.ts';

/** What the driver does. It holds until somebody writes it again. */
export interface VehicleInput {
  /** 0 to 1, as is the brake. */
  throttle: number;
  brake: number;
  /** −1 to 1, positive to the car's right vector. */
  steer: number;
  handbrake: boolean;
  boost: boolean;
  fire: boolean;
  drop: boolean;
}

export interface VehicleOptions {
  id?: string;
  name?: string;
  driver?: DriverDef | null;
  ai?: boolean;
  color?: string;
  /** Place on the track: lap distance and lateral offset, in metres. */
  startS?: number;
  startU?: number;
  /** A ready-made position, used when both are given. */
  startX?: number;
  startZ?: number;
  startYaw?: number | null;
  /** The car stands behind the line; its first pass opens the first lap. */
  preLine?: boolean;
}

/** Metres, seconds and radians. The heading is measured from +z towards +x. */
export class Vehicle {
  readonly track: Track;
  readonly cfg: CarConfig;
  id: string;
  name: string;
  driver: DriverDef | null;
  isAI: boolean;
  color: string;

  x = 0;
  z = 0;
  yaw = 0;
  vx = 0;
  vz = 0;
  yawRate = 0;
  speed = 0;
  /** 0 to 1: how far sideways the car is. */
  drift = 0;
  driftActive = false;
  /** The nitro tank, 0 to 1. */
  boost = 1;
  boosting = false;
  /** The steering as applied; it follows the input. */
  steerSmooth = 0;
  /** Index of the centreline point nearest to the car when last seen. */
  hint = 0;

  /** 0 to 4. */
  gear = 0;
  rpm = IDLE_RPM;
  /** Time left without drive after a gear change. */
  shiftTime = 0;
  /** 1 in the step of an upshift, −1 in that of a downshift. */
  shiftKick = 0;

  armorMax = 0;
  armor = 0;
  hpMax = 0;
  hp = 0;
  ammo = 0;
  drops = 0;
  fireCool = 0;
  dropCool = 0;

  /** Height above the road. */
  y = 0;
  vy = 0;
  airborne = false;
  /** Time left out of play. */
  wiped = 0;
  wipeouts = 0;
  hitFlash = 0;
  slickTime = 0;
  /** 1 or −1: the way an oil slick turns the car. */
  slickSign = 1;
  shield = 0;
  shieldHit = 0;
  lockOn: Vehicle | null = null;
  /** 0 to 1; a full lock guides the next shot. */
  lockProgress = 0;
  lockedBy: Vehicle | null = null;
  lastHitYaw = 0;
  lastHitTime = 0;
  dmgCool = 0;
  dents: Dent[] = [];
  dentCool = 0;
  /** Rises whenever the dents change. */
  dentVer = 0;

  stallTimer = 0;
  stallRef = 0;
  lap = 0;
  /** Lap distance. */
  s = 0;
  /** Distance raced; it decides the order. */
  progress = 0;
  cpNext = 0;
  cpHit = 0;
  preLine = false;
  offTrack = false;
  onKerb = false;
  /** 0 to 1: how hard the car touched something in this step. */
  wallHit = 0;
  /** 0 to 1: how hard it last came down from a jump. */
  landHit = 0;
  crashCool = 0;
  finished = false;
  finishTime = 0;
  driftTime = 0;
  lapsLed = 0;
  takedowns = 0;
  muzzoPicked = 0;
  lapStart = 0;
  /** 0 until a lap is timed. */
  bestLap = 0;
  pos = 1;
  /** Metres from the centreline, positive to the left of travel. */
  u = 0;
  input: VehicleInput = { throttle: 0, brake: 0, steer: 0, handbrake: false, boost: false, fire: false, drop: false };

  /** For drawing only. */
  accent = '';
  look: CarLook | null = null;

  /** The heading that `sinYaw` and `cosYaw` belong to; `aim` renews them. */
  aimedAt = NaN;
  sinYaw = 0;
  cosYaw = 0;
  /** Lateral over forward speed at the largest slip angle. */
  readonly slipLimit: number;

  constructor(track: Track, cfg: CarConfig, opts: VehicleOptions = {}) {
    this.track = track;
    this.cfg = cfg;
    this.id = opts.id ?? 'p0';
    this.name = opts.name ?? 'MUZZO CAT';
    this.driver = opts.driver ?? null;
    this.isAI = Boolean(opts.ai);
    this.color = opts.color ?? '#FF2BD1';

    this.s = opts.startS ?? 0;
    this.u = opts.startU ?? 0;
    const start = track.pointAt(this.s, this.u);
    const placed = opts.startX !== undefined && opts.startZ !== undefined;
    this.x = placed ? opts.startX! : start.x;
    this.z = placed ? opts.startZ! : start.z;
    this.yaw = opts.startYaw ?? atan2(start.tan.x, start.tan.z);
    this.hint = start.i;
    this.slipLimit = tan(cfg.driftMax);

    this.armorMax = cfg.armor * 0.50;
    this.armor = this.armorMax;
    this.hpMax = cfg.armor * 0.55;
    // A fresh car holds more than its pool; the first repair or respawn brings it down.
    this.hp = cfg.armor;
    this.ammo = Math.min(3, cfg.ammoMax);
    this.drops = Math.min(2, cfg.dropMax);

    if (opts.preLine) {
      this.preLine = true;
      this.lap = -1;
      this.cpHit = track.checkpoints - 1;
      this.progress = -1 * track.length + this.s;
    }
  }

  /** Advances the car by dt; t is the race time. */
  step(t: number, dt: number, race?: Race | null): void {
    if (this.fireCool > 0) this.fireCool -= dt;
    if (this.dropCool > 0) this.dropCool -= dt;
    if (this.hitFlash > 0) this.hitFlash -= dt;
    if (this.dmgCool > 0) this.dmgCool -= dt;
    if (this.dentCool > 0) this.dentCool -= dt;
    if (this.shield > 0) this.shield -= dt;
    if (this.shieldHit > 0) this.shieldHit -= dt;
    if (this.lastHitTime > 0) this.lastHitTime -= dt;
    if (this.slickTime > 0) this.slickTime -= dt;

    if (this.wiped > 0) {
      slideWiped(this, dt);
    } else if (this.airborne) {
      fly(this, t, dt);
    } else {
      drive(this, dt);
      this.trackUpdate(t, dt, race);
      if (this.crashCool > 0) this.crashCool -= dt;
    }
  }

  trackUpdate(t: number, dt: number, race?: Race | null): void {
    trackUpdate(this, t, dt, race ?? null);
  }

  /** Whether a place on the lap lies in a zone. */
  inZone(s: number, u: number, zone: TrackZone): boolean {
    const d = this.track.deltaS(zone.s, s);
    return d >= 0 && d <= zone.len && Math.abs(u - zone.u) <= zone.w;
  }

  /** A dent at a point of the world. */
  addDent(wx: number, wz: number, mag: number): void {
    addDent(this, wx, wz, mag);
  }

  fixDents(keep: number): void {
    fixDents(this, keep);
  }

  damage(amount: number, from?: Vehicle | null, race?: Race | null, cause?: DamageCause): void {
    damage(this, amount, from ?? null, race ?? null, cause ?? 'hit');
  }

  wipeout(from?: Vehicle | null, race?: Race | null, cause?: DamageCause): void {
    wipeout(this, from ?? null, race ?? null, cause ?? 'hit');
  }

  respawn(): void {
    respawn(this);
  }
}
