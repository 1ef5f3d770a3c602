// The lights of a night race: floodlit stretches of road, and what the cars throw ahead of them.

import { baked } from '../../render/baked.ts';
import { drawnSize, onCar } from '../../render/cars/on-car.ts';
import { lightOf, softDisc } from '../../render/effects/light.ts';
import type { Explosion } from '../../render/effects/stage.ts';
import { ISO_Y } from '../../render/projection.ts';
import { poly } from '../../render/shapes.ts';
import { withState, type Context, type GroundPoint } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { AdBoard } from '../boards/place.ts';
import { clipOutStructures } from '../structures/silhouette.ts';
import type { ScenePiece } from '../structures/piece.ts';
import { dentro, janela, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';

/** Metres: from one floodlight to the next, the reach of its light, and from the wall to those of the crowd. */
const LAMPS = { apart: 46, reach: 21, crowd: 6 };
/** Metres ahead of the car, and across. */
const BEAM = { length: 14, width: 8 };
/** Seconds that an explosion shines. */
const FIRE = 0.8;

/** Light on the ground beneath: dodging gives things their colours back, where adding light would lay a fog over them. */
export function paintFloodlights(scene: Surface & { lamps: readonly Lamp[] }, g: Context): void {
  const { R } = scene;
  const road = lightOf('floodlight', [[0, 'rgba(178,170,146,1)'], [0.35, 'rgba(165,158,138,0.75)'], [1, 'rgba(120,120,118,0)']]);
  const crowd = lightOf('crowd light', [[0, 'rgba(126,121,108,1)'], [0.5, 'rgba(118,114,104,0.7)'], [1, 'rgba(110,108,104,0)']]);
  const rx = LAMPS.reach * Math.SQRT2 * R.ppm;
  const ry = rx * ISO_Y;
  g.globalCompositeOperation = 'color-dodge';
  for (const { x, z, beside } of scene.lamps) {
    const at = R.toScreen(x, 0, z);
    if (at.x + rx < 0 || at.x - rx > R.W || at.y + ry < 0 || at.y - ry > R.H) continue;
    g.drawImage(beside ? crowd : road, at.x - rx, at.y - ry, 2 * rx, 2 * ry);
  }
}

export interface Lamp extends GroundPoint {
  /** It lights the ground beside the road. */
  beside: boolean;
}

/** In bends the crowd's lamps come together on the inside: there one does for several. */
export function placeLamps({ tr }: Pick<Site, 'tr'>): Lamp[] {
  const count = Math.round(tr.length / LAMPS.apart);
  const at = (i: number, u: number): Lamp => {
    const { x, z } = tr.pointAt((i * tr.length) / count, u);
    return { x, z, beside: u !== 0 };
  };
  const placed = Array.from({ length: count }, (_, i) => at(i, 0));
  for (let i = 0.5; i < count; i++) {
    for (const side of [-1, 1]) {
      const lamp = at(i, side * (tr.halfWidth + LAMPS.crowd));
      if (placed.every(({ x, z }) => Math.hypot(x - lamp.x, z - lamp.z) > LAMPS.reach * 1.2)) placed.push(lamp);
    }
  }
  return placed;
}

/** What shines through the dark over the finished frame: boards, items and the cars' lamps. */
export function drawNightLights(scene: Surface & LitBoards, g: Context, race: Race): void {
  const { R } = scene;
  g.globalCompositeOperation = 'color-dodge';
  lightBoards(scene, g);
  for (const item of race.ordnance) lightItem(scene, g, item);
  for (const box of race.pickups) if (box.cool <= 0) lightItem(scene, g, box);
  for (const blast of R.explosoes) lightFire(scene, g, blast);
  if (R.quality === 0) return;
  const seen = race.cars.filter((car) => R.onScreen(R.toScreen(car.x, 0, car.z)));
  for (const car of seen) drawBeam(scene, g, car);
  g.globalCompositeOperation = 'lighter';
  for (const car of seen) drawTailLight(scene, g, car);
}

interface LitBoards {
  anuncios: readonly AdBoard[];
  pecas: readonly ScenePiece[];
}

/** Boards are lit from within: they keep the colours of the day. */
function lightBoards(scene: Surface & LitBoards, g: Context): void {
  const { R, anuncios } = scene;
  const window = janela(scene);
  g.fillStyle = 'rgb(122,118,108)';
  for (const { a, b, y0, y1, caixa, _ok } of anuncios) {
    if (!_ok || !dentro(caixa, window)) continue;
    const face = [R.toScreen(a.x, y0, a.z), R.toScreen(b.x, y0, b.z), R.toScreen(b.x, y1, b.z), R.toScreen(a.x, y1, a.z)];
    withState(g, () => {
      clipOutStructures(scene, g, a, face);
      poly(g, face);
    });
  }
}

/** What lies on the road must be seen in time. */
function lightItem({ R }: Surface, g: Context, { x, z }: GroundPoint): void {
  const at = R.toScreen(x, 0.8, z);
  const r = 1.9 * R.ppm;
  if (!R.onScreen(at, r)) return;
  const light = lightOf('lit item', [[0, 'rgb(128,126,120)'], [0.6, 'rgba(128,126,120,0.8)'], [1, 'rgba(128,126,120,0)']]);
  g.drawImage(light, at.x - r, at.y - r, 2 * r, 2 * r);
}

/** Fire burns through the dark, and lights what is near it. */
function lightFire({ R }: Surface, g: Context, { x, z, t0 }: Explosion): void {
  const age = R.time - t0;
  const at = R.toScreen(x, 2.5, z);
  const r = 7 * R.ppm;
  if (age < 0 || age >= FIRE || !R.onScreen(at, r)) return;
  const light = lightOf('night fire', [[0, 'rgb(132,128,118)'], [0.6, 'rgba(130,122,108,0.85)'], [1, 'rgba(120,110,96,0)']]);
  withState(g, () => {
    g.globalAlpha *= 1 - age / FIRE;
    g.drawImage(light, at.x - r, at.y - r, 2 * r, 2 * r);
  });
}

/** Two overlapping beams, laid flat on the ground. */
function drawBeam({ R }: Surface, g: Context, car: Vehicle): void {
  const beam = baked('night beam', 160, 96, (b) => {
    for (const y of [36, 60]) {
      const light = b.createRadialGradient(14, y, 2, 70, y, 70);
      light.addColorStop(0, 'rgba(165,156,130,0.8)');
      light.addColorStop(0.5, 'rgba(140,134,116,0.45)');
      light.addColorStop(1, 'rgba(120,118,108,0)');
      b.setTransform(1, 0, 0, 0.5, 0, y / 2);
      b.fillStyle = light;
      b.fillRect(0, y - 96, 160, 192);
    }
  });
  const { L } = drawnSize(car);
  const at = onCar(R, car, car.yaw);
  const [nose, ahead, right] = [at(0, 0, 0.9 * L), at(0, 0, 0.9 * L + 1), at(1, 0, 0.9 * L)];
  withState(g, () => {
    g.transform(ahead.x - nose.x, ahead.y - nose.y, right.x - nose.x, right.y - nose.y, nose.x, nose.y);
    g.drawImage(beam, 0, -BEAM.width / 2, BEAM.length, BEAM.width);
  });
}

/** The tail lamps' red on the road; the lamps themselves belong to the car's picture. */
function drawTailLight({ R }: Surface, g: Context, car: Vehicle): void {
  const { x, y } = onCar(R, car, car.yaw)(0, 0.3, -1.25 * drawnSize(car).L);
  softDisc(g, x, y, 2.4 * R.ppm, '#FF2418', 0.32);
}
