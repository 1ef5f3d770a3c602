import { content } from '../content/content.ts';
import { calcTremor, follow, type Rig } from '../render/camera.ts';
import { betweenTicks } from '../render/cars/between-ticks.ts';
import type { DrawnCar, DrawnRace } from '../render/cars/car-view.ts';
import { buildMesh } from '../render/cars/mesh.ts';
import { stepCar } from '../render/cars/step.ts';
import { css, hex, mix, rgba, shade } from '../render/colors.ts';
import { spawn, stepParticles, type ParticleStore } from '../render/effects/particles.ts';
import { updateSkids, type SkidStore } from '../render/effects/skids.ts';
import { judge, newGovernor, rest, type GovernorState } from '../render/governor.ts';
import { leaveTrail } from '../render/items/projectile.ts';
import { Renderer } from '../render/renderer.ts';
import { frameSize, resolucaoPadrao } from '../render/resolution.ts';
import { withView, type View } from '../render/view.ts';
import { planCity } from '../render/views/classic/city/plan.ts';
import type { Race } from '../sim/race.ts';
import { sim } from '../sim/sim.ts';
import type { Projectile } from '../sim/weapons.ts';
import { beforeEach, describe, expect, test, vi } from 'vitest';

const stored = new Map<string, string>();

/** The parts of a page that choose resolution and level. */
function device({ touch = false, memory = 16, cores = 8, ratio = 1 } = {}): void {
  vi.stubGlobal('document', { body: { classList: { contains: (name: string) => touch && name === 'is-touch' } } });
  vi.stubGlobal('navigator', { deviceMemory: memory, hardwareConcurrency: cores });
  vi.stubGlobal('devicePixelRatio', ratio);
}

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  device();
});

test.each([
  [rgba([300, -5, 12.7], 0.5), 'rgba(255,0,12,0.5)'],
  [rgba('#FFF', 1.4), 'rgba(255,255,255,1.4)'],
  [rgba([NaN, 0, 0], 1), 'rgba(0,0,0,1)'],
  [shade('#FF3B4E', 1.5), 'rgb(255,88,117)'],
  [shade('FF3B4E', 0.5, 20), 'rgb(147,49,59)'],
  [css(mix('#FFF', [0, 0, 0], 0.5)), 'rgb(127,127,127)'],
  [hex('F0A').join(), '255,0,170'],
  [hex('nonsense').join(), '0,0,0'],
])('colour %s', (color, expected) => {
  expect(color).toBe(expected);
});

describe('frame size', () => {
  test.each<[string, string, number, Parameters<typeof device>[0], [number, number], number]>([
    ['full HD on a desktop', 'fhd', 0, {}, [1920, 1080], 1080],
    ['an old name of it', 'alta', 0, {}, [1920, 1080], 1080],
    ['never more lines than the screen has', '4k', 0, {}, [1400, 770], 770],
    ['4K on a dense screen', '4k', 0, { ratio: 2 }, [1920, 1080], 2160],
    ['capped by level 3', 'fhd', 3, {}, [1920, 1080], 720],
    ['capped by level 4', 'hd', 4, {}, [1920, 1080], 540],
    ['a phone keeps to its pixels', 'hd', 0, { touch: true, ratio: 3 }, [844, 390], 713],
    ['a hidden canvas', 'hd', 0, {}, [0, 0], 720],
    ['a tiny window is no cap', 'hd', 0, {}, [400, 200], 720],
    ['nonsense gives the device its own', 'constructor', 0, { touch: true, cores: 4, ratio: 3 }, [640, 400], 720],
  ])('%s', (_, choice, lod, where, [width, height], lines) => {
    device(where);
    stored.set('znk2_qual', choice);
    expect(frameSize(width, height, lod).H).toBe(lines);
  });

  test.each([
    [{ touch: true, memory: 8, cores: 4 }, 'hd'],
    [{ touch: true, memory: 0, cores: 0 }, 'fhd'],
    [{ touch: false, memory: 2, cores: 2 }, 'fhd'],
  ])('default of %o is %s', (where, expected) => {
    device(where);
    expect(resolucaoPadrao()).toBe(expected);
  });
});

describe('governor', () => {
  const racing = { state: 'racing' } as Race;

  /** Runs windows of two seconds, each with one frame interval and one frame cost, and lists the levels after them. */
  function levels(windows: [interval: number, cost: number][], gov: GovernorState = newGovernor(0), from = 0): number[] {
    let now = from;
    gov.race = null;
    // The first seconds of a race are not judged.
    for (; now <= from + 2600; now += 100) judge(gov, now, racing);
    return windows.map(([interval, cost]) => {
      const end = gov.ini + 2000;
      while (now < end + interval) {
        gov.custoS += cost;
        gov.custoN += 1;
        judge(gov, now, racing);
        now += interval;
      }
      return gov.nivel;
    });
  }
  const times = <T>(n: number, value: T): T[] => Array.from({ length: n }, () => value);

  test.each<[string, string, [number, number][], number]>([
    ['one very slow window', 'auto', [[40, 30]], 1],
    ['one slow window', 'auto', [[28, 20]], 0],
    ['two slow windows in a row', 'auto', times(2, [28, 20]), 1],
    ['a good one between two slow ones', 'auto', [[28, 20], [16, 5], [28, 20]], 0],
    ['too few frames to judge', 'auto', times(3, [400, 300]), 0],
    ['a machine far too slow', 'auto', [[40, 40], [40, 40], [40, 40], [40, 40], [40, 40]], 4],
    ['held high', 'alto', times(4, [60, 60]), 0],
    ['held low', 'eco', times(12, [16, 2]), 3],
    ['never below its floor', 'equil', times(12, [16, 2]), 1],
  ])('%s', (_, mode, windows, expected) => {
    stored.set('znk2_desemp', mode);
    expect(levels(windows).at(-1)).toBe(expected);
  });

  test('climbs back slowly, and waits longer after falling back', () => {
    const gov = newGovernor(0);
    gov.nivel = 2;
    expect(levels(times(10, [33, 5]), gov).lastIndexOf(2)).toBe(8);
    expect(levels([[40, 40]], gov, 30_000)).toEqual([2]);
    expect(gov.recuo2).toBe(20);
  });

  test.each([['3', 2], ['4', 3], ['9', 3], ['1', 0], ['x', 0]])('a last level of %s starts at %i', (last, level) => {
    stored.set('znk2_gov_ult2', last);
    expect(newGovernor(0).nivel).toBe(level);
  });

  test('a paused picture is not judged', () => {
    const gov = newGovernor(0);
    levels([[16, 5]], gov);
    for (let now = gov.ini; now < gov.ini + 60_000; now += 120) rest(gov);
    judge(gov, gov.ini + 60_000, racing);
    judge(gov, gov.ini + 3000, racing);
    expect(gov).toMatchObject({ nivel: 0, ruim: 0 });
  });

  test('a level that the settings have set is applied, and judged as what it is', () => {
    const applied: number[] = [];
    const renderer = { gov: { ...newGovernor(0), nivel: 0 }, lod: 3, cap30: true, aplicaLod: (level: number) => applied.push(level) };
    Renderer.prototype.governar.call(renderer as unknown as Renderer, 16, racing);
    expect(applied).toEqual([0]);
  });
});

/** A second of a slide, and of a rocket's flight. */
test.each([24, 60, 144])('at %i frames a second as much smoke, as many sparks and as long marks', (rate) => {
  let spawned = 0;
  const view = { skids: [], carState: new Map(), hero: null, wet: false, spawn: () => spawned++ } as unknown as View & SkidStore;
  const cfg = { id: 'revolto', hullHL: 3.8, hullHW: 2.3 };
  const car = { id: 'a', x: 0, y: 0, z: 0, yaw: 0, vx: 0, vz: 0, speed: 30, drift: 0.8, driftActive: true, wiped: 0, wallHit: 0.5, landHit: 1, yawRate: 1, hp: 1, hpMax: 10, cfg, input: {} };
  const race = { cars: [car] } as unknown as Race;
  const shot = { owner: car, def: { life: 2 }, life: 1, x: 0, z: 0, yaw: 0, speed: 68 } as unknown as Projectile;
  for (let frame = 0; frame < 3 * rate; frame++) {
    updateSkids(view, race, 1 / rate);
    stepCar(view, car as unknown as DrawnCar, 1 / rate);
    leaveTrail(view, shot, 1 / rate);
    car.z += 30 / rate;
  }
  expect(spawned / 3).toBeGreaterThan(880);
  expect(spawned / 3).toBeLessThan(980);
  expect(view.skids.length).toBeGreaterThan(100);
  expect(view.skids.length).toBeLessThan(150);
});

describe('the camera from above', () => {
  const rig = { cam: { x: 0, z: 0, shake: 0 }, lead: { x: 0, z: 0 }, behind: { x: 0, z: 0 }, zoom: 1, ppmBase: 18 } as unknown as Rig;
  const car = { x: 0, z: 0, yaw: 0, vx: 0, vz: 0, speed: 0 } as DrawnCar;
  /** Drives on, turning by `turn` radians a second; answers the most pixels that the car moves on the screen from frame to frame. */
  function drive(seconds: number, speed: number, turn = 0): number {
    let most = 0;
    for (let frame = 0; frame < 60 * seconds; frame++) {
      const before = [car.x - rig.cam.x, car.z - rig.cam.z] as const;
      car.yaw += turn / 60;
      Object.assign(car, { speed, vx: speed * Math.sin(car.yaw), vz: speed * Math.cos(car.yaw) });
      car.x += car.vx / 60;
      car.z += car.vz / 60;
      follow(rig, car, 1 / 60);
      most = Math.max(most, rig.ppm * Math.hypot(car.x - rig.cam.x - before[0], car.z - rig.cam.z - before[1]));
    }
    return most;
  }

  test('looks farther ahead the faster one drives, and lets the car wander slowly in a bend', () => {
    for (const [speed, lead] of [[0, 4], [20, 5.5], [40, 7], [60, 7]] as const) {
      drive(8, speed);
      expect(rig.cam.z - car.z, `at ${speed} m/s`).toBeCloseTo(lead, 1);
    }
    expect(drive(2, 30, 1)).toBeLessThan(2.6);
    // In a fast bend it still has most of it.
    drive(3, 40, 0.4);
    const ahead = (rig.cam.x - car.x) * Math.sin(car.yaw) + (rig.cam.z - car.z) * Math.cos(car.yaw);
    expect(ahead).toBeGreaterThan(6.3);
  });

  test('stands when a hit freezes the race', () => {
    drive(8, 40);
    const { x, z } = rig.cam;
    for (let frame = 0; frame < 10; frame++) follow(rig, car, 1 / 60);
    expect(Math.hypot(rig.cam.x - x, rig.cam.z - z)).toBeLessThan(0.1);
  });

  test('glides to a car that was put somewhere else', () => {
    drive(8, 0);
    const { x } = rig.cam;
    car.x += 10;
    follow(rig, car, 1 / 60);
    expect(rig.cam.x - x).toBeLessThan(1);
    drive(1, 0);
    expect(rig.cam.x - x).toBeGreaterThan(9.5);
  });
});

test('the tremor slows down with the frame rate instead of folding into a sway', () => {
  const rig = { cam: { shake: 0 }, rumble: 1, ppm: 20, _fase: [0, 0, 0, 0] } as unknown as Rig;
  calcTremor(rig, 1 / 30);
  expect(rig._fase[2]).toBeCloseTo(2.2);
  expect(rig._jx).toBeCloseTo(Math.sin(2.2) * 20 * 0.063 * (66 / 113));
  const still = structuredClone(rig);
  calcTremor(rig, 0);
  expect(rig).toEqual(still);
});

test('nothing shakes for players who want less motion', async () => {
  vi.resetModules();
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const [camera, { tremor }] = await Promise.all([import('../render/camera.ts'), import('../render/views/eye/sway.ts')]);
  const rig = { cam: { shake: 1.7 }, rumble: 1, ppm: 20, _fase: [0, 0, 0, 0], _jx: 3, _jy: 3 } as unknown as Rig;
  camera.calcTremor(rig, 1 / 30);
  expect([rig._jx, rig._jy, tremor({ speed: 40, offTrack: true })]).toEqual([0, 0, { x: 0, y: 0 }]);
  vi.unstubAllGlobals();
});

describe('between ticks', () => {
  const car = (now: Partial<DrawnCar>, before: [number, number, number] | null): DrawnCar => {
    const [_px, _pz, _pyaw] = before ?? [];
    return { x: 0, z: 0, yaw: 0, ...now, _px, _pz, _pyaw } as DrawnCar;
  };

  test.each<[string, DrawnCar, number | undefined, [number, number, number]]>([
    ['half-way', car({ x: 1, z: 2, yaw: 0.2 }, [0, 0, 0]), 0.5, [0.5, 1, 0.1]],
    ['the short way round', car({ yaw: -3 }, [0, 0, 3]), 0.5, [0, 0, Math.PI]],
    ['8 m is driven', car({ x: 8 }, [0, 0, 0]), 0.5, [4, 0, 0]],
    ['more is a new place', car({ x: 8.1 }, [0, 0, 0]), 0.5, [8.1, 0, 0]],
    ['never before the previous tick', car({ x: 1 }, [0, 0, 0]), -2, [0, 0, 0]],
    ['no share', car({ x: 1 }, [0, 0, 0]), undefined, [1, 0, 0]],
    ['no tick yet', car({ x: 1 }, null), 0.5, [1, 0, 0]],
  ])('%s', (_, moved, alfa, [x, z, yaw]) => {
    const race = { cars: [moved], alfa } as unknown as DrawnRace;
    const simulated = { ...moved };
    const failing = (): void =>
      betweenTicks(race, () => {
        expect(moved.x).toBeCloseTo(x);
        expect(moved.z).toBeCloseTo(z);
        expect(moved.yaw).toBeCloseTo(yaw);
        throw new Error('a painter failed');
      });
    expect(failing).toThrow('a painter failed');
    expect(moved).toEqual(simulated);
  });
});

test('lent view fields and operations are given back after a throw', () => {
  class Seen {
    W = 5;
    toScreen(): number {
      return this.W;
    }
  }
  const view = new Seen();
  expect(() =>
    withView(view, { W: 7, toScreen: () => 1 }, () => {
      expect([view.W, view.toScreen()]).toEqual([7, 1]);
      throw new Error('failed');
    }),
  ).toThrow('failed');
  expect(view.toScreen()).toBe(5);
  expect(Object.keys(view)).toEqual(['W']);
});

test('particles are used again, keep to their number and take 0 only as gravity', () => {
  const store: ParticleStore = { particles: [], pool: [], maxParticles: 2 };
  spawn(store, 1, 1, 0, { grav: 0, life: 0, size: 0, glow: true });
  expect(store.particles[0]).toMatchObject({ grav: 0, life: 0.6, size: 1 });
  spawn(store, 2, 2, 0);
  spawn(store, 3, 3, 0);
  expect(store.particles.map((p) => p.x)).toEqual([2, 3]);
  spawn(store, 4, 4, 0);
  expect(store.particles.at(-1)).toMatchObject({ x: 4, glow: false, grav: -8 });
  stepParticles(store, 1);
  expect([store.particles.length, store.pool.length]).toEqual([0, 3]);
});

test.each(['hyper', 'wedge', 'muscle'] as const)('a %s mesh looks outwards', (style) => {
  const look = { ...content.DRIVERS[0]!.look, style };
  const faces = buildMesh(sim.CARS.revolto!, look);
  expect(faces.filter(({ id, n }) => id === 'top' && n.y <= 0)).toEqual([]);
  expect(faces.filter(({ id }) => id === 'hub').map(({ n }) => Math.round(n.x))).toEqual([-1, 1, -1, 1]);
});

test('the city keeps off every road and never hides one', () => {
  for (const def of content.TRACKS) {
    const track = new sim.Track(def);
    const { buildings } = planCity(track);
    expect(buildings.length).toBeGreaterThan(500);
    const inTheWay = buildings.filter((b) => track.pts.some((p) => Math.hypot(p.x - b.x, p.z - b.z) < track.halfWidth));
    expect(inTheWay).toEqual([]);
  }
});
