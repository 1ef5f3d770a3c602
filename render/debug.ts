// The panel of live figures that the address's `debug=1` lays over the frame.

import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import type { Rig } from './camera.ts';
import { artKey } from './cars/art.ts';
import type { DrawnCar } from './cars/car-view.ts';
import { spriteFor } from './cars/pose.ts';
import { wheelTable } from './cars/wheel-data.ts';
import type { ParticleStore } from './effects/particles.ts';
import type { FrameStats } from './frame-stats.ts';
import { withState, type Context, type View } from './view.ts';

/** What it tells of the frame. */
export interface DebugView extends View, Pick<Rig, 'zoom' | 'rumble' | '_jx' | '_jy'>, Pick<ParticleStore, 'particles' | 'pool'> {
  readonly stats: FrameStats;
  readonly perdasCtx: number;
}

/**
 * Seconds of measured time that must add up before `fps` and `ft` are worked out again.
 */
const RENEWAL = 0.4;
/**
 * `top` is a share of the view's height. The rest are pixels of the untransformed canvas.
 */
const PANEL = { margin: 10, line: 15, width: 380, top: 0.16 };

/**
 * Meant to run once a frame, since each call counts as one. The count comes first because the rows
 * read the figures it leaves in `stats`, and all rows are gathered before painting because their
 * number sets the panel's height.
 */
export function drawDebug(view: DebugView, g: Context, race: Race, hero: Vehicle): void {
  countFrame(view.stats, performance.now());
  const rows = [...frameRows(view), ...carRows(hero), ...viewRows(view), ...raceRows(race, hero)];
  const { margin, line, width } = PANEL;
  const height = rows.length * line + 2 * margin;
  const top = Math.round(view.H * PANEL.top);
  withState(g, () => {
    // Drops whatever transform the frame was painted with, so that the panel keeps its size and
    // place.
    g.setTransform(1, 0, 0, 1, 0, 0);
    g.fillStyle = 'rgba(8,7,14,0.82)';
    g.fillRect(margin, top, width, height);
    g.strokeStyle = 'rgba(255,197,61,0.5)';
    g.lineWidth = 1;
    // A line one pixel wide is centred on its path; half a pixel inwards makes it fill whole
    // pixels instead of blurring over two.
    g.strokeRect(margin + 0.5, top + 0.5, width, height);
    g.font = '12px ui-monospace, Consolas, monospace';
    rows.forEach(([label, value], i) => {
      const y = top + margin + i * line + 12;
      g.fillStyle = '#8C88A8';
      g.fillText(label, 20, y);
      g.fillStyle = '#EDEBF5';
      g.fillText(value, 88, y);
    });
  });
}

/** By the clock on the wall: the game's own time is capped and would hide a crawling tab. */
function countFrame(stats: FrameStats, now: number): void {
  // The first call has nothing to measure from and only starts the clock.
  if (stats.last !== null) {
    stats.acc += (now - stats.last) / 1000;
    stats.frames += 1;
  }
  stats.last = now;
  // Until then the old figures stand. Frames of 30 ms renew them at the 14th: 14 / 0.42 gives 33.3
  // fps, and 0.42 / 14 gives 30 ms. Past this line neither divisor can be zero.
  if (stats.acc < RENEWAL) return;
  stats.fps = stats.frames / stats.acc;
  stats.ft = (stats.acc / stats.frames) * 1000;
  stats.acc = 0;
  stats.frames = 0;
}

type Row = readonly [label: string, value: string];

const degrees = (radians: number): number => (radians * 180) / Math.PI;

/**
 * `particles` are the live ones, `pool` the retired records that wait for the next spawn.
 */
function frameRows({ stats, particles, pool }: DebugView): Row[] {
  return [
    ['fps', `${stats.fps.toFixed(0)}   frame ${stats.ft.toFixed(1)} ms`],
    ['draws', `${stats.draws}   particles ${particles.length} (pool ${pool.length})`],
  ];
}

/**
 * Splits the velocity along and across the heading. Yaw 0 faces +z, so there `vz` is forward and
 * `vx` lateral.
 */
function carRows(car: DrawnCar): Row[] {
  const pose = spriteFor(artKey(car), car.yaw, car._pose, true);
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  const forward = car.vx * sin + car.vz * cos;
  const lateral = car.vx * cos - car.vz * sin;
  // The absolute value keeps the angle within 90 degrees either way, in reverse too: 1 m/s
  // sideways at 10 forward or backward reads 5.7.
  const slip = degrees(Math.atan2(lateral, Math.abs(forward) || 0.001));
  const { input } = car;
  // Speed turns from m/s into km/h, and gears count from 0, hence the 1 added. Without a pose,
  // frame and residue show a dash.
  return [
    ['speed', `${(car.speed * 3.6).toFixed(0)} km/h   fwd ${forward.toFixed(1)}  lat ${lateral.toFixed(1)}`],
    ['drivetrain', `gear ${car.gear + 1}/5   rpm ${car.rpm.toFixed(2)}${car.shiftTime > 0 ? '   SHIFTING' : ''}`],
    ['heading', `${degrees(car.yaw).toFixed(0)} deg   frame ${pose?.idx ?? '-'}   resid ${pose ? degrees(pose.resid).toFixed(1) : '-'}`],
    ['slip', `${slip.toFixed(1)} deg   drift ${car.drift.toFixed(2)}${car.driftActive ? '  ACTIVE' : ''}`],
    [
      'input',
      `thr ${input.throttle.toFixed(2)}  brk ${input.brake.toFixed(2)}  steer ${input.steer.toFixed(2)}` +
        (input.handbrake ? '  HB' : '') +
        (input.boost ? '  NOS' : ''),
    ],
    ['nitro', `-   hp ${car.hp.toFixed(0)}/${car.hpMax}`],
    [
      'car',
      `${car.x.toFixed(1)}, ${car.z.toFixed(1)}${car.offTrack ? '   OFF TRACK' : ''}${car.airborne ? '   AIR' : ''}`,
    ],
  ];
}

/**
 * The note on lost canvases joins the shake row only once the count is above zero.
 */
function viewRows({ cam, zoom, ppm, rumble, _jx, _jy, perdasCtx }: DebugView): Row[] {
  const lost = perdasCtx > 0 ? `   CANVAS PERDIDO ${perdasCtx}x` : '';
  return [
    ['camera', `${cam.x.toFixed(1)}, ${cam.z.toFixed(1)}   zoom ${zoom.toFixed(2)}   ppm ${ppm.toFixed(1)}`],
    [
      'shake',
      `${cam.shake.toFixed(2)}   rumble ${rumble.toFixed(2)}   tremor ${_jx.toFixed(1)},${_jy.toFixed(1)}${lost}`,
    ],
  ];
}

/**
 * Each rival appears as the first word of its name, cut to five letters, with its state.
 */
function raceRows(race: Race, hero: Vehicle): Row[] {
  const lock = hero.lockOn ? ` -> ${hero.lockOn.name}` : '';
  return [
    [
      'combat',
      `armor ${hero.armor.toFixed(0)}/${hero.armorMax}   lock ${hero.lockProgress.toFixed(2)}${lock}` +
        (hero.shield > 0 ? '   SHIELD' : '') +
        (hero.lockedBy ? '   HUNTED' : ''),
    ],
    ['ai', race.ais.map((ai) => `${ai.v.name.split(' ')[0]!.slice(0, 5)}:${ai.state}`).join('  ')],
    ['wheels', wheelText(hero)],
  ];
}

/**
 * Falls back in two steps: no table at all, then a table without this car's key. Only after both
 * does it print the angles, in whole degrees.
 */
function wheelText(car: DrawnCar): string {
  const table = wheelTable();
  if (!table) return 'rodas2d.json missing';
  const key = artKey(car);
  if (!table.carros[key]) return 'sem rodas 2D para este carro';
  // An angle that is still undefined counts as 0.
  const angle = (radians = 0): string => degrees(radians).toFixed(0);
  return `rodas2d: giro ${angle(car._giro)} passo ${angle(car._passo)} esterco ${angle(car._esterco)}`;
}
