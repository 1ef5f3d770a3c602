// Turns what happened in the race into things to see.

import type { Race, RaceEffect } from '../../sim/race.ts';
import { PICKUP_COLOR } from '../items/icons.ts';
import type { ParticleOptions } from '../view.ts';
import type { Stage } from './stage.ts';
import { float } from './texts.ts';

/** Particles that start at one point and fly apart in all directions, some farther than others. */
interface Ring extends Omit<ParticleOptions, 'color'> {
  count: number;
  /** Metres above the road, and the most metres a second outwards. */
  height: number;
  speed: number;
  /** Radians by which the ring is turned. */
  turn?: number;
  /** By the particle's number and the colour of the car in question. */
  color: (n: number, own: string) => string;
}

const RED = '#FF3B4E';
const AMBER = '#FFC53D';
const ICE = '#BEE9FF';
const MAGENTA = '#FF2BD1';
const fire = (n: number): string => (n % 2 === 0 ? RED : AMBER);

const BOOM: Ring = { count: 20, height: 0.6, speed: 14, vy: 7, life: 0.55, size: 1.6, glow: true, color: fire };
const WIPEOUT: readonly Ring[] = [
  { count: 16, height: 0.9, speed: 34, vy: 2, grav: 0, life: 0.22, size: 2.6, glow: true, color: () => '#FFF' },
  { count: 30, height: 0.8, speed: 22, vy: 13, life: 1, size: 2.2, glow: true, color: fire },
  {
    count: 18, height: 0.5, speed: 9, turn: 0.17, vy: 7, life: 1.5, size: 1.6, glow: true,
    color: (n, own) => (n % 3 === 0 ? '#FFF' : own),
  },
  { count: 14, height: 0.6, speed: 4, vy: 3.2, grav: -0.9, life: 2.2, size: 3.4, smoke: true, color: () => '#8A8298' },
];
const SHIELDED: Ring = { count: 10, height: 1, speed: 7, vy: 2, life: 0.3, size: 0.8, glow: true, color: () => ICE };

const BLASTS_AT_ONCE = 8;
/** The slowest and smallest particle of a ring against the fastest: all alike they would fly as a string of beads. */
const LEAST = 0.35;
const GOLDEN = 0.618034;
/** m/s: half the spread of the glints of a taken item. */
const GLINT_SPEED = 4.5;

export function consumeFx(stage: Stage, race: Race): void {
  // Taken out first: one that failed must not come back in every frame.
  for (const effect of race.fx.splice(0)) show(stage, effect);
}

function show(stage: Stage, effect: RaceEffect): void {
  const { x, z } = effect;
  switch (effect.type) {
    case 'boom':
      if (stage.explosoes.length < BLASTS_AT_ONCE) stage.explosoes.push({ x, z, t0: stage.time });
      burst(stage, effect, BOOM);
      stage.cam.shake = Math.min(1, stage.cam.shake + 0.3);
      break;
    case 'wipeout':
      for (const ring of WIPEOUT) burst(stage, effect, ring, effect.color || MAGENTA);
      float(stage, x, z, 'REKT', RED);
      stage.cam.shake = 1.7;
      break;
    case 'pickup':
      glints(stage, x, z, PICKUP_COLOR[effect.kind] ?? '#FFF');
      break;
    case 'ramp':
      stage.spawn(x, z, 0.2, { vy: 5, life: 0.35, color: AMBER, size: 2.4, glow: true });
      break;
    case 'shielded':
      burst(stage, effect, SHIELDED);
      float(stage, x, z, 'BLOCKED', ICE);
      break;
    case 'muzzle': {
      const { yaw } = effect;
      const flash = { grav: 0, life: 0.14, color: '#FFF6D8', size: 2.4, glow: true };
      stage.spawn(x + 3 * Math.sin(yaw), z + 3 * Math.cos(yaw), 0.9, flash);
      break;
    }
  }
}

function burst(stage: Stage, effect: RaceEffect, ring: Ring, own = ''): void {
  const { count, height, speed, turn = 0, color, size = 1, ...options } = ring;
  for (let n = 0; n < count; n++) {
    const angle = (n / count) * 6.283 + turn;
    const share = LEAST + (1 - LEAST) * ((n * GOLDEN) % 1);
    const vx = Math.cos(angle) * speed * share;
    const vz = Math.sin(angle) * speed * share;
    stage.spawn(effect.x, effect.z, height, { ...options, vx, vz, size: size * share, color: color(n, own) });
  }
}

function glints(stage: Stage, x: number, z: number, color: string): void {
  const any = (): number => (2 * Math.random() - 1) * GLINT_SPEED;
  for (let n = 0; n < 8; n++) {
    stage.spawn(x, z, 1.2, { vx: any(), vz: any(), vy: 6, life: 0.45, color, glow: true });
  }
}
