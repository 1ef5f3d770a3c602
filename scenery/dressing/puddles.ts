// What lies on the ground and changes with every frame: pools of lamplight, and the world in the puddles.

import { baked } from '../../render/baked.ts';
import { lightOf, shine, stamp } from '../../render/effects/light.ts';
import { ISO_Y } from '../../render/projection.ts';
import { drawsInSoftware } from '../../render/software.ts';
import { withState, type Context, type GroundPoint, type Point } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { AdBoard } from '../boards/place.ts';
import type { Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import { hash2 } from './dice.ts';
import { tracePuddle } from './ground.ts';
import type { EnvLight } from './place-props.ts';
import type { Puddle } from './place-road.ts';
import { splashRing } from './rain.ts';
import { spriteScales } from './scales.ts';

/** The picture of a puddle: its size, where the puddle's middle lies in it, and its scale. */
interface Mirror {
  W: number;
  H: number;
  x: number;
  y: number;
  ppm: number;
}

/** Metres from a puddle in which cars, lamps and boards show in it. */
const SEEN = { car: 8, lamp: 30, board: 26.5 };
/** Metres of light along the near rim. */
const RIM = 0.09;
/** What a puddle shows of the sky, from its far end to the near one. */
const SKY = {
  day: [[0, 'rgba(178,196,218,0.5)'], [1, 'rgba(70,84,104,0.12)']],
  night: [[0, 'rgba(140,160,200,0.42)'], [1, 'rgba(60,72,100,0.16)']],
} as const;
/** Pictures painted in one frame. */
const A_FRAME = 2;
/** Share by which the scale may have changed. */
const SCALE = 0.02;

type Street = Surface & Air & { anuncios: readonly AdBoard[] };

export class Puddles {
  private readonly mirrors = new Map<Puddle, Mirror>();

  constructor(private readonly puddles: readonly Puddle[], private readonly lights: readonly EnvLight[], private readonly lampsOn: boolean) {}

  paint(scene: Street, g: Context, race: Race | null): void {
    const { R, clima, t } = scene;
    if (R.quality === 0) return;
    if (this.lampsOn) this.paintPools(scene, g);
    let left = A_FRAME;
    this.puddles.forEach((puddle, i) => {
      const at = R.toScreen(puddle.x, 0, puddle.z);
      if (!inFrame(R, at, 4 * R.ppm)) return;
      let mirror = this.mirrors.get(puddle);
      if (!mirror || Math.abs(mirror.ppm - R.ppm) > SCALE * R.ppm) {
        if (left === 0) return;
        left -= 1;
        this.mirrors.set(puddle, (mirror = frameOf(scene, puddle)));
      }
      const { W, H, x, y } = mirror;
      const picture = baked(`puddle ${i}`, W, H, (to) => this.paintMirror(scene, to, puddle, { x: x - at.x, y: y - at.y }), mirror);
      g.drawImage(picture, at.x - x, at.y - y);
      this.mirrorCars(scene, g, puddle, race);
      if (clima.chuva > 0) for (let k = 0; k < 3; k++) ring(R, g, puddle, i, k, t);
    });
  }

  private paintPools({ R, clima }: Street, g: Context): void {
    const r = 7 * R.ppm;
    // So soft that nobody sees pixels, and a third of the cost without a graphics card.
    g.imageSmoothingEnabled = !drawsInSoftware();
    for (const { x, z, cor } of this.lights) {
      const at = R.toScreen(x - 0.6, 0, z - 0.6);
      if (!inFrame(R, at, 200)) continue;
      const light = lightOf(`lamp on the ground ${cor}`, [[0, `rgba(${cor},0.5)`], [0.35, `rgba(${cor},0.3)`], [1, `rgba(${cor},0)`]]);
      shine(g, light, at.x - r, at.y - r * ISO_Y, 2 * r, 2 * r * ISO_Y, clima.noite ? 1 : 0.26);
    }
    g.imageSmoothingEnabled = true;
  }

  /** Head and tail lights of the cars beside a puddle. */
  private mirrorCars(scene: Street, g: Context, puddle: Puddle, race: Race | null): void {
    const { R } = scene;
    const cars = race?.cars.filter((car) => Math.hypot(car.x - puddle.x, car.z - puddle.z) < SEEN.car) ?? [];
    if (cars.length === 0) return;
    withState(g, () => {
      tracePuddle(scene, g, puddle);
      g.clip();
      g.globalCompositeOperation = 'lighter';
      for (const { x, z, yaw } of cars) {
        for (const [ahead, down, color] of [[-2.1, 0.7, 'rgba(255,40,50,0.45)'], [2.2, 0.6, 'rgba(255,250,230,0.35)']] as const) {
          const at = R.toScreen(x + ahead * Math.sin(yaw), -down, z + ahead * Math.cos(yaw));
          g.fillStyle = color;
          g.fillRect(at.x - 0.5 * R.ppm, at.y - 0.3 * R.ppm, R.ppm, 1.6 * R.ppm);
        }
      }
    });
  }

  /** The sky, lamps and boards as a puddle shows them; `by` moves the frame's pixels into the picture. They stay right while the camera moves. */
  private paintMirror(scene: Street, g: Context, puddle: Puddle, by: Point): void {
    const { R, anuncios } = scene;
    const { ppm } = R;
    const { width, height } = g.canvas;
    /** What stands over a place hangs below it in the water. */
    const below = (at: GroundPoint, up: number): Point => {
      const p = R.toScreen(at.x, -up, at.z);
      return { x: p.x + by.x, y: p.y + by.y };
    };
    const shape = (up = 0): void => tracePuddle(scene, g, puddle, by.x, by.y - up * ppm);
    const { noite } = scene.clima;
    // The near rim shines: all of the puddle but what a smaller one behind it covers.
    shape();
    g.fillStyle = noite ? 'rgba(190,208,235,0.42)' : 'rgba(215,228,242,0.5)';
    g.fill();
    g.globalCompositeOperation = 'destination-out';
    shape(RIM);
    g.fillStyle = '#000';
    g.fill();
    g.globalCompositeOperation = 'source-over';
    shape();
    g.clip();
    const { y } = below(puddle, 0);
    const deep = 0.8 * puddle.r * ppm;
    g.fillStyle = fade(g, y - deep, y + deep, noite ? SKY.night : SKY.day);
    g.fillRect(0, 0, width, height);
    g.globalCompositeOperation = 'lighter';
    const strength = this.lampsOn ? 0.5 : 0.18;
    for (const lamp of this.lights) {
      if (Math.hypot(lamp.x - puddle.x, lamp.z - puddle.z) > SEEN.lamp) continue;
      const at = below(lamp, lamp.h * spriteScales.props);
      g.fillStyle = fade(g, at.y - 3 * ppm, at.y + ppm, [[0, `rgba(${lamp.cor},0)`], [0.7, `rgba(${lamp.cor},${strength})`], [1, `rgba(${lamp.cor},0)`]]);
      g.fillRect(at.x - 0.35 * ppm, at.y - 3 * ppm, 0.7 * ppm, 4 * ppm);
    }
    g.globalAlpha = 0.22;
    for (const { cx, cz, w, y0, y1, m, _ok } of anuncios) {
      if (!_ok || Math.hypot(cx - puddle.x, cz - puddle.z) > SEEN.board) continue;
      const at = below({ x: cx, z: cz }, (y0 + y1) / 2);
      g.fillStyle = m.ac;
      g.fillRect(at.x - 0.4 * w * ppm, at.y - 1.2 * ppm, 0.8 * w * ppm, 2.4 * ppm);
    }
  }
}

function frameOf({ R }: Street, puddle: Puddle): Mirror {
  const middle = R.toScreen(puddle.x, 0, puddle.z);
  const box = { x0: 0, x1: 0, y0: 0, y1: 0 };
  for (const { x, z, r } of puddle.b) {
    const at = R.toScreen(x, 0, z);
    const rx = r * R.ppm * Math.SQRT2;
    box.x0 = Math.min(box.x0, at.x - middle.x - rx);
    box.x1 = Math.max(box.x1, at.x - middle.x + rx);
    box.y0 = Math.min(box.y0, at.y - middle.y - rx * ISO_Y);
    box.y1 = Math.max(box.y1, at.y - middle.y + rx * ISO_Y);
  }
  return { W: Math.ceil(box.x1 - box.x0) + 4, H: Math.ceil(box.y1 - box.y0) + 4, x: 2 - box.x0, y: 2 - box.y0, ppm: R.ppm };
}

function inFrame({ W, H }: Surface['R'], { x, y }: Point, m: number): boolean {
  return x > -m && x < W + m && y > -0.6 * m && y < H + 1.6 * m;
}

function fade(g: Context, from: number, to: number, stops: readonly (readonly [number, string])[]): CanvasGradient {
  const fill = g.createLinearGradient(0, from, 0, to);
  for (const [place, color] of stops) fill.addColorStop(place, color);
  return fill;
}

/** A drop that has hit the water; with every cycle another one. */
function ring(R: Surface['R'], g: Context, { b }: Puddle, i: number, k: number, t: number): void {
  const clock = 1.7 * t + 0.37 * k;
  const n = Math.floor(clock);
  const age = (clock + 0.13 * i) % 1;
  const { x, z, r } = b[(k + i) % b.length]!;
  const at = R.toScreen(x + 1.4 * (hash2(i + k, n) - 0.5) * r, 0, z + 1.4 * (hash2(3 * k + 1, i + n) - 0.5) * r);
  const wide = R.ppm * (0.1 + 0.6 * age);
  stamp(g, splashRing(), at.x - wide, at.y - 0.52 * wide, 2 * wide, 1.04 * wide, 0.38 * (1 - 0.5 * age));
}
